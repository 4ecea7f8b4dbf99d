import { bytesToHex } from '@noble/hashes/utils.js';
import bitcore from 'bitcore-lib';
import { expect, it } from 'vitest';
import { path, testDevice } from '../testDevice.ts';
import { fund, sign } from './testHost.ts';

it.each([
  ['Litecoin', "m/84'/2'/0'/0/0", 'SPENDWITNESS', 'ltc1qjmxnz78nmc8nq77wuxh25n2es7rzm5c2rkk4wh'],
  ['Bcash', "m/44'/145'/0'/0/0", 'SPENDADDRESS', 'bitcoincash:qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6'],
  ['Dash', "m/44'/5'/0'/0/0", 'SPENDADDRESS', 'XoJA8qE3N2Y3jMLEtZ3vcN42qseZ8LvFf5'],
  ['Dogecoin', "m/44'/3'/0'/0/0", 'SPENDADDRESS', 'DBus3bamQjgJULBJtYXpEzDWQRwF5iwxgC'],
  ['Zcash', "m/44'/133'/0'/0/0", 'SPENDADDRESS', 't1XVXWCvpMgBvUaed4XDqWtgQgJSu1Ghz7F'],
])('derives the well-known %s address', async (coin_name, text, script_type, address) => {
  const request = { coin_name, address_n: path(text), script_type };
  expect(await testDevice().call('GetAddress', request)).toEqual({ address });
});

it.each([
  ['Bcash', "m/44'/145'/0'/0/0", 0x41],
  ['Bgold', "m/44'/156'/0'/0/0", 0x4f41],
])('signs %s with its fork id', async (coin_name, text, type) => {
  const address_n = path(text);
  const { call } = testDevice();
  const { node } = await call('GetPublicKey', { coin_name, address_n });
  const { address } = await call('GetAddress', { coin_name, address_n });
  const script = bitcore.Script.buildPublicKeyHashOut(new bitcore.PublicKey(Buffer.from(node.public_key)));
  const { id, described } = fund([[100_000, script.toHex()]]);
  const { serializedTx, signatures } = await sign({
    inputs: [{ address_n, prev_hash: id, prev_index: 0, amount: 100_000 }],
    outputs: [{ address, amount: 90_000 }],
    transactions: new Map([[bytesToHex(id), described]]),
    head: { coin_name },
  });

  const tx = new bitcore.Transaction(serializedTx);
  const amount = Buffer.alloc(8);
  amount.writeUInt32LE(100_000);
  const code = Buffer.from([25, ...script.toBuffer()]);
  const hash = bitcore.Transaction.SighashWitness.sighash(tx, type, 0, code, amount);
  const signature = bitcore.crypto.Signature.fromDER(Buffer.from(signatures[0]!, 'hex'));
  const key = new bitcore.PublicKey(Buffer.from(node.public_key));
  expect(bitcore.crypto.ECDSA.verify(hash, signature, key)).toBe(true);
  expect(tx.inputs[0].script.chunks[0].buf.at(-1)).toBe(0x41);
});
