/*
 * Checks when a wallet is asked for its labeling key during discovery, and that a drive which
 * never answers doesn't hold discovery up. The start helper opens a wallet with labeling already
 * enabled and a provider whose reads are mocked; the tests then discover accounts and compare the
 * calls made so far. The wallet is kept in a module variable so that it can be stopped after each
 * test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { FileSystemProvider } from '../../services/labeling/FileSystemProvider.ts';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { forgetDevice } from '../device/deviceActions.ts';
import { onPassphraseSubmit } from '../modal/modalActions.ts';

let wallet: StartedWallet;
afterEach(() => wallet.stop());

const start = async (options: Parameters<typeof startWallet>[0]) => {
  const provider = new FileSystemProvider({ fetch, openWindow: () => null });
  const read = vi.spyOn(provider, 'getFileContents').mockResolvedValue({ success: true, payload: [] });
  wallet = await startWallet({
    ...options,
    state: { metadata: { enabled: true, provider: { type: 'fileSystem', isCloud: false } } },
    services: { createProvider: () => provider },
  });
  // Also true while there are no accounts, so it tells something only once discovery has ended.
  const hasReadAll = () =>
    wallet
      .getState()
      .wallet.accounts.every(({ metadata }) => read.mock.calls.flat().includes(metadata.fileName));
  return { read, hasReadAll };
};

const getMethods = () =>
  wallet.calls.map(({ method }) => method).filter((name) => /cipherKeyValue|getDeviceState/.test(name));

test('a wallet is asked for its key once, and its accounts don’t wait for a silent drive', async () => {
  const { read } = await start({ scene: 'usual' });
  // A promise that never settles: if discovery awaited a read, the test would time out.
  read.mockReturnValue(new Promise(() => {}));
  await wallet.discover();
  expect(getMethods()).toEqual(['getDeviceState', 'cipherKeyValue']);
  // The file's key is derived from the wallet's master key alone, so it is there although no file
  // has been read.
  expect(wallet.account('btc').metadata.aesKey).toHaveLength(64);
});

test.each(['replugged', 'ejected'])(
  'nor do they when the wallet is %s meanwhile, and opened again',
  async (how) => {
    const { read } = await start({ scene: 'usual' });
    read.mockReturnValue(new Promise(() => {}));
    await wallet.discover();
    if (how === 'replugged') {
      await wallet.host.device.control('unplug');
      await wallet.until(({ devices }) => !devices.length);
      await wallet.host.device.control('plug');
    } else wallet.dispatch(forgetDevice(wallet.getState().orvel.device!));
    // The first opening made two calls, so a third shows that the wallet is being opened again.
    await wallet.until(() => getMethods().length > 2);
    await wallet.discover();
    expect(getMethods()).toEqual(['getDeviceState', 'cipherKeyValue', 'getDeviceState', 'cipherKeyValue']);
    expect(wallet.account('btc').metadata.aesKey).toHaveLength(64);
  },
);

test('an empty hidden wallet is asked for its key only once its passphrase is confirmed', async () => {
  const { hasReadAll } = await start({ device: { model: 'ilvar', passphrase: true } });
  const discovery = wallet.discover();
  // Waiting for the count as well as the modal keeps the second round from answering the first
  // prompt, and a key request made too early would make the count miss.
  for (const count of [1, 2]) {
    await wallet.until(
      ({ modal }) =>
        getMethods().length === count &&
        'windowType' in modal &&
        modal.windowType === 'ui-request_passphrase',
    );
    wallet.dispatch(onPassphraseSubmit('secret', false));
  }
  await discovery;
  // Discovery doesn't wait for the reads, so they may still be under way when it ends.
  await wallet.until(hasReadAll);
  expect(getMethods()).toEqual(['getDeviceState', 'getDeviceState', 'cipherKeyValue']);
});
