/*
 * Puts `createSealer` through its cases, first over an in-memory keyring, then over
 * `systemKeyring` with the real `secret-tool`. A sealer remembers keys and failures for itself
 * alone, so a second sealer over the same keyring acts as a later start of the program and has to
 * fetch its key anew. Failures are expected as answers with `success: false`, not as rejections.
 */
import { spawnSync } from 'node:child_process';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startKeyring } from '../testing/startKeyring.ts';
import { createSealer, Dismissal, type Keyring, systemKeyring } from './sealText.ts';

/**
 * `find` matches when the wanted attributes are a subset of the saved ones: asking by application
 * gives the first key saved, asking with an id gives that very key. While locked it answers as if
 * empty, yet `save` still adds items.
 */
const memoryKeyring = () => {
  const items: { attributes: Record<string, string>; secret: string }[] = [];
  let isLocked = false;
  const keyring: Keyring = {
    find: async (wanted) =>
      isLocked
        ? undefined
        : items.find(({ attributes }) =>
            Object.entries(wanted).every(([name, value]) => attributes[name] === value),
          )?.secret,
    save: async (attributes, secret) => {
      items.push({ attributes, secret });
    },
  };
  const lock = (locked: boolean) => {
    isLocked = locked;
  };
  return { keyring, lock, items };
};

/**
 * Throws the sealer's own error, so that a failed seal ends the test there and not at a later
 * comparison.
 */
const payloadOf = (answer: Awaited<ReturnType<ReturnType<typeof createSealer>['seal']>>) => {
  if (!answer.success) throw new Error(answer.error);
  return answer.payload;
};

test('a sealed text is opened by a later start, and by no other keyring', async () => {
  const { keyring, items } = memoryKeyring();
  const sealer = createSealer(keyring);
  // Both calls share one pending key, hence the single item below, but each draws its own IV,
  // hence the different payloads.
  const [sealed, again] = await Promise.all([sealer.seal('Žluť 🔑'), sealer.seal('Žluť 🔑')]);
  expect(payloadOf(sealed)).not.toBe(payloadOf(again));
  expect(items).toHaveLength(1);
  expect(await createSealer(keyring).unseal(payloadOf(sealed))).toEqual({
    success: true,
    payload: 'Žluť 🔑',
  });
  expect(await createSealer(memoryKeyring().keyring).unseal(payloadOf(sealed))).toMatchObject({
    success: false,
  });
});

test('a text that was changed is refused', async () => {
  const sealer = createSealer(memoryKeyring().keyring);
  const [id, content = ''] = payloadOf(await sealer.seal('secret')).split('.');
  const bytes = Buffer.from(content, 'base64');
  // The first 12 bytes are the IV, so this flips a bit in the first byte of the encrypted text,
  // which the authentication tag then no longer fits.
  bytes[12]! ^= 1;
  for (const text of [`${id}.${bytes.toString('base64')}`, `${id}.`, id, '', undefined])
    expect(await sealer.unseal(text)).toMatchObject({ success: false });
});

test('a keyring that seemed empty keeps its old key', async () => {
  const { keyring, lock } = memoryKeyring();
  const sealed = payloadOf(await createSealer(keyring).seal('old'));
  lock(true);
  // The lookup finds nothing, so a second key is saved beside the first. The old text still opens
  // because `unseal` looks for the id it carries.
  await createSealer(keyring).seal('new');
  lock(false);
  expect(await createSealer(keyring).unseal(sealed)).toEqual({ success: true, payload: 'old' });
});

test.each(['seal', 'unseal'] as const)(
  'a keyring is asked no more once its question to %s was dismissed',
  async (first) => {
    const { keyring } = memoryKeyring();
    const sealed = payloadOf(await createSealer(keyring).seal('secret'));
    const dismiss = vi.fn(async () => {
      throw new Dismissal();
    });
    const sealer = createSealer({ find: dismiss, save: dismiss });
    const use = [() => sealer.seal('a'), () => sealer.unseal(sealed)];
    // Whichever comes first puts the one question; the other must respect a dismissal it didn't
    // cause.
    if (first === 'unseal') use.reverse();
    const answers = await Promise.all([...use, ...use].map((act) => act()));
    // The fifth call starts after the other four have settled, so it shows that the dismissal
    // outlasts the queue.
    expect([...answers, await use[1]!()]).toEqual(Array(5).fill({ success: false, error: 'not available' }));
    expect(dismiss).toHaveBeenCalledOnce();
  },
);

test('a keyring that has failed once is asked again a little later', async () => {
  // With just `Date` faked, promises and real timers go on, while the sealer's pause follows the
  // test's clock.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const { keyring } = memoryKeyring();
  const sealed = payloadOf(await createSealer(keyring).seal('secret'));
  const find = vi.spyOn(keyring, 'find').mockRejectedValueOnce(new Error('No answer'));
  const sealer = createSealer(keyring);
  const use = () => Promise.all([sealer.seal('a'), sealer.unseal(sealed), sealer.seal('b')]);
  expect(await use()).toEqual(Array(3).fill({ success: false, error: 'not available' }));
  expect(find).toHaveBeenCalledOnce();
  // Well past the pause of 10,000 ms, so the next question reaches the keyring, whose mocked
  // rejection was for one call.
  vi.advanceTimersByTime(60_000);
  expect(await use()).toMatchObject([{ success: true }, { payload: 'secret' }, { success: true }]);
});

test('without a keyring nothing is sealed', async () => {
  // A set address passes the check for a session bus, so the failure comes from running the tool.
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/no/such/bus');
  onTestFinished(() => void vi.unstubAllEnvs());
  const answer = { success: false, error: 'not available' };
  expect(await createSealer(systemKeyring).seal('x')).toEqual(answer);
  expect(await createSealer(systemKeyring).unseal('a.b')).toEqual(answer);
});

test("the system's keyring keeps the key, and isn't taken for an empty one while it is locked", async () => {
  // Must precede `startKeyring`, which copies the environment for the bus and the keyring.
  vi.stubEnv('DISPLAY', undefined);
  const keyring = await startKeyring();
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', keyring.address);
  onTestFinished(() => {
    vi.unstubAllEnvs();
    keyring.stop();
  });
  const sealed = payloadOf(await createSealer(systemKeyring).seal('label key'));
  expect(await createSealer(systemKeyring).unseal(sealed)).toEqual({ success: true, payload: 'label key' });

  // There is no display on which it could ask for its password.
  spawnSync('secret-tool', ['lock']);
  // A `save` here would mean that the locked keyring was taken for an empty one and given another
  // key.
  const save = vi.spyOn(systemKeyring, 'save');
  const answer = { success: false, error: 'not available' };
  expect(await createSealer(systemKeyring).unseal(sealed)).toEqual(answer);
  expect(await createSealer(systemKeyring).seal('other')).toEqual(answer);
  expect(save).not.toHaveBeenCalled();
});
