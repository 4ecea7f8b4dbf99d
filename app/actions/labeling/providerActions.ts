import type {
  AbstractMetadataProvider,
  MetadataProviderType,
  ProviderFailure,
} from '../../services/labeling/AbstractMetadataProvider.ts';
import { WINDOW_CLOSED } from '../../services/labeling/runOauthFlow.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';
import { getSession } from './labelingSession.ts';
import { MetadataErrorMessage, wipeMetadata } from './metadataActions.ts';

/** The provider that the state names; after a restart it is made anew from its token. */
export const getProvider =
  (): Thunk<AbstractMetadataProvider | undefined> =>
  (_dispatch, getState, { createProvider }) => {
    const details = getState().metadata.provider;
    if (!details) return undefined;
    const session = getSession(getState);
    if (session.provider?.type !== details.type)
      session.provider = createProvider(details.type, details.token);
    return session.provider;
  };

/** Signs in where that is needed, until the signal ends the wait. Gives true, or what went wrong. */
export const connectProvider =
  (type: MetadataProviderType, signal: AbortSignal): Thunk<Promise<true | string>> =>
  async (dispatch, getState, { createProvider }) => {
    const provider = createProvider(type);
    if (!provider.isConnected()) {
      const connection = await provider.connect(signal);
      if (!connection.success) return connection.error;
    }
    const details = await provider.getProviderDetails();
    if (signal.aborted) return WINDOW_CLOSED;
    if (!details.success) return `${MetadataErrorMessage.CONNECT}: ${details.error}`;
    getSession(getState).provider = provider;
    dispatch({ type: '@metadata/set-provider', payload: details.payload });
    return true;
  };

/** Stops using the provider, and leaves its token valid. */
export const dropProvider = (): Thunk => (dispatch, getState) => {
  const session = getSession(getState);
  for (const timer of session.refreshTimers.values()) clearInterval(timer);
  session.refreshTimers.clear();
  session.provider = undefined;
  dispatch({ type: '@metadata/set-provider' });
};

/** The user's own "Disconnect": it alone revokes the token, once the saves under way are through. */
export const disconnectProvider = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const provider = dispatch(getProvider());
  dispatch(dropProvider());
  dispatch(wipeMetadata());
  await Promise.all(getSession(getState).queues.values());
  await provider?.disconnect();
};

/**
 * Tells the user. A provider whose sign-in has ended is given up, unless another has taken its place; the labels stay,
 * since they are still in its files. Any other failure may be over at the next try.
 */
export const handleMetadataError =
  ({ code, error }: ProviderFailure, message: string, provider?: AbstractMetadataProvider): Thunk =>
  (dispatch) => {
    if (code === 'AUTH_ERROR' && provider && provider === dispatch(getProvider())) dispatch(dropProvider());
    dispatch(addToast({ type: 'error', error: `${message}: ${error}` }));
  };
