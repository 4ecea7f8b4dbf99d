import { UI } from '@orvel/connect';
import { createDeferred } from '../../state/createDeferred.ts';
import type { Decisions, UserModalPayload } from '../../state/UserModalPayload.ts';
import { findAskingWallet } from '../../utils/device/findAskingWallet.ts';
import type { ActionOf } from '../AppAction.ts';
import type { Thunk } from '../Thunk.ts';

export const openModal = (payload: UserModalPayload): ActionOf<'@modal/open-user-context'> => ({
  type: '@modal/open-user-context',
  payload,
});

type WithoutDecision<Payload> = Payload extends { decision: unknown } ? Omit<Payload, 'decision'> : never;

/** Opens a modal and gives the user's answer. */
export const openDeferredModal =
  <Type extends keyof Decisions>(
    payload: WithoutDecision<UserModalPayload> & { type: Type },
  ): Thunk<Promise<Decisions[Type]>> =>
  (dispatch) => {
    const decision = createDeferred<Decisions[Type]>();
    dispatch(openModal({ ...payload, decision } as unknown as UserModalPayload));
    return decision.promise;
  };

export const onCancel = (): ActionOf<'@modal/close'> => ({ type: '@modal/close' });

export const onPinSubmit =
  (pin: string): Thunk =>
  (_dispatch, _getState, { connect }) =>
    connect.uiResponse({ type: UI.RECEIVE_PIN, payload: pin });

export const onPinCancel =
  (): Thunk =>
  (_dispatch, _getState, { connect }) =>
    connect.cancel('pin-cancelled');

/** Answers with a word of the seed, or with the position of a letter. */
export const onWordSubmit =
  (word: string): Thunk =>
  (_dispatch, _getState, { connect }) =>
    connect.uiResponse({ type: UI.RECEIVE_WORD, payload: word });

/** Gives up an empty hidden wallet, to try another passphrase. */
export const onAuthConfirmCancel =
  (): Thunk =>
  (_dispatch, _getState, { connect }) =>
    connect.cancel('auth-confirm-cancel');

/** Answers the device with a passphrase, or leaves its entry to the device. */
export const onPassphraseSubmit =
  (value: string, passphraseOnDevice: boolean): Thunk =>
  (dispatch, getState, { connect }) => {
    const { modal, orvel } = getState();
    const device =
      modal.context === '@modal/context-device' ? findAskingWallet(getState(), modal.device) : orvel.device;
    if (!device) return;
    // The first passphrase decides what kind of wallet this is.
    if (!device.state) {
      dispatch({
        type: '@orvel/update-passphrase-mode',
        payload: device,
        hidden: passphraseOnDevice || !!value,
        alwaysOnDevice: passphraseOnDevice,
      });
    }
    connect.uiResponse({
      type: UI.RECEIVE_PASSPHRASE,
      payload: { value, save: true, passphraseOnDevice },
    });
  };

export const onReceiveConfirmation =
  (confirmed: boolean): Thunk =>
  (dispatch, _getState, { connect }) => {
    connect.uiResponse({ type: UI.RECEIVE_CONFIRMATION, payload: confirmed });
    dispatch(onCancel());
  };
