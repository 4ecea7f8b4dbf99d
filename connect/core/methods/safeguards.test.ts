/*
 * Checks that addresses, account data and public keys are given out only after a confirmation, and
 * which error the caller gets otherwise. Both tests begin with start, which puts a new host into
 * the shared variable that the afterEach hook stops. The first test answers the host's questions
 * through its answer helper and reads them back from the recorded events. The second plays the
 * popup itself at the other end of a BroadcastChannel.
 */
import { afterEach, expect, test } from 'vitest';
import type { CoreEventMessage, Payload } from '../../message/index.ts';
import { startHost, waitFor } from '../../test/startHost.ts';
import { succeed } from '../../test/startWallet.ts';

let host: Awaited<ReturnType<typeof startHost>>;
afterEach(() => host.stop());

const start = async (options: Parameters<typeof startHost>[0]) => {
  host = await startHost(options);
  const { connect } = host;
  // The device may not be reachable right after the start, so getFeatures is repeated until it
  // succeeds.
  await waitFor(async () => (await connect.getFeatures()).success, 'the device');
  // Nothing gets as far as that.
  const veskar = { type: 'tallymoor', url: ['http://127.0.0.1:1'] };
  for (const coin of ['regtest', 'xrp']) {
    await succeed(connect.blockchainSetCustomBackend({ coin, veskar }));
  }
  return host;
};

const ADDRESS = { path: "m/84'/1'/0'/0/0", coin: 'regtest' };
const ACCOUNT = { path: "m/84'/1'/0'", coin: 'regtest' };

test('without a backup, with another wallet or old firmware nothing is given out unasked', async () => {
  const { connect, answer, events } = await start({ model: 'ilvar', seed: undefined });
  await succeed(connect.resetDevice({ skip_backup: true }));

  // The first two questions get false. After that shift finds the list empty and returns
  // undefined, so later ones get true, which lets the repeated getAddress below pass.
  const answers = [false, false];
  answer('ui-request_confirmation', 'ui-receive_confirmation', () => answers.shift() ?? true);
  // The awaits inside the array run in order, so each of the two calls uses up one false.
  for (const response of [await connect.getAddress(ADDRESS), await connect.getAccountInfo(ACCOUNT)]) {
    expect(response).toMatchObject({ payload: { code: 'Method_PermissionsNotGranted' } });
  }
  await succeed(connect.getAddress(ADDRESS));
  const questions = events.filter(({ type }) => type === 'ui-request_confirmation');
  expect(questions.map(({ payload }) => payload)).toEqual(Array(3).fill({ view: 'no-backup' }));

  // This state does not belong to the wallet that resetDevice has just created.
  const device = { state: 'mkpZhYtJu2r87Js3pDiWJDmPte2NRZ8bJV@0:0' };
  expect(await connect.getAddress({ ...ADDRESS, device })).toMatchObject({
    payload: { code: 'Device_InvalidState' },
  });

  // One unsupported entry refuses the whole bundle. The error is a JSON text that gives the
  // position of the entry, here 1 for xrp.
  const bundle = [ACCOUNT, { path: "m/44'/144'/0'/0/0", coin: 'xrp' }];
  const refused = await connect.getAccountInfo({ bundle });
  expect(refused).toMatchObject({ payload: { code: 'Method_Discovery_BundleException' } });
  expect(!refused.success && JSON.parse(refused.payload.error)).toEqual([
    { index: 1, exception: 'ui-device_firmware_unsupported', coin: 'xrp' },
  ]);
});

test('a host on the web gets keys, addresses and accounts only when the user agrees', async () => {
  const timestamp = Date.now();
  // The host gets the same timestamp in its settings, which is how both ends arrive at one channel
  // name. Listening starts before the host does, so no early message is missed.
  const popup = new BroadcastChannel(`web-${timestamp}`);
  const questions: Payload[] = [];
  popup.onmessage = (event) => {
    const { type, payload } = (event as MessageEvent<CoreEventMessage>).data;
    if (type === 'ui-request_confirmation') questions.push(payload);
    // Permission is granted, so the refusals below come from the confirmation alone. Types that
    // are not in the table give undefined and stay unanswered.
    const answer = {
      'ui-request_window': { type: 'popup-handshake' },
      'ui-request_permission': { type: 'ui-receive_permission', payload: { granted: true, remember: true } },
      'ui-request_confirmation': { type: 'ui-receive_confirmation', payload: false },
    }[type!];
    if (answer) popup.postMessage({ event: 'UI_EVENT', ...answer });
  };
  const { connect } = await start({
    settings: { popup: true, env: 'web', timestamp },
    surroundings: { hostOrigin: 'https://shop.example' },
  });
  const refused = [
    await connect.getPublicKey(ACCOUNT),
    await connect.getAddress({ bundle: [ADDRESS, ADDRESS] }),
    await connect.getAccountInfo({ bundle: [ACCOUNT, { coin: 'regtest', descriptor: '<b>' }] }),
    await connect.getAccountInfo({ coin: 'regtest' }),
  ];
  for (const response of refused) expect(response).toMatchObject({ payload: { code: 'Method_Cancel' } });
  // One label covers both addresses of a bundle. The descriptor is escaped, so "<b>" arrives as
  // "&#60;b&#62;" and cannot mix with the label's own markup.
  expect(questions).toEqual([
    { view: 'export-xpub', label: 'Export public key of Regtest native segwit <span>account #1</span>' },
    { view: 'export-address', label: 'Export multiple Regtest addresses' },
    {
      view: 'export-account-info',
      label: 'Export info for: <span>Regtest  <span>account #1</span></span><span>Regtest &#60;b&#62;</span>',
    },
    {
      view: 'export-account-info',
      label: 'Export info for Regtest account of your selection',
      customConfirmButton: { label: 'Proceed to account selection', className: 'not-empty-css' },
    },
  ]);
  popup.close();
});
