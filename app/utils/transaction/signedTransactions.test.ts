/*
 * Has ethers sign Ethereum transactions and ripple-binary-codec encode XRP ones, and expects the
 * two readers to return the fields that went in.
 */
import { Wallet } from 'ethers';
import { encode } from 'ripple-binary-codec';
import { expect, test } from 'vitest';
import { readEthereumTx } from './readEthereumTx.ts';
import { readLedgerPayment } from './readLedgerPayment.ts';

/**
 * A constant key keeps the signer's address the same in every run.
 */
const signer = new Wallet(`0x${'17'.repeat(32)}`);
const to = '0xd8dA6BF26964aF9D7eEd9e03E53415D37aA96045';

// With the chain id 2 ** 33, "v" is 17179869219 or one more, beyond 32 bits, so the reader can't
// use bitwise operators on it. For the last kind, the expected gas price is the maximum fee, not
// the tip.
test.each([
  ['of the first kind', { type: 0, gasPrice: 5n }],
  ['for one chain', { type: 0, chainId: 2 ** 33, gasPrice: 5n }],
  ['with a list of what it touches', { type: 1, chainId: 1, gasPrice: 5n }],
  ['with a tip', { type: 2, chainId: 1, maxPriorityFeePerGas: 1n, maxFeePerGas: 5n }],
])("an Ethereum transaction %s is read, with its signer's address", async (_, fields) => {
  // RLP writes 0 as no bytes at all, and 300 takes two.
  for (const nonce of [0, 1, 2, 300]) {
    const payment = { to, nonce, value: 10n ** 18n, gasLimit: 21_000, data: '0x00ff' };
    expect(readEthereumTx(await signer.signTransaction({ ...payment, ...fields }))).toEqual({
      ...payment,
      from: signer.address,
      value: String(payment.value),
      gasPrice: '5',
    });
  }
});

/**
 * The amount is too large for a Number to hold exactly, and the sequence and flags would turn
 * negative if they were read as signed.
 */
const payment = {
  Account: 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh',
  Destination: 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe',
  Amount: '99999999999999999',
  Fee: '12',
  Sequence: 4_000_000_000,
  Flags: 0x80000000,
};

test('an XRP payment is read whatever else it carries, and nothing else is taken for one', () => {
  // The reader has to step over each of these by its exact length, or the fields behind it would
  // be misread; at the memos, a list, it stops.
  const more = {
    TransactionType: 'Payment',
    DestinationTag: 7,
    LastLedgerSequence: 9,
    InvoiceID: 'AB'.repeat(32),
    SendMax: { currency: 'USD', issuer: payment.Account, value: '1.5' },
    SigningPubKey: `02${'11'.repeat(32)}`,
    TxnSignature: '30'.repeat(71),
    Memos: [{ Memo: { MemoData: 'FF' } }],
  };
  expect(readLedgerPayment(encode({ ...payment, ...more }))).toEqual(payment);
  // An amount in tokens isn't recorded by the reader, which then lacks what makes a payment.
  const inTokens = { ...payment, ...more, Amount: more.SendMax };
  expect(readLedgerPayment(encode(inTokens))).toBeUndefined();
  const { Amount: _, Destination: __, SendMax: ___, ...setting } = { ...payment, ...more };
  expect(readLedgerPayment(encode({ ...setting, TransactionType: 'AccountSet' }))).toBeUndefined();
});
