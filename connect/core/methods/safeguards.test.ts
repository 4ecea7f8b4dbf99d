import { afterEach, expect, test } from 'vitest';
import type { CoreEventMessage, Payload, Response } from '../../message/index.ts';
import { startWallet, succeed, type Wallet } from '../../test/startWallet.ts';

let wallet: Wallet;
afterEach(() => wallet.stop());

const ADDRESS = { path: "m/84'/1'/0'/0/0", coin: 'regtest' };
const ACCOUNT = { path: "m/84'/1'/0'", coin: 'regtest' };

test('without a backup, with another wallet or old firmware nothing is given out unasked', async () => {
  wallet = await startWallet({ model: 'ilvar', seed: undefined, coins: ['regtest', 'xrp'] });
  const { connect, answer, events } = wallet;
  await succeed(connect.resetDevice({ skip_backup: true }));

  let mayGoOn = false;
  const stop = answer('ui-request_confirmation', 'ui-receive_confirmation', () => mayGoOn);
  const calls: (() => Promise<Response<unknown>>)[] = [
    () => connect.getAddress(ADDRESS),
    () => connect.getAccountInfo(ACCOUNT),
  ];
  for (const call of calls) {
    mayGoOn = false;
    expect(await call()).toMatchObject({ payload: { code: 'Method_PermissionsNotGranted' } });
    mayGoOn = true;
    await succeed(call());
  }
  const questions = events.filter(({ type }) => type === 'ui-request_confirmation');
  expect(questions.map(({ payload }) => payload)).toEqual(
    calls.flatMap(() => Array(2).fill({ view: 'no-backup' })),
  );

  const device = { state: 'mkpZhYtJu2r87Js3pDiWJDmPte2NRZ8bJV@0:0' };
  expect(await connect.getAddress({ ...ADDRESS, device })).toMatchObject({
    payload: { code: 'Device_InvalidState' },
  });
  stop();

  const bundle = [ACCOUNT, { path: "m/44'/144'/0'/0/0", coin: 'xrp' }];
  const refused = await connect.getAccountInfo({ bundle });
  expect(refused).toMatchObject({ payload: { code: 'Method_Discovery_BundleException' } });
  expect(!refused.success && JSON.parse(refused.payload.error)).toEqual([
    { index: 1, exception: 'ui-device_firmware_unsupported', coin: 'xrp' },
  ]);
});

test('a host on the web gets keys, addresses and accounts only when the user agrees', async () => {
  const timestamp = Date.now();
  const popup = new BroadcastChannel(`web-${timestamp}`);
  const questions: Payload[] = [];
  popup.onmessage = (event) => {
    const { type, payload } = (event as MessageEvent<CoreEventMessage>).data;
    if (type === 'ui-request_confirmation') questions.push(payload);
    const answer = {
      'ui-request_window': { type: 'popup-handshake' },
      'ui-request_permission': { type: 'ui-receive_permission', payload: { granted: true, remember: true } },
      'ui-request_confirmation': { type: 'ui-receive_confirmation', payload: false },
    }[type!];
    if (answer) popup.postMessage({ event: 'UI_EVENT', ...answer });
  };
  wallet = await startWallet({
    settings: { popup: true, env: 'web', timestamp },
    surroundings: { hostOrigin: 'https://shop.example' },
  });
  const { connect } = wallet;
  const refused = [
    await connect.getPublicKey(ACCOUNT),
    await connect.getAddress({ bundle: [ADDRESS, ADDRESS] }),
    await connect.getAccountInfo({ bundle: [ACCOUNT, { coin: 'regtest', descriptor: 'xpub' }] }),
    await connect.getAccountInfo({ coin: 'regtest' }),
  ];
  for (const response of refused) expect(response).toMatchObject({ payload: { code: 'Method_Cancel' } });
  expect(questions).toEqual([
    { view: 'export-xpub', label: 'Export public key of Regtest native segwit <span>account #1</span>' },
    { view: 'export-address', label: 'Export multiple Regtest addresses' },
    {
      view: 'export-account-info',
      label: 'Export info for: <span>Regtest  <span>account #1</span></span><span>Regtest xpub</span>',
    },
    {
      view: 'export-account-info',
      label: 'Export info for Regtest account of your selection',
      customConfirmButton: { label: 'Proceed to account selection', className: 'not-empty-css' },
    },
  ]);
  popup.close();
});
