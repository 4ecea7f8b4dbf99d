/*
 * Signs the Tezos operations found in one request. The branch and every operation present are
 * checked before the key is opened or a screen appears, so a bad field in the last one stops the
 * whole request early. After the confirmations a single hash of the request is signed, and the
 * reply is built from that hash and its signature.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { concatBytes } from '@noble/hashes/utils.js';
import type { Method } from '../../conversation.ts';
import { amount, bytes, type Check, checkFields, optional, record } from '../checkFields.ts';
import { openEd25519 } from '../ed25519.ts';
import { standInHash } from '../standInHash.ts';
import { encodeTezos } from './keys.ts';

const isHash = bytes(21);

/** The number of the key's curve, then the key's hash. */
const keyHash: Check = (value, fields) => isHash(value, fields) && (value as Uint8Array)[0]! <= 2;

/**
 * The first byte names the curve and decides the length: 0 calls for 33 bytes in all, 1 and 2 for
 * 34, as their compressed keys are one byte longer.
 */
const publicKey: Check = (value, fields) =>
  bytes((value as Uint8Array)[0] === 0 ? 33 : 34)(value, fields) && (value as Uint8Array)[0]! <= 2;

/** An originated contract's hash is followed by a zero. */
const contract = record({
  // Both forms have 21 bytes but spend the extra one differently: an implicit account puts the
  // curve first, an originated contract puts the zero last, at index 20.
  hash: (value, fields) =>
    fields.tag === 'Implicit'
      ? keyHash(value, fields)
      : isHash(value, fields) && (value as Uint8Array)[20] === 0,
});

const common = { source: keyHash, fee: amount, counter: amount, gas_limit: amount, storage_limit: amount };

const operations: Record<string, Record<string, Check>> = {
  reveal: { ...common, public_key: publicKey },
  transaction: {
    ...common,
    destination: contract,
    amount,
    // Exactly one choice may be set, and raw parameters can't accompany it. An object with both
    // set_delegate and transfer counts 2 and fails, and so does an empty one with its 0.
    parameters_manager: (value, fields) =>
      value == null ||
      (Object.values(value).filter((choice) => choice != null).length === 1 &&
        fields.parameters == null &&
        record({
          set_delegate: optional(keyHash),
          cancel_delegate: optional((cancels) => cancels === true),
          transfer: optional(record({ destination: contract, amount })),
        })(value, fields)),
  },
  origination: { ...common, balance: amount, delegate: optional(keyHash) },
  delegation: { ...common, delegate: keyHash },
};

export const tezosSignTx: Method = async (device, request) => {
  checkFields(device, { branch: bytes(32) }, request);
  // The order is that of the table, not of the request, so a reveal is checked first and a
  // transaction is confirmed before a delegation.
  const present = Object.keys(operations).filter((name) => request[name] != null);
  if (present.length === 0) device.fail('Failure_DataError', 'Invalid operation');
  for (const name of present) checkFields(device, operations[name]!, request[name]);
  const key = (await openEd25519(device))(request.address_n ?? []);
  for (const name of present) {
    // A reveal gets no screen of its own; the final question still covers it.
    if (name !== 'reveal') await device.confirm('ButtonRequest_ConfirmOutput', `Confirm ${name}`);
  }
  await device.confirm('ButtonRequest_SignTx', 'Sign transaction?');
  const hash = standInHash(request);
  const signature = ed25519.sign(hash, key.secretKey);
  return {
    type: 'TezosSignedTx',
    message: {
      signature: encodeTezos('edsig', signature),
      sig_op_contents: concatBytes(hash, signature),
      operation_hash: encodeTezos('operation', hash),
    },
  };
};
