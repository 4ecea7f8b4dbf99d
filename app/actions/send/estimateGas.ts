import { PLAIN_TRANSFER } from '../account/updateFeeInfo.ts';
import { perStore } from '../perStore.ts';
import type { Thunk } from '../Thunk.ts';
import { UNREACHED } from './pushTransaction.ts';

interface GasEstimate {
  limit?: string;
  /** Why there is none: the payment would fail, the server refuses every estimate, it says nothing, or there is none. */
  problem?: 'fails' | 'refused' | 'unanswered' | 'offline';
}

/** The server has answered, and said no. */
const REFUSED = 'veskar/websocket_error_message';
const UNANSWERED = 'veskar/websocket_timeout';
/** The line had just ended, and took the question with it. */
const UNASKED: unknown[] = ['veskar/worker_runtime', 'Backend_Disconnected'];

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

    const ask = async (specific: object): Promise<{ limit?: string; code?: string }> => {
      const response = await connect.blockchainEstimateFee({ coin, request: { blocks: [2], specific } });
      return response.success ? { limit: response.payload.levels[0]?.feeLimit } : response.payload;
    };
    let { limit, code } = await ask(first);
    if (!limit) ({ limit, code } = await ask(second));
    if (UNASKED.includes(code)) ({ limit, code } = await ask(second));

    if (limit) return { limit };
    if (UNREACHED.test(code ?? '')) return { problem: 'offline' };
    if (code === UNANSWERED) silences[coin] = { time: Date.now(), urls };
    if (code !== REFUSED) return { problem: 'unanswered' };
    // A server that turns down this too has said nothing about the payment.
    return { problem: (await ask(PLAIN_TRANSFER.specific)).limit ? 'fails' : 'refused' };
  };
