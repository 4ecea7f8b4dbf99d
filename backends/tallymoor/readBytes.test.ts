/*
 * Compares the byte reader with transactions that a separate library builds and signs, then feeds
 * it input that it must refuse. The signed form has to give the size and the scripts, the unsigned
 * one only the scripts.
 */
import { p2wpkh, Transaction } from '@scure/btc-signer';
import { pubECDSA } from '@scure/btc-signer/utils.js';
import { expect, test } from 'vitest';
import { readBytes } from './readBytes.ts';

const key = new Uint8Array(32).fill(1);
const { script } = p2wpkh(pubECDSA(key));

/**
 * 300 outputs are more than one byte can count (up to 252), so that case also covers the longer
 * form of a count.
 */
const sign = (inputs: number, outputs: number) => {
  const tx = new Transaction();
  for (let index = 0; index < inputs; index++)
    tx.addInput({ txid: key, index, witnessUtxo: { script, amount: 1_000_000n } });
  for (let index = 0; index < outputs; index++) tx.addOutput({ script, amount: 1000n });
  tx.sign(key);
  tx.finalize();
  return tx;
};

test.each([
  [1, 2],
  [3, 300],
])('%i inputs and %i outputs weigh what an independent library says', (inputs, outputs) => {
  const tx = sign(inputs, outputs);
  const scripts = Array(outputs).fill(Buffer.from(script).toString('hex'));
  expect(readBytes(tx.hex)).toEqual({ vsize: tx.vsize, scripts });
  expect(readBytes(Buffer.from(tx.unsignedTx).toString('hex'))).toEqual({ scripts });
});

test.each([
  ['no bytes', undefined],
  ['another format', `${Buffer.from(sign(1, 2).unsignedTx).toString('hex')}00`],
  ['a cut transaction', sign(1, 2).hex.slice(0, 120)],
  ['a count without end', `020000000001${'ff'.repeat(60)}`],
])('nothing is read from %s', (_, hex) => {
  // A bad length or a huge count must end in the empty result, without a partial list or an
  // endless loop.
  expect(readBytes(hex)).toEqual({ scripts: [] });
});
