/*
 * Pays Zcash twice on one passphrase device: first from the standard wallet, then from a hidden
 * one created next to it. Both go through the same steps of funding, composing, signing and
 * confirming, with another device's departure in between. At the end the recorded signing calls
 * show which wallet the device was told to use.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { FinalTx, SendFormValues } from '../../state/wallet/SendState.ts';
import { createReport } from '../../testing/records.ts';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { getDiscoveryForDevice } from '../../utils/discovery/getDiscovery.ts';
import { getFormFeeInfo } from '../../utils/send/feeLevels.ts';
import { EMPTY_PAYMENT_OUTPUT, SEND_FORM_DEFAULTS } from '../../utils/send/SEND_FORM_DEFAULTS.ts';
import { refreshAccount } from '../account/refreshAccount.ts';
import { createDeviceInstance } from '../device/createDeviceInstance.ts';
import { onPassphraseSubmit } from '../modal/modalActions.ts';
import { composeAction } from './composeAction.ts';
import { signAction } from './signAction.ts';

let w: StartedWallet;
beforeAll(async () => {
  w = await startWallet({ device: { passphrase: true }, networks: ['zec'] });
  w.host.connect.on('ui-request_passphrase', () => {
    // The instance that the test creates later has number 2 and gets a real passphrase. An empty
    // one opens the standard wallet.
    const isHidden = w.getState().orvel.device?.instance === 2;
    void w.dispatch(onPassphraseSubmit(isHidden ? 'secret' : '', false));
  });
  await w.discover();
});
afterAll(() => w.stop());

/** Pays from the first account of the selected wallet, whose coins nobody else can spend. Another device leaves meanwhile. */
const pay = async () => {
  const { addresses } = w.account('zec');
  // 5000000 of the smallest unit are 0.05 ZEC, enough for the 0.01 below and its fee.
  await w.world.chain.control('zec', 'pay', { address: addresses!.unused[0]!.address, amount: '5000000' });
  await w.world.mine('zec');
  await w.dispatch(refreshAccount(w.account('zec')));
  const { selectedAccount, fees } = w.getState().wallet;
  if (selectedAccount.status !== 'loaded') throw new Error('No account is open');
  const { account, network } = selectedAccount;
  const values: SendFormValues = {
    ...SEND_FORM_DEFAULTS,
    outputs: [{ ...EMPTY_PAYMENT_OUTPUT, address: 't1Hsc1LR8yKnbbe3twRp88p6vFfC5t7DLbs', amount: '0.01' }],
  };
  const feeInfo = getFormFeeInfo(network, fees.zec!);
  const levels = await w.dispatch(composeAction(values, { account, network, feeInfo }));
  // Not awaited, since signing doesn't end before the review below has been answered.
  const done = w.dispatch(signAction(values, levels?.normal as FinalTx));
  const review = w.until(({ modal }) =>
    modal.context === '@modal/context-user' && modal.payload.type === 'review-transaction'
      ? modal.payload
      : undefined,
  );
  const send = async () => {
    const { decision } = await review;
    // The event names a device other than the signing one, so it must not end the review.
    await w.dispatch({ type: 'device-disconnect', payload: createReport({ id: 'B', path: 'elsewhere' }) });
    decision.resolve(true);
  };
  // If signing ends without a review, its result is returned at once, and the test doesn't wait
  // for a question that isn't coming.
  await Promise.race([send(), done]);
  return done;
};

test('a payment of Zcash is signed by the standard wallet, and one by a hidden wallet beside it', async () => {
  expect(await pay()).toMatchObject({ success: true });
  const { device } = w.getState().orvel;
  await w.dispatch(createDeviceInstance(device!));
  // Discovery has to run for the hidden wallet, so the selected device must first have a state
  // that differs from the standard wallet's.
  await w.until(({ orvel }) => orvel.device?.state && orvel.device.state !== device!.state);
  await w.discover();
  // The device is asked for the passphrase of an empty wallet twice.
  await w.until((now) => !getDiscoveryForDevice(now)?.authConfirm);
  expect(await pay()).toMatchObject({ success: true });
  // A device that has forgotten the wallet asks for its passphrase again.
  const signing = w.calls.filter(({ method }) => method === 'signTransaction');
  expect(signing.map(({ params }) => params.useEmptyPassphrase)).toEqual([true, false]);
});
