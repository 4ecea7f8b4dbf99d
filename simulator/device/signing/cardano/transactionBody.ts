import { ed25519 } from '@noble/curves/ed25519.js';
import { blake2b } from '@noble/hashes/blake2.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { encode, Tagged } from 'cborg';
import type { Conversation, DeviceMessage } from '../../conversation.ts';
import type { Ed25519Key } from '../ed25519.ts';
import { buildAddress, decodeCardano, hash224 } from './address.ts';

type Fields = DeviceMessage['message'];

export interface AssetGroup {
  policy_id: Uint8Array;
  tokens: Fields[];
}

/** A transaction as the host described it, whichever way it came. */
export interface CardanoTransaction {
  /** `fee`, `ttl`, `validity_interval_start`, `network_id` and `protocol_magic` are read. */
  head: Fields;
  inputs: Fields[];
  outputs: { output: Fields; groups: AssetGroup[] }[];
  certificates: { certificate: Fields; owners: Fields[]; relays: Fields[] }[];
  withdrawals: Fields[];
  mint: AssetGroup[];
  auxiliaryHash?: Uint8Array;
}

export const hash256 = (bytes: Uint8Array): Uint8Array => blake2b(bytes, { dkLen: 32 });

const assets = (groups: AssetGroup[], amount: 'amount' | 'mint_amount') =>
  new Map(
    groups.map(({ policy_id, tokens }) => [
      policy_id,
      new Map(tokens.map((token) => [token.asset_name_bytes, BigInt(token[amount])])),
    ]),
  );

const relayForms: Record<string, (relay: Fields) => unknown[]> = {
  SINGLE_HOST_IP: ({ port, ipv4_address, ipv6_address }) => [
    0,
    port,
    ipv4_address ?? null,
    ipv6_address ?? null,
  ],
  SINGLE_HOST_NAME: ({ port, host_name }) => [1, port, host_name],
  MULTIPLE_HOST_NAME: ({ host_name }) => [2, host_name],
};

export const encodeBody = (
  device: Conversation,
  keys: (path: readonly number[]) => Ed25519Key,
  tx: CardanoTransaction,
): Map<number, unknown> => {
  const { head } = tx;
  const refuse = (what: string) => device.fail('Failure_DataError', `Invalid ${what}`);
  const keyHash = (path: number[]) => hash224(keys(path).publicKey);
  const addressBytes = (text: string) => decodeCardano(text) ?? refuse('address');

  const output = ({ output: fields, groups }: CardanoTransaction['outputs'][number]) => {
    const { address, address_parameters } = fields;
    if ((address == null) === (address_parameters == null)) refuse('output');
    const bytes = address_parameters
      ? buildAddress(device, keys, address_parameters, head.network_id, head.protocol_magic)
      : addressBytes(address);
    const amount = BigInt(fields.amount);
    return [bytes, groups.length ? [amount, assets(groups, 'amount')] : amount];
  };

  /** The owner of a stake: a key (0) or a script (1). */
  const owner = ({ path, script_hash }: Fields, what: string): [0 | 1, Uint8Array] => {
    if (path?.length > 0 === (script_hash != null)) refuse(what);
    return script_hash ? [1, script_hash] : [0, keyHash(path)];
  };

  const certificate = ({
    certificate: fields,
    owners,
    relays,
  }: CardanoTransaction['certificates'][number]) => {
    const type = ['STAKE_REGISTRATION', 'STAKE_DEREGISTRATION', 'STAKE_DELEGATION'].indexOf(fields.type);
    if ((type === 2) !== (fields.pool != null)) refuse('certificate');
    if (type === 2) return [type, owner(fields, 'certificate'), fields.pool];
    if (type >= 0) return [type, owner(fields, 'certificate')];
    const pool: Fields = fields.pool_parameters ?? refuse('certificate');
    if (owners.filter(({ staking_key_path }) => staking_key_path?.length).length !== 1) refuse('pool owners');
    return [
      3,
      pool.pool_id,
      pool.vrf_key_hash,
      BigInt(pool.pledge),
      BigInt(pool.cost),
      new Tagged(30, [BigInt(pool.margin_numerator), BigInt(pool.margin_denominator)]),
      addressBytes(pool.reward_account),
      owners.map(({ staking_key_hash, staking_key_path }) => staking_key_hash ?? keyHash(staking_key_path)),
      relays.map((relay) => relayForms[relay.type]!(relay)),
      pool.metadata ? [pool.metadata.url, pool.metadata.hash] : null,
    ];
  };

  const withdrawal = (fields: Fields): [Uint8Array, bigint] => {
    const [kind, hash] = owner(fields, 'withdrawal');
    return [concatBytes(Uint8Array.of((14 + kind) * 16 + head.network_id), hash), BigInt(fields.amount)];
  };

  const optional = (key: number, value: unknown, isThere: unknown): [number, unknown][] =>
    isThere ? [[key, value]] : [];
  return new Map<number, unknown>([
    [0, tx.inputs.map(({ prev_hash, prev_index }) => [prev_hash, prev_index])],
    [1, tx.outputs.map(output)],
    [2, BigInt(head.fee)],
    ...optional(3, BigInt(head.ttl ?? 0), head.ttl != null),
    ...optional(4, tx.certificates.map(certificate), tx.certificates.length),
    ...optional(5, new Map(tx.withdrawals.map(withdrawal)), tx.withdrawals.length),
    ...optional(7, tx.auxiliaryHash, tx.auxiliaryHash),
    ...optional(8, BigInt(head.validity_interval_start ?? 0), head.validity_interval_start != null),
    ...optional(9, assets(tx.mint, 'mint_amount'), tx.mint.length),
  ]);
};

/** A voting registration, signed by the stake that votes. */
export const signRegistration = (
  device: Conversation,
  keys: (path: readonly number[]) => Ed25519Key,
  { voting_public_key, staking_path, reward_address_parameters, nonce }: Fields,
  { network_id, protocol_magic }: Fields,
) => {
  const staking = keys(staking_path);
  const reward = buildAddress(device, keys, reward_address_parameters, network_id, protocol_magic);
  const registration: [number, unknown] = [
    61284,
    new Map<number, unknown>([
      [1, voting_public_key],
      [2, staking.publicKey],
      [3, reward],
      [4, BigInt(nonce)],
    ]),
  ];
  const signature = ed25519.sign(hash256(encode(new Map([registration]))), staking.secretKey);
  const data = [new Map<number, unknown>([registration, [61285, new Map([[1, signature]])]]), []];
  return { data, signature, hash: hash256(encode(data)) };
};
