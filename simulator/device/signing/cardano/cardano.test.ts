/*
 * Runs Cardano address and signing requests against a device in memory. The first test covers the
 * form of each address type, and the next two the signing protocol in which the host sends items
 * one by one, in good order and with faults. The last covers older firmware, which takes the whole
 * transaction in one message and returns it in chunks. Signatures are checked with the ed25519
 * library against the returned hash, not against stored bytes.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { decode } from 'cborg';
import { expect, it } from 'vitest';
import type { DeviceMessage } from '../../conversation.ts';
import { path, script, testDevice } from '../testDevice.ts';
import {
  catalyst,
  derivation_type,
  hash,
  head,
  items,
  message,
  network,
  payment,
  staking,
} from './testTransaction.ts';

// The letter after the 1 shows the address type: it encodes the top five bits of the first byte,
// which are twice the type for a network id below 8. Type 4, POINTER, gives 8, the letter g; type
// 14, REWARD, gives 28, the letter u.
it.each([
  ['BASE', { address_n: payment, address_n_staking: staking }, /^addr1q/],
  ['BASE_SCRIPT_KEY', { script_payment_hash: hash(28), staking_key_hash: hash(28) }, /^addr1z/],
  [
    'POINTER',
    { address_n: payment, certificate_pointer: { block_index: 24157, tx_index: 177, certificate_index: 42 } },
    /^addr1g.*/,
  ],
  ['ENTERPRISE', { address_n: payment }, /^addr1v/],
  ['REWARD', { address_n_staking: staking }, /^stake1u/],
  ['BYRON', { address_n: path("m/44'/1815'/0'/0/0") }, /^Ae2/],
])(
  'gives a %s address its form, and refuses parameters of another',
  async (address_type, parameters, form) => {
    const get = (fields: DeviceMessage['message']) =>
      testDevice().call('CardanoGetAddress', {
        ...network,
        derivation_type,
        address_parameters: { address_type, ...fields },
      });
    expect((await get(parameters)).address).toMatch(form);
    // A staking script hash breaks every row: it either comes on top of a staking part that is
    // already there or appears where the type wants none.
    await expect(get({ ...parameters, script_staking_hash: hash(28) })).rejects.toThrow(
      'Invalid address parameters',
    );
  },
);

it('signs a transaction whose items come in order', async () => {
  // The scripted host replies with the items in turn, while asked keeps what the device sent, so
  // the results can be picked out by type afterwards.
  const { asked, answer } = script(...items());
  await testDevice({ answer }).call('CardanoSignTxInit', head);
  const replies = (type: string) =>
    asked.filter((reply) => reply.type === type).map((reply) => reply.message);
  const [body] = replies('CardanoTxBodyHash');
  const witnesses = replies('CardanoTxWitnessResponse');
  // One witness for each of the two paths requested; both must sign the same body hash.
  expect(witnesses).toHaveLength(2);
  for (const { signature, pub_key } of witnesses) {
    expect(ed25519.verify(signature, body!.tx_hash, pub_key)).toBe(true);
  }
  expect(replies('CardanoTxAuxiliaryDataSupplement')[0]!.type).toBe('CATALYST_REGISTRATION_SIGNATURE');
});

it('refuses items out of order, amounts of the wrong kind and witnesses too many or too few', async () => {
  const sign = (list: DeviceMessage[], fields = {}) =>
    testDevice(script(...list)).call('CardanoSignTxInit', { ...head, ...fields });
  // Swapping the first two items is enough to break the order.
  const [input, output, ...rest] = items();
  await expect(sign([output!, input!, ...rest])).rejects.toThrow('Unexpected message');
  // Each case takes a new list from items(), since the changes below are written into the messages
  // themselves.
  const minted = items();
  minted[3]!.message.mint_amount = '7';
  await expect(sign(minted)).rejects.toThrow('Invalid token bundle');
  const repeated = items();
  // Item 12 is a witness request; with the payment path it repeats one made already.
  repeated[12]!.message.path = payment;
  await expect(sign(repeated)).rejects.toThrow('Witness requested twice');
  // The count is lowered along with the list, so the refusal comes from a path that lacks its
  // witness and not from a request that never arrives.
  const missing = items().filter((_, i) => i !== 12);
  await expect(sign(missing, { witness_requests_count: 1 })).rejects.toThrow('Missing witness request');
});

it('hands a signed transaction back in chunks on older firmware', async () => {
  const chunks: Uint8Array[] = [];
  const answer = ({ message: reply }: DeviceMessage) => {
    // Each chunk has to be acknowledged before the device goes on.
    chunks.push(reply.signed_tx_chunk);
    return message('SignedTxChunkAck');
  };
  const { call } = testDevice({ firmware: [2, 4, 1], answer });
  // The three inputs share one path and the withdrawal uses another, so two witnesses are
  // expected, not four. The reward address gives its staking path as address_n, because firmware
  // before 2.4.3 reads it there.
  const { tx_hash, serialized_tx } = await call('CardanoSignTx', {
    ...network,
    fee: '170000',
    inputs: [0, 1, 2].map((prev_index) => ({ prev_hash: hash(32), prev_index, address_n: payment })),
    outputs: [{ amount: '1', address: 'Ae2tdPwUPEZ5YUb8sM3eS8JqKgrRLzhiu71crfuH2MFtqaYr5ACNRdsswsZ' }],
    withdrawals: [{ path: staking, amount: '5' }],
    auxiliary_data: {
      catalyst_registration_parameters: {
        ...catalyst,
        reward_address_parameters: { address_type: 'REWARD', address_n: staking },
      },
    },
  });
  expect(chunks.length).toBeGreaterThan(0);
  // The final reply holds the end of the transaction, so it must follow the chunks before
  // decoding. Maps are needed because the CBOR keys are integers.
  const [body, witnesses, auxiliary] = decode(Buffer.concat([...chunks, serialized_tx]), { useMaps: true });
  // Key 7 of the body is the hash of the auxiliary data, 32 bytes or 64 hex digits.
  expect(bytesToHex(body.get(7))).toMatch(/^[0-9a-f]{64}$/);
  // Label 61285 holds the signature of the Catalyst registration, 64 bytes long.
  expect(auxiliary[0].get(61285).get(1)).toHaveLength(64);
  expect(witnesses.get(0)).toHaveLength(2);
  for (const [key, signature] of witnesses.get(0)) expect(ed25519.verify(signature, tx_hash, key)).toBe(true);
});
