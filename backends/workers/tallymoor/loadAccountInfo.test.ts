/*
 * Checks with a fake socket which payments loadAccountInfo asks for one by one, and what becomes
 * of their size and data output. All three payments are alike but for their height and bytes, so
 * only these decide.
 */
import { expect, test, vi } from 'vitest';
import { loadAccountInfo } from './loadAccountInfo.ts';

/**
 * The output script within HEX, where the 06 before it is its length in bytes.
 */
const DATA = '6a04ff00c3a9';
/** One input, and an output of nothing but data. */
const HEX = `0200000001${'aa'.repeat(32)}0000000000fdffffff010000000000000000066a04ff00c3a900000000`;

/**
 * Sequence 0xfffffffd marks a payment as replaceable, and height -1 as not yet mined.
 */
const payment = (txid: string, fields: object = {}) => ({
  txid,
  vin: [{ n: 0, addresses: ['own'], isAddress: true, value: '500', sequence: 0xfffffffd }],
  vout: [{ n: 0, addresses: ['OP_RETURN'], isAddress: false, value: '0' }],
  fees: '500',
  blockHeight: -1,
  ...fields,
});

const load = async (getTransaction: () => Promise<unknown>) => {
  const transactions = [
    payment('waiting'),
    payment('mined', { blockHeight: 7 }),
    payment('full', { hex: HEX }),
  ];
  const socket = {
    getAccountInfo: async () => ({ address: 'own', balance: '0', transactions }),
    getTransaction: vi.fn(getTransaction),
  };
  const { history } = await loadAccountInfo(socket as never, { descriptor: 'own', details: 'txs' });
  // 'mined' is at height 7 and 'full' has its bytes, so neither is asked for.
  expect(socket.getTransaction.mock.calls).toEqual([['waiting']]);
  return history.transactions!.map(({ details }) => [details.size, details.vout[0]?.hex]);
};

test('the bytes of a payment that can be replaced are asked for where the account lacks them', async () => {
  const full = [HEX.length / 2, DATA];
  expect(await load(async () => ({ txid: 'waiting', hex: HEX }))).toEqual([full, [0, undefined], full]);
});

test('an account is told also without them', async () => {
  const [waiting] = await load(() => Promise.reject(new Error('Not found')));
  expect(waiting).toEqual([0, undefined]);
});
