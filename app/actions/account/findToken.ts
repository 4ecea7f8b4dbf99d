import type { Response, TokenInfo } from '@orvel/connect';
import type { AccountIdentity } from '../../state/wallet/Account.ts';
import type { Thunk } from '../Thunk.ts';

/** What the backend knows of a contract, with the account's balance of it in base units. */
export const findToken =
  (
    { symbol: coin, descriptor }: AccountIdentity,
    contractFilter: string,
  ): Thunk<Promise<Response<TokenInfo[]>>> =>
  async (_dispatch, _getState, { connect }) => {
    const response = await connect.getAccountInfo({
      coin,
      descriptor,
      details: 'tokenBalances',
      contractFilter,
    });
    return response.success ? { success: true, payload: response.payload.tokens ?? [] } : response;
  };
