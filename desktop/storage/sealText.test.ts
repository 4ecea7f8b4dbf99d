import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createSealer, type Keyring, systemKeyring } from './sealText.ts';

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

const payloadOf = (answer: Awaited<ReturnType<ReturnType<typeof createSealer>['seal']>>) => {
  if (!answer.success) throw new Error(answer.error);
  return answer.payload;
};

test('a sealed text is opened by a later start, and by no other keyring', async () => {
  const { keyring, items } = memoryKeyring();
  const sealer = createSealer(keyring);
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
  bytes[12]! ^= 1;
  for (const text of [`${id}.${bytes.toString('base64')}`, `${id}.`, id, '', undefined])
    expect(await sealer.unseal(text)).toMatchObject({ success: false });
});

test('a keyring that seemed empty keeps its old key', async () => {
  const { keyring, lock } = memoryKeyring();
  const sealed = payloadOf(await createSealer(keyring).seal('old'));
  lock(true);
  await createSealer(keyring).seal('new');
  lock(false);
  expect(await createSealer(keyring).unseal(sealed)).toEqual({ success: true, payload: 'old' });
});

test('without a keyring nothing is sealed', async () => {
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/no/such/bus');
  onTestFinished(() => void vi.unstubAllEnvs());
  const answer = { success: false, error: 'not available' };
  expect(await createSealer(systemKeyring).seal('x')).toEqual(answer);
  expect(await createSealer(systemKeyring).unseal('a.b')).toEqual(answer);
});

test("the system's keyring keeps the key", async () => {
  const home = mkdtempSync(join(tmpdir(), 'orvel-keyring-'));
  const bus = spawn('dbus-daemon', ['--session', '--nofork', '--print-address'], {
    stdio: ['ignore', 'pipe', 'ignore'],
  });
  const [address] = await once(bus.stdout, 'data');
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', String(address).trim());
  vi.stubEnv('HOME', home);
  vi.stubEnv('XDG_RUNTIME_DIR', home);
  vi.stubEnv('XDG_DATA_HOME', home);
  // It goes on in the background, unlocked, and ends with the bus.
  const keyring = spawn('gnome-keyring-daemon', ['--unlock', '--components=secrets'], {
    stdio: ['pipe', 'ignore', 'ignore'],
  });
  onTestFinished(() => {
    vi.unstubAllEnvs();
    bus.kill();
    rmSync(home, { recursive: true, force: true });
  });
  keyring.stdin.end('password');
  await once(keyring, 'exit');
  const sealed = payloadOf(await createSealer(systemKeyring).seal('label key'));
  expect(await createSealer(systemKeyring).unseal(sealed)).toEqual({ success: true, payload: 'label key' });
});
