/*
 * Pays a coin to a device's address on a simulated chain, has the device sign a payment that
 * spends it, and hands the result back to the chain. The funding transaction is fetched from the
 * indexer and taken apart, because the signer gets the previous transaction in full beside the
 * input. The chain then has to refuse a changed copy and accept the signed one.
 */
import { expect, test } from 'vitest';
import { sign } from '../../device/signing/bitcoin/testHost.ts';
import { path, testDevice } from '../../device/signing/testDevice.ts';
import { type BitcoinCoin, coins } from '../coins.ts';
import { BitcoinIndexer } from './BitcoinIndexer.ts';
import { readTransaction } from './rawTransaction.ts';

const indexerOf = (shortcut: string) => {
  const coin = coins.find((other) => other.shortcut === shortcut) as BitcoinCoin;
  const indexer = new BitcoinIndexer(coin);
  // Asks the indexer directly, without a server: the line drops whatever is sent to it, and a
  // refusal surfaces as an exception, which the last steps of the test rely on.
  const ask = (method: string, params: object) => {
    const request = { id: '0', method, params };
    // biome-ignore lint/suspicious/noExplicitAny: replies are looked at as they come
    return indexer.answer(request, { send: () => undefined }).data as any;
  };
  return { coin, indexer, ask };
};

// Device and chain were written apart: each coin's own way to hash a transaction has to be the same for both.
test.each([
  ['BCH', 'Bcash', "m/44'/145'/0'/0/0", {}],
  ['BTG', 'Bgold', "m/44'/156'/0'/0/0", {}],
  ['BTG', 'Bgold', "m/49'/156'/0'/0/0", { script_type: 'SPENDP2SHWITNESS' }],
  ['DASH', 'Dash', "m/44'/5'/0'/0/0", {}],
  ['PPC', 'Peercoin', "m/44'/6'/0'/0/0", {}],
  ['ZEC', 'Zcash', "m/44'/133'/0'/0/0", {}],
])('%s takes what the device signed for %s at %s', async (shortcut, coin_name, place, kind) => {
  const { coin, indexer, ask } = indexerOf(shortcut);
  const address_n = path(place);
  const { address } = await testDevice().call('GetAddress', { coin_name, address_n, ...kind });
  indexer.pay({ address, amount: '100000' });
  indexer.mine(1);
  const [{ txid, vout }] = ask('getAccountUtxo', { descriptor: address });
  const previous = readTransaction(Buffer.from(ask('getTransaction', { txid }).hex, 'hex'), coin.format);
  // The top bit is a mark of newer Zcash-like transactions, not part of the version: 0x80000004
  // gives 4, which also picks the branch id.
  const version = previous.header & 0x7fffffff;
  // For coins of the other formats these three stay undefined.
  const zcash = {
    version_group_id: previous.group,
    branch_id: coin.branchIds?.[version],
    expiry: previous.expiry,
  };

  const { serializedTx } = await sign({
    inputs: [{ address_n, prev_hash: Buffer.from(txid, 'hex'), prev_index: vout, amount: 100_000, ...kind }],
    outputs: [{ address, amount: 90_000 }],
    transactions: new Map([
      [
        txid,
        {
          head: { version, lock_time: 0, timestamp: previous.time, ...zcash },
          inputs: previous.inputs.map((input) => ({
            prev_hash: Buffer.from(input.txid, 'hex'),
            prev_index: input.vout,
            script_sig: input.script,
            sequence: input.sequence,
          })),
          bin_outputs: previous.outputs.map(({ value, script }) => ({
            amount: Number(value),
            script_pubkey: script,
          })),
          extra_data: previous.rest.length > 0 ? previous.rest : undefined,
        },
      ],
    ]),
    head: { coin_name, version, timestamp: previous.time, ...zcash },
  });
  // 90,000 is 0x015f90, written as 90 5f 01. The copy pays 90,001, so the signature no longer fits
  // it. It has to go first, since the true transaction uses up the output.
  const changed = serializedTx.replace('905f01', '915f01');
  expect(() => ask('sendTransaction', { hex: changed })).toThrow(/must not spend/);
  expect(ask('sendTransaction', { hex: serializedTx }).result).toHaveLength(64);
});
