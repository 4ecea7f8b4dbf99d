/*
 * Runs Discovery against a made-up wallet and backend, without a device. The descriptor carries
 * the account's index from one to the other, and the backend calls an account empty from a chosen
 * index on. A gate in front of the backend's answer lets a test stop the walk in the middle of an
 * account and start it again.
 */
import { expect, test } from 'vitest';
import { deferred } from '../../../utils/index.ts';
import { Discovery } from './Discovery.ts';

const coinInfo = {
  type: 'bitcoin',
  shortcut: 'BTC',
  slip44: 0,
  decimals: 8,
  xPubMagicSegwitNative: 1,
};

/** A wallet in which the first accounts of each type are used; the backend answers when it is let. */
const create = (used: number) => {
  const gate = { open: Promise.resolve() as Promise<unknown> };
  const commands = {
    // The remainder takes off the hardening bit, so 84'/0'/3' becomes "84/0/3", whose third part
    // is the index.
    getAccountDescriptor: async (_: unknown, path: number[]) => ({
      descriptor: path.map((n) => n % 2 ** 31).join('/'),
      address_n: path,
    }),
  };
  const blockchain = {
    coinInfo,
    getAccountInfo: async ({ descriptor }: { descriptor: string }) => {
      await gate.open;
      const empty = Number(descriptor.split('/')[2]) >= used;
      return { empty, availableBalance: empty ? '0' : '150000000' };
    },
  };
  return { gate, discovery: new Discovery({ commands, blockchain } as never) };
};

test('each type is walked up to its first empty account, which is hidden when it comes late', async () => {
  // With eleven used accounts, index 10 is the last that holds something and index 11 the first
  // empty one. Both lie in the hidden range, so #11 appears only together with its balance and #12
  // not at all.
  const { discovery } = create(11);
  const hidden: boolean[] = [];
  discovery.on('progress', (accounts) =>
    hidden.push(accounts.some(({ label, balance }) => label === 'Account #11' && !balance)),
  );
  await discovery.start();
  expect(discovery.completed).toBe(true);
  const labels = Array.from({ length: 11 }, (_, i) => `Account #${i + 1}`);
  expect(discovery.accounts.map(({ label }) => label)).toEqual([...labels, ...labels]);
  expect(discovery.accounts[0]).toMatchObject({ type: 'p2wpkh', balance: '1.5 BTC' });
  expect(hidden).not.toContain(true);
});

test('a server that calls every account used is not asked for ever', async () => {
  const { discovery } = create(Number.POSITIVE_INFINITY);
  await discovery.start();
  // The limit of 100 accounts applies to each type, and this coin has two.
  expect(discovery.accounts).toHaveLength(200);
});

test('stopped while the backend is asked, it goes on with the same account, once', async () => {
  const { gate, discovery } = create(1);
  const late = deferred.create();
  gate.open = late.promise;
  const first = discovery.start();
  // The first progress comes when the account is shown without a balance, just before the backend
  // is asked, so the stop falls into that wait.
  await new Promise((resolve) => discovery.once('progress', resolve));
  discovery.stop();
  expect(discovery.interrupted).toBe(true);

  // The first walk still waits at the old gate while the second finds an open one. When the old
  // answer arrives, its walk is no longer current and returns without moving the index, so no
  // account is skipped or doubled.
  gate.open = Promise.resolve();
  const second = discovery.start();
  late.resolve();
  await Promise.all([first, second]);
  expect(discovery.accounts.map(({ type, label, empty }) => [type, label, empty])).toEqual([
    ['p2wpkh', 'Account #1', false],
    ['p2wpkh', 'Account #2', true],
    ['p2pkh', 'Account #1', false],
    ['p2pkh', 'Account #2', true],
  ]);
  // Stopping a finished search doesn't count as an interruption.
  discovery.stop();
  expect(discovery.interrupted).toBe(false);
});
