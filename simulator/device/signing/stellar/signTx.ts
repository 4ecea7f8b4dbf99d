/*
 * Signs a Stellar transaction that arrives in pieces. The request itself carries the head and the
 * number of operations; the device then asks for each operation, checks it against the table for
 * its type and has it confirmed. All messages are collected in order, and their common hash is
 * signed after a last confirmation.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import type { DeviceMessage, Method } from '../../conversation.ts';
import { amount, bytes, type Check, checkFields, each, optional, positive, text } from '../checkFields.ts';
import { openEd25519 } from '../ed25519.ts';
import { standInHash } from '../standInHash.ts';
import { isStellarAddress } from './address.ts';

type Fields = DeviceMessage['message'];

const account: Check = isStellarAddress;

/**
 * A code that isn't a string counts as length 0, which suits only NATIVE. 'USD' fits ALPHANUM4,
 * while 'USDCX' with its five characters needs the longer type.
 */
const codeFits = (type: string, code: unknown): boolean => {
  const length = typeof code === 'string' ? code.length : 0;
  if (type === 'NATIVE') return length === 0;
  return type === 'ALPHANUM4' ? length >= 1 && length <= 4 : length >= 5 && length <= 12;
};

/**
 * The native asset must come without an issuer, and the others need a valid one.
 */
const asset: Check = (value) => {
  const { type, code, issuer } = value as Fields;
  return codeFits(type, code) && (type === 'NATIVE' ? !issuer : isStellarAddress(issuer));
};

const offer = { buying_asset: asset, selling_asset: asset, amount, price_n: positive, price_d: positive };
/**
 * At most five assets may lie between the one sent and the one received, and each must be valid by
 * itself.
 */
const path: Check = (assets, fields) => (assets as Fields[]).length <= 5 && each(asset)(assets, fields);

/** The operations, and what has to hold for their fields. */
const operations: Record<string, Record<string, Check>> = {
  StellarCreateAccountOp: { new_account: account, starting_balance: amount },
  StellarPaymentOp: { destination_account: account, asset, amount },
  StellarPathPaymentStrictReceiveOp: {
    send_asset: asset,
    send_max: amount,
    destination_account: account,
    destination_asset: asset,
    destination_amount: amount,
    paths: path,
  },
  StellarPathPaymentStrictSendOp: {
    send_asset: asset,
    send_amount: amount,
    destination_account: account,
    destination_asset: asset,
    destination_min: amount,
    paths: path,
  },
  StellarManageSellOfferOp: offer,
  StellarManageBuyOfferOp: offer,
  StellarCreatePassiveSellOfferOp: offer,
  StellarSetOptionsOp: {
    inflation_destination_account: optional(account),
    home_domain: optional(text(32)),
    // Type, key and weight of a signer come together or not at all: each comparison fails when
    // just one of its two sides is null.
    signer_type: (value, { signer_key, signer_weight }) =>
      (value == null) === (signer_key == null) && (value == null) === (signer_weight == null),
    signer_key: optional(bytes(32)),
  },
  StellarChangeTrustOp: {
    // The native asset is valid elsewhere but is refused here, as a trust line needs an issuer.
    asset: (value, fields) => asset(value, fields) && (value as Fields).type !== 'NATIVE',
  },
  StellarAllowTrustOp: {
    trusted_account: account,
    // The code is a field of its own in this operation, so it is checked against the type without
    // an asset or issuer.
    asset_type: (type, { asset_code }) => codeFits(type as string, asset_code),
  },
  StellarAccountMergeOp: { destination_account: account },
  StellarManageDataOp: { key: text(64), value: optional((value) => (value as Uint8Array).length <= 64) },
  StellarBumpSequenceOp: { bump_to: amount },
};

/** Each kind of memo has one field, and the others stay away. */
const memoChecks: Record<string, Check> = { memo_text: text(28), memo_id: amount, memo_hash: bytes(32) };
/**
 * HASH and RETURN share one field. A type that isn't listed, such as one for no memo, matches no
 * field, and then all three have to be absent.
 */
const memoFields: Record<string, string> = {
  TEXT: 'memo_text',
  ID: 'memo_id',
  HASH: 'memo_hash',
  RETURN: 'memo_hash',
};

const head: Record<string, Check> = {
  source_account: account,
  network_passphrase: text(100),
  num_operations: positive,
  fee: positive,
  // An end of 0 means no upper limit and passes with any start. Otherwise start 100 with end 50
  // fails, and equal values pass.
  timebounds_end: (end, { timebounds_start }) => end === 0 || Number(end) >= timebounds_start,
  memo_type: (type, fields) =>
    Object.entries(memoChecks).every(([name, check]) =>
      memoFields[type as string] === name ? check(fields[name], fields) : fields[name] == null,
    ),
};

export const stellarSignTx: Method = async (device, request) => {
  checkFields(device, head, request);
  const key = (await openEd25519(device))(request.address_n ?? []);
  // The request goes first and the operations follow in the order received, so the hash depends on
  // their order too.
  const received: Fields[] = [request];
  for (let i = 0; i < request.num_operations; i += 1) {
    // The table's keys are also the list of accepted replies, so the lookup by type below finds
    // its checks.
    const { type, message } = await device.ask('StellarTxOpRequest', {}, ...Object.keys(operations));
    checkFields(device, { source_account: optional(account), ...operations[type] }, message);
    // StellarPaymentOp is shown as Payment.
    await device.confirm('ButtonRequest_ConfirmOutput', type.replace(/^Stellar|Op$/g, ''));
    // The type is kept with the fields, as two kinds of operation can carry the same ones and must
    // not hash alike.
    received.push({ type, ...message });
  }
  await device.confirm('ButtonRequest_SignTx', 'Sign transaction?', `Fee ${request.fee} stroops`);
  const signature = ed25519.sign(standInHash(...received), key.secretKey);
  return { type: 'StellarSignedTx', message: { public_key: key.publicKey, signature } };
};
