/*
 * Runs whole signing exchanges against a started host program instead of a device object. One host
 * serves all tests in the file, started before them and stopped after. connect turns the back and
 * forth of a request into a single call, with a function that answers the device's questions. The
 * results are then judged by independent libraries, which decode the transactions or check the
 * signatures.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import bitcore from 'bitcore-lib';
import { Transaction } from 'ethers';
import { decode } from 'ripple-binary-codec';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { DeviceMessage } from '../conversation.ts';
import { startHost, words } from '../testHost.ts';
import { fund, signOver } from './bitcoin/testHost.ts';
import * as cardano from './cardano/testTransaction.ts';
import { path, script } from './testDevice.ts';

let host: Awaited<ReturnType<typeof startHost>>;
beforeAll(async () => {
  host = await startHost({ seed: words, auto: true });
});
afterAll(() => host.stop());

/**
 * Tells a question from a final reply. Two of these types serve as both, so their fields decide;
 * the Cardano ones always need an answer. A type not listed here counts as final.
 */
const isLast: Record<string, (message: DeviceMessage['message']) => boolean> = {
  TxRequest: ({ request_type }) => request_type === 'TXFINISHED',
  // While data is missing the device names how much it wants; the signed reply has no such length.
  EthereumTxRequest: ({ data_length }) => !data_length,
  CardanoTxItemAck: () => false,
  CardanoTxAuxiliaryDataSupplement: () => false,
  CardanoTxWitnessResponse: () => false,
  CardanoTxBodyHash: () => false,
};

/** Speaks to the started program, through the daemon: presses, and answers until the last reply. */
const connect = (answer: (asked: DeviceMessage) => DeviceMessage) => ({
  call: async (type: string, message: DeviceMessage['message']) => {
    let reply = await host.call(type, message);
    for (;;) {
      if (reply.type === 'Failure') throw new Error(reply.message.message);
      // Button prompts are acknowledged here, so the answer function never sees them.
      if (reply.type === 'ButtonRequest') reply = await host.call('ButtonAck');
      else if (isLast[reply.type]?.(reply.message) ?? true) return reply.message;
      else {
        const next = answer(reply);
        reply = await host.call(next.type, next.message);
      }
    }
  },
});

/**
 * For requests that should need no further answers; a question from the device is met with Cancel.
 */
const { call } = connect(() => ({ type: 'Cancel', message: {} }));

it('signs 250 inputs of as many transactions', async () => {
  const head = { coin_name: 'Testnet' };
  const address_n = path("m/44'/1'/0'/0/0");
  const { address } = await call('GetAddress', { ...head, address_n });
  const output = new bitcore.Script(new bitcore.Address(address));
  // Every input spends its own funding transaction of 1000, so 250,000 comes in, 200,000 goes out
  // and 50,000 is left as the fee.
  const funding = Array.from({ length: 250 }, (_, i) => fund([[1000, output.toHex()]], i));
  const { signatures, serializedTx } = await signOver(connect, {
    head,
    inputs: funding.map(({ id }) => ({ address_n, prev_hash: id, prev_index: 0, amount: 1000 })),
    outputs: [{ address, amount: 200_000 }],
    transactions: new Map(funding.map(({ id, described }) => [bytesToHex(id), described])),
  });
  expect(signatures).toHaveLength(250);
  const tx = new bitcore.Transaction(serializedTx);
  // Runs the script of the last input, the one reached after all the others.
  expect(new bitcore.Script.Interpreter().verify(tx.inputs[249].script, output, tx, 249)).toBe(true);
});

it('signs for Ethereum, XRP and Cardano', async () => {
  // One byte more than a chunk holds, so the device has to ask exactly once, for the last byte.
  const data = new Uint8Array(1025).fill(1);
  const more = connect(() => ({ type: 'EthereumTxAck', message: { data_chunk: data.slice(1024) } }));
  const { signature_v, signature_r, signature_s } = await more.call('EthereumSignTx', {
    address_n: path("m/44'/60'/0'/0/0"),
    chain_id: 1,
    gas_price: Uint8Array.of(5),
    gas_limit: Uint8Array.of(6),
    to: 'd8da6bf26964af9d7eed9e03e53415d37aa96045',
    data_length: data.length,
    data_initial_chunk: data.slice(0, 1024),
  });
  // Nonce and value are left out on both sides and count as zero. ethers recovers the sender from
  // the signature, so any difference in the signed fields would give another address.
  const { from } = Transaction.from({
    type: 0,
    chainId: 1,
    gasPrice: 5,
    gasLimit: 6,
    to: '0xd8da6bf26964af9d7eed9e03e53415d37aa96045',
    data: `0x${bytesToHex(data)}`,
    signature: { v: signature_v, r: `0x${bytesToHex(signature_r)}`, s: `0x${bytesToHex(signature_s)}` },
  });
  expect(from).toBe('0x9858EfFD232B4033E47d90003D41EC34EcaEda94');

  const payment = { amount: '5', destination: 'r9cZA1mLK5R5Am25ArfXFmqgNwjZgnfk59' };
  const xrp = { address_n: path("m/44'/144'/0'/0/0"), fee: '12', sequence: 1, payment };
  const { serialized_tx } = await call('RippleSignTx', xrp);
  expect(decode(bytesToHex(serialized_tx))).toMatchObject({ Amount: '5', Sequence: 1 });

  // The script keeps the device's messages too, and the witness and the body hash are picked from
  // those, as they arrive midway and not in the final reply.
  const { asked, answer } = script(...cardano.items());
  await connect(answer).call('CardanoSignTxInit', cardano.head);
  const reply = (type: string) => asked.find((question) => question.type === type)!.message;
  const { pub_key, signature } = reply('CardanoTxWitnessResponse');
  // The signature has to hold for the hash the device itself reported.
  expect(ed25519.verify(signature, reply('CardanoTxBodyHash').tx_hash, pub_key)).toBe(true);
});
