import { CARDANO, ERRORS } from '../../../constants/index.ts';
import type { MessageInput } from '../../../device/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';
import { ipv4ToHex, ipv6ToHex } from './relayAddress.ts';

export interface CardanoPoolOwner {
  stakingKeyHash?: string;
  stakingKeyPath?: string | number[];
}

export interface CardanoPoolRelay {
  /** One of `CARDANO.CardanoPoolRelayType`. */
  type: number;
  ipv4Address?: string;
  ipv6Address?: string;
  hostName?: string;
  port?: number;
}

export interface CardanoPoolParameters {
  poolId: string;
  vrfKeyHash: string;
  pledge: string;
  cost: string;
  margin: { numerator: string; denominator: string };
  rewardAccount: string;
  /** One of them, the user, by path. */
  owners: CardanoPoolOwner[];
  relays: CardanoPoolRelay[];
  metadata?: { url: string; hash: string };
}

export interface CardanoCertificate {
  /** One of `CARDANO.CardanoCertificateType`. */
  type: number;
  path?: string | number[];
  scriptHash?: string;
  /** To which a stake is delegated. */
  pool?: string;
  poolParameters?: CardanoPoolParameters;
}

type PoolOwner = Omit<MessageInput<'CardanoPoolOwner'>, 'staking_key_path'> & { staking_key_path?: number[] };

export interface CertificateWithPoolOwnersAndRelays {
  certificate: Omit<MessageInput<'CardanoTxCertificate'>, 'path'> & { type: number; path?: number[] };
  poolOwners: PoolOwner[];
  poolRelays: MessageInput<'CardanoPoolRelayParameters'>[];
}

const failure = (text: string) => ERRORS.TypedError('Method_InvalidParameter', text);

const readPath = (path?: string | number[]) => (path ? pathUtils.validatePath(path, 5) : undefined);

const transformOwner = (owner: CardanoPoolOwner): PoolOwner => {
  validateParams(owner, [{ name: 'stakingKeyHash', type: 'string' }]);
  const { stakingKeyHash, stakingKeyPath } = owner;
  if (!stakingKeyHash && !stakingKeyPath) {
    throw failure('Either stakingKeyHash or stakingKeyPath must be supplied');
  }
  return { staking_key_hash: stakingKeyHash, staking_key_path: readPath(stakingKeyPath) };
};

const { SINGLE_HOST_IP, SINGLE_HOST_NAME } = CARDANO.CardanoPoolRelayType;

const transformRelay = (relay: CardanoPoolRelay): MessageInput<'CardanoPoolRelayParameters'> => {
  const isIp = relay.type === SINGLE_HOST_IP;
  validateParams(relay, [
    { name: 'type', type: 'number', obligatory: true },
    { name: 'ipv4Address', type: 'string' },
    { name: 'ipv6Address', type: 'string' },
    { name: 'hostName', type: 'string', obligatory: !isIp },
    { name: 'port', type: 'number', obligatory: isIp || relay.type === SINGLE_HOST_NAME },
  ]);
  const { type, ipv4Address, ipv6Address, hostName, port } = relay;
  if (isIp && !ipv4Address && !ipv6Address) {
    throw failure('Either ipv4Address or ipv6Address must be supplied');
  }
  return {
    type,
    ipv4_address: ipv4Address ? ipv4ToHex(ipv4Address) : undefined,
    ipv6_address: ipv6Address ? ipv6ToHex(ipv6Address) : undefined,
    host_name: hostName,
    port,
  };
};

const transformPool = (parameters: CardanoPoolParameters) => {
  validateParams(parameters, [
    { name: 'poolId', type: 'string', obligatory: true },
    { name: 'vrfKeyHash', type: 'string', obligatory: true },
    { name: 'pledge', type: 'string', obligatory: true },
    { name: 'cost', type: 'string', obligatory: true },
    { name: 'margin', type: 'object', obligatory: true },
    { name: 'rewardAccount', type: 'string', obligatory: true },
    { name: 'owners', type: 'array', obligatory: true },
    { name: 'relays', type: 'array', obligatory: true, allowEmpty: true },
    { name: 'metadata', type: 'object' },
  ]);
  const { margin, metadata } = parameters;
  validateParams(margin, [
    { name: 'numerator', type: 'string', obligatory: true },
    { name: 'denominator', type: 'string', obligatory: true },
  ]);
  const poolOwners = parameters.owners.map(transformOwner);
  if (poolOwners.filter((owner) => owner.staking_key_path).length !== 1) {
    throw failure('Exactly one pool owner must be given as a path');
  }
  const poolRelays = parameters.relays.map(transformRelay);
  if (metadata) {
    validateParams(metadata, [
      { name: 'url', type: 'string', obligatory: true },
      { name: 'hash', type: 'string', obligatory: true },
    ]);
  }
  const pool_parameters = {
    pool_id: parameters.poolId,
    vrf_key_hash: parameters.vrfKeyHash,
    pledge: parameters.pledge,
    cost: parameters.cost,
    margin_numerator: margin.numerator,
    margin_denominator: margin.denominator,
    reward_account: parameters.rewardAccount,
    // They follow as messages of their own.
    owners: [],
    relays: [],
    metadata,
    owners_count: poolOwners.length,
    relays_count: poolRelays.length,
  };
  return { pool_parameters, poolOwners, poolRelays };
};

export const transformCertificate = (certificate: CardanoCertificate): CertificateWithPoolOwnersAndRelays => {
  const isPool = certificate.type === CARDANO.CardanoCertificateType.STAKE_POOL_REGISTRATION;
  const isDelegation = certificate.type === CARDANO.CardanoCertificateType.STAKE_DELEGATION;
  validateParams(certificate, [
    { name: 'type', type: 'number', obligatory: true },
    ...(isPool ? [] : [{ name: 'scriptHash', type: 'string' } as const]),
    ...(isDelegation ? [{ name: 'pool', type: 'string', obligatory: true } as const] : []),
    ...(isPool ? [{ name: 'poolParameters', type: 'object', obligatory: true } as const] : []),
  ]);
  const { type, path, scriptHash, pool, poolParameters } = certificate;
  const fields = { type, path: readPath(path), pool };
  if (!isPool) return { certificate: { ...fields, script_hash: scriptHash }, poolOwners: [], poolRelays: [] };
  const { pool_parameters, ...ownersAndRelays } = transformPool(poolParameters!);
  return { certificate: { ...fields, pool_parameters }, ...ownersAndRelays };
};
