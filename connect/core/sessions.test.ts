/*
 * Checks who holds a device and what becomes of its sessions, passphrases and PINs when calls are
 * cancelled, overridden or crossed by another program. Most groups run once for each transport, on
 * a simulated device that their tests share in order, so a test has to leave the device usable for
 * the next one. A promise from host.next is taken before the action that causes the event, since
 * the event could otherwise pass unnoticed.
 */
import { type StartedDevice, startDevice } from '@orvel/simulator';
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import { DataManager } from '../data/index.ts';
import { resolveAfter } from '../env/promiseUtils.ts';
import { positions, typePassphrase, typePin } from '../test/person.ts';
import { SEED, startHost, TRANSPORTS, waitFor } from '../test/startHost.ts';
import { GetSettings } from './methods/GetSettings.ts';

const OTHER_SEED = 'all all all all all all all all all all all all';

type Host = Awaited<ReturnType<typeof startHost>>;

/**
 * Set by the hooks of the group that is running, so the helpers below may read it only inside a
 * test or hook.
 */
let host: Host;
/** Starts a device for the tests of a group. */
const use = (options: Parameters<typeof startHost>[0]) => {
  // Registered in the body of a describe, so the device lives exactly as long as that group.
  beforeAll(async () => {
    host = await startHost(options);
    await host.connected();
  });
  afterAll(() => host.stop());
};

/** Another program that uses the daemon, or another page that uses USB. */
const startOther = async () => {
  const other = host.createTransport();
  // Ties the second transport to the running test, so startOther can't be called from a hook or a
  // describe body.
  onTestFinished(() => other.stop());
  other.setBridgeLatestVersion('2.0.0');
  await other.init();
  await other.configure(DataManager.getProtobufMessages());
  // Looks at the first device only, which is enough for groups with a single one; null means that
  // nobody holds it.
  const getSession = async () => (await other.enumerate())[0]!.session ?? null;
  return {
    getSession,
    // Names the present session as the previous one, which takes the device even from a holder in
    // the middle of a call.
    acquire: async () => other.acquire({ path: host.path, previous: await getSession() }, false),
    release: (session: string) => other.release(session, false, false),
    /** Goes on after each question that the device asks its owner. */
    call: async (session: string, name: string, data = {}) => {
      let reply = await other.call(session, name, data, false);
      // One call can raise several questions in a row, so it acknowledges until another kind of
      // reply comes.
      while (reply.type === 'ButtonRequest') reply = await other.call(session, 'ButtonAck', {}, false);
      return reply;
    },
  };
};

/**
 * Waits for each event before the next step, so that the core sees a real absence and not a short
 * gap it might miss. The device loses its sessions by it.
 */
const replug = async () => {
  const gone = host.next('device-disconnect');
  await host.device.control('unplug');
  await gone;
  const back = host.next('device-connect');
  await host.device.control('plug');
  await back;
};

const cancelAt = (event: string, call: () => Promise<unknown>) =>
  test(`cancelled at "${event}", the call fails with the reason, and the next one works`, async () => {
    // The second round shows that the first cancel has left nothing behind that would disturb the
    // same call.
    for (const reason of ['pin-cancelled', 'pin-cancelled']) {
      const asked = host.next(event);
      const response = call();
      await asked;
      host.connect.cancel(reason);
      expect(await response).toMatchObject({
        success: false,
        payload: { error: reason, code: 'Method_Cancel' },
      });
      // The device itself must have left its question, not just the promise on the host's side.
      expect((await host.device.state()).waits).toBeNull();
    }
    // The path is named because this also runs in a group with two devices, where a call without
    // one asks for a choice.
    expect(await host.connect.getFeatures({ device: { path: host.path } })).toMatchObject({ success: true });
  });

describe.each(TRANSPORTS)('a device whose owner takes time, over %s', (transport) => {
  // Without auto nobody presses the button, so a question stays open for as long as a test needs
  // it.
  use({ transport, auto: false });

  test('another program takes the device in the middle of a call; the next call gets it back', async () => {
    const item = {
      path: "m/10015'/0'",
      key: 'key',
      value: '00'.repeat(16),
      askOnEncrypt: true,
      encrypt: true,
    };
    const button = host.next('ui-button');
    const call = host.connect.cipherKeyValue(item);
    await button;

    const other = await startOther();
    const taken = host.next('device-changed');
    await other.acquire();
    await taken;
    expect(await call).toMatchObject({ success: false, payload: { code: 'Device_UsedElsewhere' } });

    // Ours again, although they never let go.
    expect(await host.connect.getFeatures()).toMatchObject({ success: true });
    // The host's own call took the device over and gave it back at its end, so neither side holds
    // it now.
    expect(await other.getSession()).toBeNull();
  });

  cancelAt('ui-button', () => host.connect.changePin());

  test('a second call on a busy device fails, or takes the place of the first', async () => {
    const button = host.next('ui-button');
    const first = host.connect.changePin();
    await button;
    expect(await host.connect.getFeatures()).toMatchObject({ payload: { code: 'Device_CallInProgress' } });
    // The override first ends the running call, which learns of it by a code of its own, and then
    // runs in its place.
    const second = host.connect.getFeatures({ override: true });
    expect(await first).toMatchObject({ payload: { code: 'Method_Override', error: 'override' } });
    expect(await second).toMatchObject({ success: true });
  });

  test('a cancel ends each call that uses a device once, and leaves the others alone', async () => {
    // Stands for a broadcast that is on its way.
    vi.spyOn(GetSettings.prototype, 'run').mockImplementation(() => resolveAfter(500, 'sent' as never));
    const button = host.next('ui-button');
    const call = host.connect.changePin();
    await button;
    // Lasts half a second and so is still running when the cancel comes; it has to end with its
    // own result.
    const broadcast = host.connect.getSettings();
    // Without a reason the calls end as Method_Interrupted with a standard text, not as
    // Method_Cancel with the caller's words.
    host.connect.cancel();
    expect(await call).toMatchObject({ payload: { code: 'Method_Interrupted', error: 'Popup closed' } });
    expect(await broadcast).toMatchObject({ success: true, payload: 'sent' });
    vi.restoreAllMocks();
  });
});

describe.each(TRANSPORTS)('a device without PIN and passphrase, over %s', (transport) => {
  use({ transport });

  // Looks only at the latest device-changed, so a test waits for each status before its next step
  // replaces it.
  const seeStatus = (wanted: string) =>
    waitFor(
      () => host.events.findLast(({ type }) => type === 'device-changed')?.payload.status === wanted,
      wanted,
    );

  test('a device that others have used says so until it is read again', async () => {
    const other = await startOther();
    const session = await other.acquire();
    await seeStatus('occupied');
    await other.release(session);
    await seeStatus('used');
    // Reading the device makes its features current again, which turns "used" into "available".
    await host.connect.getFeatures();
    await seeStatus('available');
  });

  test('a device that others have wiped and given a new seed is another device', async () => {
    const wallet = { path: host.path, instance: 0 };
    // The state of the old wallet is fetched first, to be presented later to a device that no
    // longer has that wallet.
    const opened = await host.connect.getDeviceState({ device: wallet });
    const { state } = opened.payload as { state: string };
    const previous = (await host.connect.getFeatures()).payload as { device_id: string };

    const other = await startOther();
    const session = await other.acquire();
    await seeStatus('occupied');
    await other.call(session, 'WipeDevice');
    await other.call(session, 'LoadDevice', { mnemonics: [OTHER_SEED], label: 'New' });
    // Noted before the release, because the disconnect and the connect may both be over by the
    // time the test asks for them.
    const from = host.events.length;
    await other.release(session);
    await seeStatus('used');

    const address = { path: "m/44'/60'/0'/0/0", showOnBrenik: false };
    const call = host.connect.ethereumGetAddress({ device: { ...wallet, state }, ...address });
    // The path still leads to a device, but the state belongs to the one that was there before, so
    // the call must not go on with the new seed.
    expect(await call).toMatchObject({ success: false, payload: { code: 'Device_NotFound' } });
    expect(await host.next('device-disconnect', from)).toMatchObject({ id: previous.device_id });
    const connected = await host.next('device-connect', from);
    // Same path but another id: for the host one device has left and another has come, though
    // nothing was unplugged.
    expect(connected).toMatchObject({ label: 'New', path: host.path, state: undefined });
    expect(connected.id).not.toBe(previous.device_id);
    expect(await host.connect.getDeviceState({ device: wallet })).toMatchObject({ success: true });
  });

  test('a kept session spares the device from being taken and woken up anew', async () => {
    const changes = async (keepSession: boolean) => {
      const from = host.events.length;
      await host.connect.getDeviceState({ keepSession });
      return host.events.slice(from).filter(({ type }) => type === 'device-changed').length;
    };
    // The awaits run one after another, so the counts don't mix. The middle call goes on in the
    // session that the first one kept and causes no change; the first and the last cause one each.
    expect([await changes(true), await changes(true), await changes(false)]).toEqual([1, 0, 1]);

    // Leaves the device held with no call running; the cancel has to give it back, which only the
    // other program can see.
    await changes(true);
    host.connect.cancel('discovery_interrupted');
    const other = await startOther();
    await waitFor(async () => (await other.getSession()) === null, 'the free device');
  });
});

describe.each(TRANSPORTS)('a device with passphrase, over %s', (transport) => {
  use({ transport, passphrase: true });

  cancelAt('ui-request_passphrase', () => host.connect.getDeviceState());

  test('two wallets of one device: each passphrase is asked once, and a wrong one is noticed', async () => {
    let passphrase = 'a';
    let asked = 0;
    // Reads the variable at the moment of the question, so changing it between two calls opens
    // another wallet.
    typePassphrase(host, () => {
      asked++;
      return passphrase;
    });
    const open = async (instance: number, state?: string | null) => {
      // The state is left out altogether when none is given, and only instance 0 asks to keep its
      // session.
      const device = { path: host.path, instance, ...(state !== undefined && { state }) };
      return host.connect.getDeviceState({ device, keepSession: instance === 0 });
    };

    const first = await open(0);
    passphrase = 'b';
    const second = await open(1);
    const states = [first, second].map((response) => response.success && response.payload.state);
    // The state consists of an address of the wallet, the id of the device and the instance, as in
    // "address@ID:0".
    expect(states[0]).toMatch(/^n3cF7wmnQAzLES5T2ue3Jv7JJimYdiGu8b@[0-9A-F]+:0$/i);
    expect(states[1]).toMatch(/:1$/);
    expect(asked).toBe(2);

    // The order covers staying in a wallet (1 to 1, 0 to 0) and changing it both ways; since each
    // session is found again, the count stays at 2.
    for (const instance of [0, 1, 1, 0, 0, 1]) {
      expect(await open(instance, states[instance] as string)).toMatchObject({
        payload: { state: states[instance] },
      });
    }
    expect(asked).toBe(2);

    // The device has forgotten its sessions: it asks again, and gets the other wallet's passphrase.
    await replug();
    // The passphrase is still "b" here, so the address found doesn't fit the state of wallet "a".
    const wrong = await open(0, states[0] as string);
    expect(wrong).toMatchObject({
      payload: { code: 'Device_InvalidState', error: 'Passphrase is incorrect' },
    });
    passphrase = 'a';
    expect(await open(0, states[0] as string)).toMatchObject({ success: true });
    // Two questions from the start, one for the wrong passphrase and one for the right one; the
    // refused wallet wasn't kept.
    expect(asked).toBe(4);

    await replug();
    const device = { path: host.path, instance: 0, state: states[0] as string };
    const cipher = { path: "m/10015'/0'", key: 'key', value: '00'.repeat(16) };
    // With useEmptyPassphrase set to false this call asks for the passphrase too, which is the
    // fifth question.
    expect(await host.connect.cipherKeyValue({ device, useEmptyPassphrase: false, ...cipher })).toMatchObject(
      { success: true },
    );
    expect(asked).toBe(5);
  });
});

describe.each(TRANSPORTS)('one of two devices, with a PIN, over %s', (transport) => {
  let other: StartedDevice;
  beforeAll(async () => {
    other = await startDevice({ seed: SEED, auto: true });
    host = await startHost({ transport, model: 'ilvar', pin: '1234', others: [other.port] });
    // Both devices have to be known first, or a call could find only one of them in the list.
    await waitFor(() => host.events.filter(({ type }) => type === 'device-connect').length === 2);
  });
  afterAll(async () => {
    await Promise.all([host.stop(), other.stop()]);
  });
  const open = (path: string | number) => host.connect.getDeviceState({ device: { path: String(path) } });

  cancelAt('ui-request_pin', () => open(host.path));

  test('a wrong PIN may be tried three times in one call', async () => {
    // Types the same wrong PIN at each request until it is stopped.
    const stopTyping = typePin(host, '4321');
    const invalid = () => host.events.filter(({ type }) => type === 'ui-invalid_pin').length;
    expect(await open(host.path)).toMatchObject({
      success: false,
      payload: { error: 'PIN invalid', code: 'Failure_PinInvalid' },
    });
    // The first two wrong entries lead to a new request and are reported; the third ends the call
    // with the failure instead.
    expect(invalid()).toBe(2);
    // Otherwise it would also answer the request of the next test, which enters the PIN itself.
    stopTyping();
  });

  test("the end of a call leaves the questions of another device's call open", async () => {
    const asked = host.next('ui-request_pin');
    const locked = open(host.path);
    await asked;
    // Runs from start to end on the second device while the first still waits for its PIN.
    expect(await open(other.port)).toMatchObject({ success: true });
    const payload = positions((await host.device.state()).matrix!, '1234');
    host.connect.uiResponse({ type: 'ui-receive_pin', payload });
    expect(await locked).toMatchObject({ success: true });

    // Without a path the host has to choose.
    host.answer('ui-select_device', 'ui-receive_device', ({ devices }) => ({ device: devices[1] }));
    expect(await host.connect.getFeatures()).toMatchObject({ success: true });
  });
});

describe.each(TRANSPORTS)('a blank device, over %s', (transport) => {
  use({ transport, model: 'ilvar', seed: undefined });

  const RECOVERY = { type: 0, word_count: 12, enforce_wordlist: true, u2f_counter: 1 };
  cancelAt('ui-request_word', () => host.connect.recoveryDevice(RECOVERY));

  // The case without a return comes last, because it leaves the device unplugged.
  test.each([
    ['comes back as a new one', true],
    ["isn't seen again", false],
  ])('a restart into the bootloader has succeeded when the device %s', async (_, isBack) => {
    const { connect, device, next } = host;
    const call = connect.rebootToBootloader();
    // The device has to be in its bootloader before it is unplugged, as the restart itself is done
    // by hand here.
    await waitFor(async () => (await device.state()).screen[0] === 'Bootloader');
    const start = performance.now();
    const gone = next('device-disconnect');
    await device.control('unplug');
    await gone;
    if (isBack) await device.control('plug');
    expect(await call).toMatchObject({ success: true });
    // Without a return there is no event to end the call, so the time shows that it doesn't wait
    // on and on.
    expect(performance.now() - start).toBeLessThan(5000);
    if (isBack) expect(await connect.getFeatures()).toMatchObject({ success: true });
  });
});

test.each([
  ['ilvar', '1.8.3'],
  ['sorn', '2.2.0'],
] as const)('the older passphrase protocol: %s %s', async (model, firmware) => {
  const old = await startHost({ model, firmware, passphrase: true });
  await old.connected();
  typePassphrase(old, () => 'a');
  // The second round tells whether the passphrase is asked again for a wallet that is already
  // open.
  for (const _time of [1, 2]) {
    expect(await old.connect.getDeviceState()).toMatchObject({
      payload: { state: expect.stringMatching(/^n3cF7wmnQAzLES5T2ue3Jv7JJimYdiGu8b@/) },
    });
  }
  // Only the first model has it kept on this side.
  const questions = old.events.filter(({ type }) => type === 'ui-request_passphrase');
  // Two calls lead to one question on "ilvar" but to two on "sorn", with the same wallet each
  // time.
  expect(questions).toHaveLength(model === 'ilvar' ? 1 : 2);
  await old.stop();
});
