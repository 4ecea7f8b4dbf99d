/*
 * Signs messages with the device and verifies signatures, for the account that is selected. Both
 * actions go through one helper, which checks device and network, picks the connect method and
 * answers its own refusals in the shape of a device failure. The actions then have a single
 * failure branch, which ends in a toast; a success gives a toast and an action for the store.
 */
import type { MethodCall, Response } from '@orvel/connect';
import type { NetworkType } from '../../tables/NETWORKS.ts';
import { nameWallet, showFailure } from '../device/walletCalls.ts';
import { addToast } from '../notifications/addNotification.ts';
import type { Thunk } from '../Thunk.ts';

/**
 * The keys of methods are network types, and name begins the message of a refusal, as in "Signing
 * not supported".
 */
const OPERATIONS = {
  sign: { name: 'Signing', methods: { bitcoin: 'signMessage', ethereum: 'ethereumSignMessage' } },
  verify: { name: 'Verifying', methods: { bitcoin: 'verifyMessage', ethereum: 'ethereumVerifyMessage' } },
} as const;

type Operation = keyof typeof OPERATIONS;

const fail = (error: string): Response<never> => ({ success: false, payload: { error } });

/**
 * Has to name the same networks as the methods above. TypeScript infers a type guard from the
 * comparison, which is what allows the lookup by network type.
 */
const isSupported = (networkType: NetworkType) => networkType === 'bitcoin' || networkType === 'ethereum';

/** Calls the selected device for the selected account's coin. */
const callDevice =
  (operation: Operation, params: object): Thunk<Promise<Response<unknown>>> =>
  async (_dispatch, getState, { connect }) => {
    const { device } = getState().orvel;
    const { account } = getState().wallet.selectedAccount;
    // Checked at the time of the call, as the device may have been unplugged since the page was
    // opened.
    if (!device?.connected || !device.available || !account) return fail('Device not found');
    const { name, methods } = OPERATIONS[operation];
    const { networkType, symbol: coin } = account;
    if (!isSupported(networkType)) return fail(`${name} not supported`);

    // The four methods take different parameters, so the cast gives up checking them: each action
    // must pass the names that its methods expect.
    const call = connect[methods[networkType]] as MethodCall;
    return call({ ...nameWallet(device), coin, ...params });
  };

/** Gives the signature, or nothing after a toast has told why there is none. */
export const signMessageAction =
  (path: string, message: string, hex = false): Thunk<Promise<string | undefined>> =>
  async (dispatch) => {
    const response = await dispatch(callDevice('sign', { path, message, hex }));
    if (!response.success) {
      dispatch(showFailure(response.payload.error, 'sign-message-error'));
      return undefined;
    }
    const { signature } = response.payload as { signature: string };
    dispatch(addToast({ type: 'sign-message-success' }));
    dispatch({ type: '@signVerify/sign-success', signSignature: signature });
    return signature;
  };

/**
 * Gives no result of its own: a signature that doesn't match arrives as a failed response, just
 * like a missing device, and the toast carries the error.
 */
export const verifyMessageAction =
  (address: string, message: string, signature: string, hex = false): Thunk<Promise<void>> =>
  async (dispatch) => {
    const response = await dispatch(callDevice('verify', { address, message, signature, hex }));
    if (!response.success) {
      dispatch(showFailure(response.payload.error, 'verify-message-error'));
      return;
    }
    dispatch(addToast({ type: 'verify-message-success' }));
    dispatch({ type: '@signVerify/verify-success' });
  };
