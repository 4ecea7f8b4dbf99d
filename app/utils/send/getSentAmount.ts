import type { FinalTx } from '../../state/wallet/SendState.ts';
import { Decimal } from '../amount/Decimal.ts';
import { formatAmount } from '../amount/formatAmount.ts';
import { formatNetworkAmount } from '../amount/formatNetworkAmount.ts';

/** What the receivers get together, in the unit of the coin or the token. */
export const getSentAmount = (
  { totalSpent, fee, token }: Pick<FinalTx, 'totalSpent' | 'fee' | 'token'>,
  symbol: string,
): { value: string; symbol: string } =>
  token
    ? { value: formatAmount(totalSpent, token.decimals), symbol: token.symbol ?? '' }
    : { value: formatNetworkAmount(new Decimal(totalSpent).minus(fee).toFixed(), symbol), symbol };
