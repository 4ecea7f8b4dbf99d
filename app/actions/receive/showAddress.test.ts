/*
 * Shows addresses on a simulated device and checks the dialog, the list of received addresses and
 * the toasts. `open` starts a wallet whose device waits for its button, and `answer` then plays
 * the user. The two sides have to run at once, since the thunk ends only after the device has been
 * answered.
 */
import { RECEIVERS } from '@orvel/simulator';
import { afterEach, expect, test } from 'vitest';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { showAddress, showMessageAddress } from './showAddress.ts';

/**
 * Set by `open` in each test and stopped after it, so no device outlives its test.
 */
let wallet: StartedWallet;
afterEach(() => wallet.stop());

/** On a device that waits for its button. */
const open = async (symbol: 'btc' | 'eth' | 'xrp', model?: 'ilvar') => {
  wallet = await startWallet({ networks: [symbol], device: { model, auto: false } });
  await wallet.discover();
  const account = wallet.account(symbol);
  // An account without a list of addresses is shown by its own path and descriptor.
  return account.addresses?.unused[0] ?? { path: account.path, address: account.descriptor };
};

const answer = async (act: 'press' | 'refuse' | 'unplug', address: string) => {
  // Acting earlier would miss the dialog, which opens with the device's button request and is
  // still unconfirmed then.
  await expect.poll(async () => (await wallet.host.device.state()).waits).toBe('press');
  expect(wallet.getState().modal).toMatchObject({ payload: { type: 'address', address, confirmed: false } });
  await wallet.host.device.control(act);
};

test.each([
  ['btc', 'ilvar'],
  ['eth', undefined],
  ['xrp', undefined],
] as const)(
  'a %s address stays open through the button request and after its confirmation',
  async (symbol, model) => {
    const { path, address } = await open(symbol, model);
    await Promise.all([wallet.dispatch(showAddress(path, address)), answer('press', address)]);
    // Whatever the core had left to say has arrived before this answer.
    await wallet.host.connect.getSettings();
    const {
      modal,
      orvel,
      wallet: { receive },
    } = wallet.getState();
    expect(modal).toMatchObject({ payload: { address, confirmed: true, cancelable: true } });
    expect(receive).toEqual([{ path, address, isVerified: true }]);
    // The lock and the process mode must both be gone, or the device would stay blocked after the
    // confirmation.
    expect([orvel.locks, orvel.device?.processMode]).toEqual([[], undefined]);
  },
);

test('a false address, a refusal and a pulled cable verify nothing and leave nothing open', async () => {
  const { path, address } = await open('btc');
  // The path belongs to the wallet but the address doesn't, so the call fails before any button is
  // asked for and needs no `answer`.
  await wallet.dispatch(showAddress(path, RECEIVERS.btc));
  // Confirmed on the device, yet absent from the received addresses below.
  await Promise.all([wallet.dispatch(showMessageAddress(address, path)), answer('press', address)]);
  await Promise.all([wallet.dispatch(showAddress(path, address)), answer('refuse', address)]);
  expect(wallet.getState()).toMatchObject({
    modal: { context: '@modal/context-none' },
    wallet: { receive: [] },
  });
  await Promise.all([wallet.dispatch(showAddress(path, address)), answer('unplug', address)]);
  expect(wallet.getState()).toMatchObject({
    modal: { context: '@modal/context-none' },
    orvel: { locks: [] },
  });
  // One each for the false address, the refusal and the pulled cable; the confirmed message
  // address adds none.
  expect(wallet.toasts.filter(({ entry }) => entry.type === 'verify-address-error')).toHaveLength(3);
});
