import { BUSY, ENDED, REFUSED, SILENT, UNREACHED } from '../../tables/BACKEND_ERRORS.ts';
import { PLAIN_TRANSFER } from '../account/updateFeeInfo.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';

interface GasEstimate {
  limit?: string;
  /** Why there is none: the payment would fail, the server refuses every estimate, it says nothing, or there is none. */
  problem?: 'fails' | 'refused' | 'unanswered' | 'offline';
}

/** In milliseconds. A silent server costs its whole line each time, so that it isn't asked again for a while. */
const SILENCE = 60_000;
/** When a coin's servers were last silent, with the user's own servers at the time. */
const getSilences = perStore((): Record<string, { time: number; urls: unknown }> => ({}));

/** @param second what is asked when the payment itself got no estimate */
export const estimateGas =
  (coin: string, first: object, second: object): Thunk<Promise<GasEstimate>> =>
  async (_dispatch, getState, { connect }) => {
    const silences = getSilences(getState);
    const { tallymoorUrls: urls } = getState().wallet.settings;
    const last = silences[coin];
    if (last?.urls === urls && Date.now() - last.time < SILENCE) return { problem: 'unanswered' };

    const ask = async (specific: object): Promise<{ limit?: string; code?: string; error?: string }> => {
      const response = await connect.blockchainEstimateFee({ coin, request: { blocks: [2], specific } });
      return response.success ? { limit: response.payload.levels[0]?.feeLimit } : response.payload;
    };
    const isRefusal = ({ code, error = '' }: { code?: string; error?: string }) =>
      REFUSED.includes(code) && !BUSY.test(error);
    const asked = await ask(first);
    let answer = asked.limit ? asked : await ask(second);
    if (ENDED.includes(answer.code)) answer = await ask(second);

    const { limit, code = '' } = answer;
    if (limit) return { limit };
    if (UNREACHED.test(code)) return { problem: 'offline' };
    if (code === SILENT) silences[coin] = { time: Date.now(), urls };
    if (!isRefusal(answer)) return { problem: isRefusal(asked) ? 'refused' : 'unanswered' };
    // A server that turns down this too has said nothing about the payment.
    return { problem: (await ask(PLAIN_TRANSFER.specific)).limit ? 'fails' : 'refused' };
  };
