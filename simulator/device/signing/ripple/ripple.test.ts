/*
 * Runs both Ripple methods on an in-memory device with fixed seed words, which makes the expected
 * address a constant. The signed payment is decoded again and compared with the request, then its
 * signature is verified and the screens are compared in order.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { decode, encodeForSigning } from 'ripple-binary-codec';
import { verify } from 'ripple-keypairs';
import { expect, it } from 'vitest';
import { path, testDevice } from '../testDevice.ts';

const address_n = path("m/44'/144'/0'/0/0");
const destination = 'r9cZA1mLK5R5Am25ArfXFmqgNwjZgnfk59';
const payment = { amount: '100000000', destination, destination_tag: 7 };

it('derives the well-known address and signs a payment from it', async () => {
  const { call, shown } = testDevice();
  const { address } = await call('RippleGetAddress', { address_n });
  expect(address).toBe('rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3');

  const request = { address_n, fee: '12', flags: 0x80000000, sequence: 25, payment };
  const { serialized_tx, signature } = await call('RippleSignTx', request);
  const tx = decode(bytesToHex(serialized_tx)) as Record<string, string>;
  expect(tx).toMatchObject({
    Account: address,
    Amount: payment.amount,
    Destination: destination,
    DestinationTag: 7,
    Fee: '12',
    Flags: 0x80000000,
    Sequence: 25,
  });
  // encodeForSigning leaves TxnSignature out of the decoded transaction, so this rebuilds the
  // bytes that were signed.
  expect(verify(encodeForSigning(tx), bytesToHex(signature), tx.SigningPubKey!)).toBe(true);
  // Index 1 is the first text line, after the button code.
  expect(shown.map((lines) => lines[1])).toEqual([
    'Destination tag 7',
    'Fee 0.000012 XRP',
    'Send 100.000000 XRP',
  ]);
});
