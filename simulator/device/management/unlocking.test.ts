/*
 * Runs four simulated devices, two models each with newer and older firmware, and checks when they
 * ask for the PIN and the passphrase and when they remember them. One address path serves as the
 * probe: the address that comes back tells which wallet is open. The hosts are shared by the
 * tests, so locks and sessions left by one test are met by the next.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type Step, startHost, words } from '../testHost.ts';

type Host = Awaited<ReturnType<typeof startHost>>;

/**
 * The path is 44, 1, 0 hardened, then 0, 0. Adding instead of OR keeps the hardened levels
 * positive.
 */
const address = {
  address_n: [44, 1, 0].map((level) => level + 0x80000000).concat(0, 0),
  coin_name: 'Testnet',
};
const standard = 'mkpZhYtJu2r87Js3pDiWJDmPte2NRZ8bJV';
/**
 * Same seed and path as the address above, but with the passphrase 'a' in place of an empty one.
 */
const hidden = 'n3cF7wmnQAzLES5T2ue3Jv7JJimYdiGu8b';

const hosts: Record<string, Host> = {};
beforeAll(async () => {
  const wallet = { seed: words, passphrase: true };
  const options = {
    ilvar: { ...wallet, model: 'ilvar', pin: '1234' },
    sorn: { ...wallet, model: 'sorn', pin: '1234' },
    oldIlvar: { ...wallet, model: 'ilvar', firmware: '1.8.3' },
    oldSorn: { ...wallet, model: 'sorn', firmware: '2.2.0' },
  } as const;
  await Promise.all(
    Object.entries(options).map(async ([name, option]) => {
      // Filled by name as each host starts; the tests may read the record because beforeAll waits
      // for all of them.
      hosts[name] = await startHost(option);
    }),
  );
});
afterAll(() => Promise.all(Object.values(hosts).map((host) => host.stop())));

/** The keys at whose places the device shows the digits. */
const keys = (pin: string): Step => ({
  send: 'PinMatrixAck',
  // Sends positions counted from 1, not digits: if the matrix shows 7 in its first place, the
  // digit 7 goes out as 1.
  message: ({ matrix }) => ({ pin: [...pin].map((digit) => matrix!.indexOf(digit) + 1).join('') }),
});
const passphrase = (text: string): Step => ({ send: 'PassphraseAck', message: { passphrase: text } });

const failure = (code: string, message: string) => ({ type: 'Failure', message: { code, message } });

test('asks for the PIN and the passphrase once, each model in its way', async () => {
  const { ilvar, sorn } = hosts as Record<string, Host>;
  expect(await ilvar!.run('GetAddress', address, keys('4321'))).toEqual(
    failure('Failure_PinInvalid', 'PIN invalid'),
  );
  // Neither the wrong PIN nor the cancelling unlocks the device, so the next request is asked for
  // the PIN again.
  expect(await ilvar!.run('GetAddress', address, { send: 'Cancel', message: {} })).toEqual(
    failure('Failure_PinCancelled', 'PIN entry cancelled'),
  );
  expect((await ilvar!.run('GetAddress', address, keys('1234'), passphrase('a'))).message.address).toBe(
    hidden,
  );
  // No steps are given here, so the address can only come back if PIN and passphrase are both
  // remembered.
  expect((await ilvar!.call('GetAddress', address)).message.address).toBe(hidden);

  expect((await sorn!.run('GetAddress', address, { type: '99' })).message.code).toBe('Failure_PinInvalid');
  expect((await sorn!.run('GetAddress', address, { refuse: true })).message.code).toBe(
    'Failure_PinCancelled',
  );
  // Hands the passphrase entry over to the device, where the last step types it.
  const onDevice: Step = { send: 'PassphraseAck', message: { on_device: true } };
  const reply = await sorn!.run('GetAddress', address, { type: '1234' }, onDevice, { type: 'a' });
  expect(reply.message.address).toBe(hidden);
});

test('opens the wallet of a known session again, until the cable is pulled', async () => {
  const host = hosts.sorn!;
  const first = (await host.call('Initialize')).message;
  expect(first).not.toHaveProperty('bootloader_mode');
  // The steps below hold no PIN entry, so a device that is still locked is unlocked here first.
  if (!first.unlocked) await host.run('GetPublicKey', address, { type: '1234' });
  await host.call('Initialize');
  const open = (await host.call('Initialize')).message.session_id;
  expect(open).toHaveLength(32);
  expect((await host.run('GetAddress', address, passphrase('a'))).message.address).toBe(hidden);

  // An id that the device does not know is no error: a fresh session with its own id is opened.
  const other = (await host.call('Initialize', { session_id: new Uint8Array(32) })).message.session_id;
  expect(other).not.toEqual(open);
  // The fresh session asks for a passphrase but not for the PIN, as the lock belongs to the device
  // and not to the session.
  expect((await host.run('GetAddress', address, passphrase(''))).message.address).toBe(standard);
  expect((await host.call('Initialize', { session_id: open })).message.session_id).toEqual(open);
  // Back in the first session, its wallet answers without another passphrase.
  expect((await host.call('GetAddress', address)).message.address).toBe(hidden);

  await host.device.control('unplug');
  await host.device.control('plug');
  // The host has to acquire the device again after it was unplugged.
  await host.acquire();
  const again = (await host.call('Initialize', { session_id: open })).message;
  expect(again.unlocked).toBe(false);
  expect(again.session_id).not.toEqual(open);
});

test('locks itself before any message, and then keeps to itself what only its owner may know', async () => {
  const host = hosts.sorn!;
  const read = async () => (await host.call('GetFeatures')).message;
  await host.run('GetAddress', address, { type: '1234' });
  expect(await read()).toMatchObject({ unlocked: true, passphrase_protection: true, recovery_mode: false });

  // This only arms the lock: GetFeatures still finds the device unlocked, and the GetEntropy below
  // sets it off.
  await host.device.control('lock', 'GetEntropy');
  expect(await read()).toMatchObject({ unlocked: true });
  await host.call('GetEntropy', { size: 1 });
  const locked = await read();
  expect(locked).toMatchObject({ unlocked: false, pin_protection: true });
  expect(locked).not.toHaveProperty('passphrase_protection');
  expect(locked).not.toHaveProperty('recovery_mode');
});

test('speaks of passphrases as older firmware does', async () => {
  const { oldIlvar, oldSorn } = hosts as Record<string, Host>;
  expect((await oldIlvar!.call('Initialize')).message.session_id).toBeUndefined();
  expect((await oldIlvar!.run('GetAddress', address, passphrase('a'))).message.address).toBe(hidden);
  // This firmware has no session ids, so Initialize drops the passphrase and the next request asks
  // for it anew.
  await oldIlvar!.call('Initialize');
  expect((await oldIlvar!.call('GetAddress', address)).type).toBe('PassphraseRequest');

  // Pressing takes the host's keyboard; the device then gives a text that stands for the passphrase.
  const proof = await oldSorn!.run('GetAddress', address, { press: true }, passphrase('a'));
  expect(proof.type).toBe('Deprecated_PassphraseStateRequest');
  const known: Step = { send: 'Deprecated_PassphraseStateAck', message: {} };
  // The address is held back until the host acknowledges the state.
  expect((await oldSorn!.call('Deprecated_PassphraseStateAck')).message.address).toBe(hidden);

  const answer = (text: string): Step => ({
    send: 'PassphraseAck',
    message: { passphrase: text, _state: proof.message.state },
  });
  // The state belongs to the passphrase 'a', so sending it along with 'b' must fail.
  await oldSorn!.call('Initialize');
  expect((await oldSorn!.run('GetAddress', address, { press: true }, answer('b'))).message.code).toBe(
    'Failure_DataError',
  );
  // Refusing to use the host's keyboard moves the entry to the device; the request then says so
  // with _on_device.
  const asked = await oldSorn!.run('GetAddress', address, { refuse: true });
  expect(asked).toEqual({ type: 'PassphraseRequest', message: { _on_device: true } });
  // The acknowledgement carries the earlier state but no passphrase, since 'a' is typed on the
  // device and matches that state.
  const opened = await oldSorn!.run('PassphraseAck', { _state: proof.message.state }, { type: 'a' }, known);
  expect(opened.message.address).toBe(hidden);

  // With this flag the wallet of the empty passphrase opens without a question.
  await oldSorn!.call('Initialize', { _skip_passphrase: true });
  expect((await oldSorn!.call('GetAddress', address)).message.address).toBe(standard);
});
