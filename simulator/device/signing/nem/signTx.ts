/*
 * Checks a NEM transaction request field by field, has it confirmed and signs it. The tables below
 * hold the rules: head for the parts around the payload, payloads for each kind of transaction. A
 * check gets the value and also its sibling fields, so that a rule can depend on another field.
 * Nothing is shown or signed until all checks have passed.
 */
import type { Method } from '../../conversation.ts';
import {
  absent,
  amount,
  bytes,
  type Check,
  checkFields,
  each,
  optional,
  positive,
  record,
  text,
} from '../checkFields.ts';
import { openEd25519 } from '../ed25519.ts';
import { standInHash } from '../standInHash.ts';
import { nemSignatures } from './address.ts';
import { networks } from './getAddress.ts';

/**
 * Tests the form alone: 40 characters of base32, without looking at the checksum or the network.
 */
const address: Check = (value) => typeof value === 'string' && /^[A-Z2-7]{40}$/.test(value);
const publicKey = bytes(32);
const name = text(64);
const mosaic = { namespace: name, mosaic: name };

/** What one transaction can do, and what has to hold for its fields. */
const payloads: Record<string, Record<string, Check>> = {
  transfer: {
    recipient: address,
    amount,
    // A public key makes sense only along with a message payload, so one without the other field
    // is refused.
    public_key: (value, fields) => value == null || (publicKey(value, fields) && fields.payload != null),
    mosaics: each(record({ ...mosaic, quantity: amount })),
  },
  importance_transfer: { public_key: publicKey },
  aggregate_modification: { modifications: each(record({ public_key: publicKey })) },
  provision_namespace: { namespace: name, parent: optional(name), sink: address, fee: amount },
  mosaic_creation: {
    definition: record({
      ...mosaic,
      description: text(512),
      // The levy fields go together: without a levy, address and mosaic must be absent, and with
      // one both must be valid.
      levy_address: (value, fields) => (fields.levy == null ? value == null : address(value, fields)),
      levy_mosaic: (value, fields) => (fields.levy == null ? value == null : name(value, fields)),
    }),
    sink: address,
    fee: amount,
  },
  supply_change: { ...mosaic, delta: positive },
};

const common: Record<string, Check> = {
  network: (value) => networks.includes(value as number),
  fee: amount,
  // A deadline equal to the timestamp is refused too.
  deadline: (value, { timestamp }) => (value as number) > timestamp,
};

/**
 * The inner transaction may not name a signer, while a multisig wrapper must.
 */
const head: Record<string, Check> = {
  transaction: record({ ...common, signer: absent }),
  multisig: optional(record({ ...common, signer: publicKey })),
  // Even cosigning set to false is refused when there is no multisig part.
  cosigning: (value, { multisig }) => value == null || multisig != null,
};

export const nemSignTx: Method = async (device, request) => {
  checkFields(device, head, request);
  // Counts the kinds of payload that are filled in; none and several are both refused.
  const present = Object.keys(payloads).filter((payload) => request[payload] != null);
  if (present.length !== 1) device.fail('Failure_DataError', 'Exactly one payload is wanted');
  checkFields(device, payloads[present[0]!]!, request[present[0]!]);
  const { secretKey } = (await openEd25519(device))(request.transaction.address_n ?? []);
  await device.confirm('ButtonRequest_ConfirmOutput', `Confirm ${present[0]!.replace('_', ' ')}`);
  await device.confirm(
    'ButtonRequest_SignTx',
    'Sign transaction?',
    `Fee ${request.transaction.fee} microXEM`,
  );
  // The reply carries the very bytes that were signed, so the host can check the signature against
  // them.
  const data = standInHash(request);
  return { type: 'NEMSignedTx', message: { data, signature: nemSignatures.sign(data, secretKey) } };
};
