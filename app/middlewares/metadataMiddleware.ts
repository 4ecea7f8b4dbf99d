import { fetchMissingMetadata } from '../actions/labeling/fetchMetadata.ts';
import { allowKeyRequests, areLabelsPending, initMetadata } from '../actions/labeling/initMetadata.ts';
import { setAccountMetadataKey, setEditing } from '../actions/labeling/metadataActions.ts';
import type { AppMiddleware } from './Middleware.ts';

/** Gives new accounts and confirmed wallets their label keys, and closes the editor with its page and its wallet. */
export const metadataMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    // Another wallet may have an account of the same name in its place. The selection itself may have to wait.
    const leaves = action.type === '@orvel/select-device' || action.type === '@orvel/forget-device';
    if (leaves && getState().metadata.editing) dispatch(setEditing());
    if (action.type === '@account/create')
      return next({ ...action, payload: dispatch(setAccountMetadataKey(action.payload)) });

    const result = next(action);
    if (action.type === '@orvel/receive-auth-confirm') {
      const { state } = action.payload;
      if (action.success && state && areLabelsPending(getState, state)) void dispatch(initMetadata());
    } else if (action.type === 'device-connect') {
      dispatch(allowKeyRequests());
    } else if (action.type === '@orvel/select-device') {
      // A discovery loads the labels, but a wallet without its device has none.
      const { state, connected } = action.payload ?? {};
      if (state && !connected) void dispatch(fetchMissingMetadata(state, false));
    } else if (action.type === '@router/location-change' && getState().metadata.editing) {
      dispatch(setEditing());
    }
    return result;
  };
