/*
 * Builds the device's message for a Tezos operation from the caller's readable values. Addresses,
 * public keys and the branch are base58check texts, which are decoded, stripped of their prefix
 * and, where the device needs it, marked with a number for their kind. createTx converts each part
 * that is present on its own, and each converter validates its record before reading from it.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { createBase58check } from '@scure/base';
import { ERRORS } from '../../../constants/index.ts';
import type { MessageInput } from '../../../device/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';
import { needed } from '../helpers/needed.ts';

interface Common {
  source: string;
  fee: number;
  counter: number;
  gas_limit: number;
  storage_limit: number;
}

export interface TezosTransaction extends Common {
  destination: string;
  amount: number;
  /** In hexadecimal. */
  parameters?: string;
  /** What the manager of an older contract does with it. */
  parameters_manager?: {
    set_delegate?: string;
    cancel_delegate?: boolean;
    transfer?: { amount: number; destination: string };
  };
}

/**
 * The parts are independent of each other, so a reveal can travel with another operation. Tezos
 * needs an account's key revealed before its first operation of another kind.
 */
export interface TezosOperation {
  reveal?: Common & { public_key: string };
  transaction?: TezosTransaction;
  origination?: Common & { balance: number; script: string; delegate?: string };
  delegation?: Common & { delegate: string };
}

type SignTx = MessageInput<'TezosSignTx'>;

const base58check = createBase58check(sha256);

/** The bytes behind a prefix of so many. */
const decode = (text: string, prefixLength: number) => {
  // The decoder verifies the checksum and throws if a character is wrong. Its error is replaced by
  // one that quotes the text, so the caller can tell which value is meant.
  try {
    return base58check.decode(text).slice(prefixLength);
  } catch {
    throw ERRORS.invalidParameter(`"${text}" is mistyped`);
  }
};

/**
 * A block hash decodes to 34 bytes, of which 32 are left without the prefix.
 */
const BLOCK_HASH_PREFIX = 2;

/** By the first letters of each kind: the length of its prefix, and the number that the device knows it by. */
const IMPLICIT: Record<string, number> = { tz1: 0, tz2: 1, tz3: 2 };
const PUBLIC_KEYS: Record<string, number> = { edpk: 0, sppk: 1, p2pk: 2 };
const ADDRESS_PREFIX = 3;
const PUBLIC_KEY_PREFIX = 4;

/**
 * Both kinds end up 21 bytes long. For a tz2 address that is the byte 1 and then the 20 bytes of
 * the hash, while a KT1 address has its 20 bytes first and a zero byte behind them.
 */
const toContractId = (address: string) => {
  const kind = address.slice(0, 3);
  if (kind === 'KT1') {
    const hash = concatBytes(decode(address, ADDRESS_PREFIX), Uint8Array.of(0));
    return { tag: 'Originated', hash } as const;
  }
  const curve = IMPLICIT[kind];
  // Compared with undefined because the number for tz1 is 0, which a test for falsy values would
  // refuse.
  if (curve === undefined) throw ERRORS.invalidParameter('Wrong Tezos publicKeyHash address');
  return {
    tag: 'Implicit',
    hash: concatBytes(Uint8Array.of(curve), decode(address, ADDRESS_PREFIX)),
  } as const;
};

/**
 * For fields that take the bare bytes without the tag, such as source and delegate.
 */
const toHash = (address: string) => toContractId(address).hash;

const toPublicKey = (key: string) => {
  // Keys are told apart by four letters, not three as addresses are. A key that begins with p2pk
  // gets the byte 2 in front.
  const curve = PUBLIC_KEYS[key.slice(0, 4)];
  if (curve === undefined) throw ERRORS.invalidParameter('Wrong Tezos publicKey');
  return concatBytes(Uint8Array.of(curve), decode(key, PUBLIC_KEY_PREFIX));
};

const COMMON_NUMBERS = ['fee', 'counter', 'gas_limit', 'storage_limit'];

/**
 * Only the source needs converting. Callers validate the record first, since toHash slices the
 * text without checking its type.
 */
const convertCommon = ({ source, fee, counter, gas_limit, storage_limit }: Common) => ({
  source: toHash(source),
  fee,
  counter,
  gas_limit,
  storage_limit,
});

const convertReveal = (reveal: NonNullable<TezosOperation['reveal']>): SignTx['reveal'] => {
  validateParams(reveal, [
    ...needed('string', 'source', 'public_key'),
    ...needed('number', ...COMMON_NUMBERS),
  ]);
  return { ...convertCommon(reveal), public_key: toPublicKey(reveal.public_key) };
};

/** The device does one thing at a time: the last that is asked for. */
const convertManagerParameters = (parameters: NonNullable<TezosTransaction['parameters_manager']>) => {
  validateParams(parameters, [
    { name: 'set_delegate', type: 'string' },
    { name: 'cancel_delegate', type: 'boolean' },
    { name: 'transfer', type: 'object' },
  ]);
  const { set_delegate, cancel_delegate, transfer } = parameters;
  // The order of these checks decides what wins: with both transfer and set_delegate given, only
  // the transfer is sent. A cancel_delegate of false counts as not asked for and falls through to
  // set_delegate.
  if (transfer) {
    validateParams(transfer, [...needed('number', 'amount'), ...needed('string', 'destination')]);
    return { transfer: { destination: toContractId(transfer.destination), amount: transfer.amount } };
  }
  if (cancel_delegate) return { cancel_delegate };
  return set_delegate ? { set_delegate: toHash(set_delegate) } : undefined;
};

const convertTransaction = (transaction: TezosTransaction): SignTx['transaction'] => {
  validateParams(transaction, [
    ...needed('string', 'source', 'destination'),
    ...needed('number', 'amount', ...COMMON_NUMBERS),
    { name: 'parameters', type: 'string' },
    { name: 'parameters_manager', type: 'object' },
  ]);
  // The destination keeps its tag, because a transaction can go to an account or to a contract.
  // The hexadecimal parameters pass through as they are.
  const { destination, amount, parameters, parameters_manager } = transaction;
  return {
    ...convertCommon(transaction),
    destination: toContractId(destination),
    amount,
    parameters,
    parameters_manager: parameters_manager && convertManagerParameters(parameters_manager),
  };
};

const convertOrigination = (
  origination: NonNullable<TezosOperation['origination']>,
): SignTx['origination'] => {
  validateParams(origination, [
    ...needed('string', 'source', 'script'),
    ...needed('number', 'balance', ...COMMON_NUMBERS),
    { name: 'delegate', type: 'string' },
  ]);
  const { balance, script, delegate } = origination;
  // A new contract can do without a delegate, so a missing one stays undefined and never reaches
  // toHash.
  return {
    ...convertCommon(origination),
    balance,
    script,
    delegate: delegate ? toHash(delegate) : undefined,
  };
};

/**
 * Unlike in an origination, the delegate is required here.
 */
const convertDelegation = (delegation: NonNullable<TezosOperation['delegation']>): SignTx['delegation'] => {
  validateParams(delegation, [
    ...needed('string', 'source', 'delegate'),
    ...needed('number', ...COMMON_NUMBERS),
  ]);
  return { ...convertCommon(delegation), delegate: toHash(delegation.delegate) };
};

/**
 * Parts that the caller left out stay undefined in the message. The first invalid value throws, so
 * no partly converted message is ever returned.
 */
export const createTx = (
  address_n: number[],
  branch: string,
  { reveal, transaction, origination, delegation }: TezosOperation,
): SignTx => ({
  address_n,
  branch: decode(branch, BLOCK_HASH_PREFIX),
  reveal: reveal && convertReveal(reveal),
  transaction: transaction && convertTransaction(transaction),
  origination: origination && convertOrigination(origination),
  delegation: delegation && convertDelegation(delegation),
});
