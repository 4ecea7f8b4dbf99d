/*
 * Tries methods that have little in common on one shared host: ciphering, coin lookup, login and
 * custom messages. Where a method asks the host something during a call, the test registers an
 * answer for that request first and then makes the call. Events pile up in one list for the whole
 * file, so tests that look at them remember its length beforehand and read from there. The debug
 * link test needs a button that nobody presses by itself, and therefore has its own host.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { MethodCall } from '../../client/createClient.ts';
import { DataManager } from '../../data/index.ts';
import { startHost, waitFor } from '../../test/startHost.ts';

let host: Awaited<ReturnType<typeof startHost>>;
beforeAll(async () => {
  host = await startHost();
  await host.connected();
});
afterAll(() => host.stop());

const ITEM = { path: "m/10015'/0'", key: 'Enable labeling?', value: 'aa'.repeat(32), encrypt: true };

test('values are ciphered one by one, with the progress of a bundle, and back', async () => {
  const { connect, events } = host;
  const single = await connect.cipherKeyValue(ITEM);
  // Taken after the single call, so that the slice below holds the events of the bundle alone.
  const from = events.length;
  const both = await connect.cipherKeyValue({ bundle: [ITEM, { ...ITEM, key: 'other' }] });
  // Besides ending the test early, this tells TypeScript that both payloads are results and not
  // errors.
  if (!single.success || !both.success) throw new Error('not ciphered');

  const [first, second] = both.payload as { value: string }[];
  // The first item gives the same result alone and in a bundle. The second differs from it in
  // nothing but the key, so the key must have a part in the cipher.
  expect(first).toEqual(single.payload);
  expect(second!.value).not.toBe(first!.value);
  const progress = events.slice(from).filter(({ type }) => type === 'ui-bundle_progress');
  expect(progress.map(({ payload }) => payload)).toEqual([
    { progress: 0, response: { type: 'CipheredKeyValue', message: first } },
    { progress: 1, response: { type: 'CipheredKeyValue', message: second } },
  ]);

  const plain = await connect.cipherKeyValue({ ...ITEM, encrypt: false, value: first!.value });
  expect(plain).toMatchObject({ payload: { value: ITEM.value } });
});

test.each([
  ['cipherKeyValue', { bundle: [] }, 'Parameter "bundle" is empty.'],
  ['cipherKeyValue', { key: 'x' }, 'Parameter "path" is missing.'],
  ['applyFlags', {}, 'Parameter "flags" is missing.'],
  ['loadDevice', { mnemonics: [] }, 'Parameter "mnemonics" is empty.'],
  ['firmwareUpdate', { binary: 'x' }, 'Parameter "binary" has invalid type. "ArrayBuffer" expected.'],
  ['getCoinInfo', { coin: 'none' }, 'Coin not found'],
] as const)('%s refuses %j before it asks the device', async (method, params, error) => {
  // An unchanged event list afterwards shows that the call was refused without a trace of device
  // traffic, such as a button request.
  const from = host.events.length;
  // The methods have different parameter types, and these parameters are wrong on purpose, so the
  // call goes through the general type.
  const call = host.connect[method] as MethodCall;
  expect(await call(params)).toMatchObject({ success: false, payload: { error } });
  expect(host.events.slice(from)).toEqual([]);
});

test('coins are found by any of their names', async () => {
  const records = await Promise.all(
    ['BTC', 'btc', 'Bitcoin'].map((coin) => host.connect.getCoinInfo({ coin })),
  );
  expect(records[0]).toMatchObject({ success: true, payload: { shortcut: 'BTC', slip44: 0 } });
  for (const { payload } of records) expect(payload).toEqual(records[0]!.payload);
});

test("a login signs the host's challenge, given at once or when it is asked for", async () => {
  const { connect } = host;
  const challenge = { challengeHidden: 'aa'.repeat(32), challengeVisual: 'today' };
  const login = await connect.requestLogin(challenge);
  // A compressed public key starts with 02 or 03, depending on the parity of its y coordinate.
  expect(login).toMatchObject({ success: true, payload: { publicKey: expect.stringMatching(/^0[23]/) } });

  const stop = host.answer('ui-login_challenge_request', 'ui-login_challenge_response', () => ({
    payload: challenge,
  }));
  expect(await connect.requestLogin({ asyncChallenge: true })).toMatchObject({
    payload: { publicKey: login.success && login.payload.publicKey },
  });
  // The first answer is withdrawn before another is registered for the same request, so that the
  // two don't both reply.
  stop();

  // A string in place of a challenge counts as a failure of the host, and its text ends up in the
  // error.
  host.answer('ui-login_challenge_request', 'ui-login_challenge_response', () => ({ payload: 'offline' }));
  expect(await connect.requestLogin({ asyncChallenge: true })).toMatchObject({
    payload: { error: 'BrenikConnect.requestLogin callback error: offline' },
  });
});

test('a host speaks with the firmware of its own device, message by message', async () => {
  const { connect } = host;
  // Ping is renamed in a copy made through JSON, which leaves the core's own schema as it was.
  // Both the quoted name and names that end in "_Ping" are replaced, so the message and its entry
  // in the type list still match.
  const schema = JSON.stringify(DataManager.getProtobufMessages());
  const messages = JSON.parse(schema.replaceAll('"Ping"', '"Hello"').replaceAll('_Ping"', '_Hello"'));
  const replies: object[] = [];
  // The reply to "one" is answered with a second Hello, and the reply to "two" with RELEASE, which
  // ends the exchange. That makes two replies, of which the last is also the result of the call.
  const answers = [{ message: 'Hello', params: { message: 'two' } }, { message: 'RELEASE' }];
  host.answer('ui-custom_request', 'ui-custom_response', async (reply) => {
    replies.push(reply);
    // Whoever is turned away leaves the messages as they are.
    expect(await connect.getFeatures()).toMatchObject({ payload: { code: 'Device_CallInProgress' } });
    return answers.shift();
  });
  const response = await connect.customMessage({ message: 'Hello', params: { message: 'one' }, messages });
  expect(replies).toMatchObject([
    { type: 'Success', message: { message: 'one' } },
    { message: { message: 'two' } },
  ]);
  expect(response).toMatchObject({ success: true, payload: replies[1] });
});

test('over the debug link a test answers for the person', async () => {
  const patient = await startHost({ auto: false });
  const { connect } = patient;
  await patient.connected();
  // Outside a call the device isn't acquired, so there is nothing to decide on yet.
  expect(await connect.debugLinkDecision({ yes_no: true })).toMatchObject({
    payload: { error: 'DebugLinkDecision: Device is not acquired!' },
  });
  const button = patient.next('ui-button');
  // Not awaited here: the call ends only after the decision below.
  const call = connect.applySettings({ label: 'By debug link' });
  await button;
  // The button event reaches the host on its own path, so the device is also asked whether it
  // really waits before the decision is sent.
  await waitFor(async () => (await patient.device.state()).waits);
  expect(await connect.debugLinkGetState()).toMatchObject({ payload: { debugLink: true, pin: '' } });
  expect(await connect.debugLinkDecision({ yes_no: true })).toMatchObject({ payload: { debugLink: true } });
  expect(await call).toMatchObject({ success: true });
  await patient.stop();
});
