import { crc32 } from 'node:zlib';
import { blake2b } from '@noble/hashes/blake2.js';
import { sha3_256 } from '@noble/hashes/sha3.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { base58, bech32 } from '@scure/base';
import { encode, Tagged } from 'cborg';
import type { Conversation, DeviceMessage } from '../../conversation.ts';
import { isAtLeast } from '../../isAtLeast.ts';
import type { Ed25519Key } from '../ed25519.ts';

type Fields = DeviceMessage['message'];
type Keys = (path: readonly number[]) => Ed25519Key;

type Part = 'key' | 'script' | 'pointer' | 'none';

/** The number of each address type, and what its payment and staking parts are. */
const shelleyTypes: Record<string, [number: number, payment: Part, staking: Part]> = {
  BASE: [0, 'key', 'key'],
  BASE_SCRIPT_KEY: [1, 'script', 'key'],
  BASE_KEY_SCRIPT: [2, 'key', 'script'],
  BASE_SCRIPT_SCRIPT: [3, 'script', 'script'],
  POINTER: [4, 'key', 'pointer'],
  POINTER_SCRIPT: [5, 'script', 'pointer'],
  ENTERPRISE: [6, 'key', 'none'],
  ENTERPRISE_SCRIPT: [7, 'script', 'none'],
  REWARD: [14, 'none', 'key'],
  REWARD_SCRIPT: [15, 'none', 'script'],
};

const mainnet = 764824073;

export const hash224 = (bytes: Uint8Array): Uint8Array => blake2b(bytes, { dkLen: 28 });

/** Seven bits a byte, the most significant first. */
const pointerNumber = (value: number): number[] =>
  value < 128 ? [value] : [...pointerNumber(Math.floor(value / 128)).map((byte) => byte | 128), value % 128];

const byronAddress = (key: Ed25519Key, protocolMagic: number): Uint8Array => {
  const attributes = new Map(protocolMagic === mainnet ? [] : [[2, encode(protocolMagic)]]);
  const spending = [0, [0, concatBytes(key.publicKey, key.chainCode)], attributes];
  const payload = encode([hash224(sha3_256(encode(spending))), attributes, 0]);
  return encode([new Tagged(24, payload), crc32(payload)]);
};

/** The address of these parameters, which hold what its type needs and nothing else. */
export const buildAddress = (
  device: Conversation,
  keys: Keys,
  parameters: Fields,
  networkId: number,
  protocolMagic: number,
): Uint8Array => {
  const refuse = () => device.fail('Failure_DataError', 'Invalid address parameters');
  const { address_type, certificate_pointer: pointer, script_payment_hash, script_staking_hash } = parameters;
  // Before 2.4.3 the key of a reward address stood where the payment key belongs.
  const swapped = address_type === 'REWARD' && !isAtLeast(device.firmware, [2, 0, 0], [2, 4, 3]);
  const paths: number[][] = [parameters.address_n ?? [], parameters.address_n_staking ?? []];
  const [paymentPath, stakingPath] = swapped ? paths.reverse() : paths;
  const given = {
    payment: [paymentPath!.length > 0 && 'key', script_payment_hash && 'script'],
    staking: [
      stakingPath!.length > 0 && 'key',
      parameters.staking_key_hash && 'key',
      script_staking_hash && 'script',
      pointer && 'pointer',
    ],
  };
  const has = (parts: unknown[], wanted: Part) =>
    parts.filter(Boolean).join() === (wanted === 'none' ? '' : wanted);
  if (address_type === 'BYRON') {
    if (!has(given.payment, 'key') || !has(given.staking, 'none')) refuse();
    return byronAddress(keys(paymentPath!), protocolMagic);
  }

  const [number, payment, staking] = shelleyTypes[address_type]!;
  if (!has(given.payment, payment) || !has(given.staking, staking)) refuse();
  const keyHash = (path: number[]) => hash224(keys(path).publicKey);
  const paymentPart = { key: () => keyHash(paymentPath!), script: () => script_payment_hash as Uint8Array };
  const stakingPart = {
    key: () => (parameters.staking_key_hash as Uint8Array) ?? keyHash(stakingPath!),
    script: () => script_staking_hash as Uint8Array,
    pointer: () =>
      Uint8Array.from(
        [pointer.block_index, pointer.tx_index, pointer.certificate_index].flatMap(pointerNumber),
      ),
  };
  const parts = [
    ...(payment === 'key' || payment === 'script' ? [paymentPart[payment]()] : []),
    ...(staking === 'none' ? [] : [stakingPart[staking]()]),
  ];
  if (parts.some((part, i) => part.length !== 28 && !(staking === 'pointer' && i === parts.length - 1)))
    refuse();
  return concatBytes(Uint8Array.of(number * 16 + networkId), ...parts);
};

export const encodeCardano = (address: Uint8Array): string => {
  const type = address[0]! >> 4;
  if (type === 8) return base58.encode(address);
  const suffix = address[0]! & 15 ? '' : '_test';
  return bech32.encode(`${type >= 14 ? 'stake' : 'addr'}${suffix}`, bech32.toWords(address), false);
};

/** The bytes of an address of any era, or none. */
export const decodeCardano = (address: string): Uint8Array | undefined => {
  try {
    return /^(addr|stake)/.test(address)
      ? bech32.fromWords(bech32.decode(address as `${string}1${string}`, false).words)
      : base58.decode(address);
  } catch {
    return undefined;
  }
};
