import type { SwapryAPI } from '../../services/SwapryAPI.ts';
import type { Thunk } from '../Thunk.ts';

/** The client, set to the chosen server and this account's key. Call it anew for a request after any `await`. */
export const getPartner =
  ({ descriptor }: { descriptor: string }): Thunk<SwapryAPI> =>
  (_dispatch, getState, { partner }) => {
    const { swapryAPIUrl } = getState().orvel.settings.debug;
    if (swapryAPIUrl) partner.setSwapryAPIServer(swapryAPIUrl);
    partner.createSwapryAPIKey(descriptor);
    return partner;
  };
