import { CARDANO, ERRORS } from '../../../constants/index.ts';
import type { MessageInput } from '../../../device/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { type ParamSchemaEntry, validateParams } from '../../../utils/validateParams.ts';
import { needed } from '../helpers/needed.ts';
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
  /** The user is one of the owners, named by path. */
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

const { CardanoCertificateType: CERTIFICATE, CardanoPoolRelayType: RELAY } = CARDANO;

const readPath = (path?: string | number[]) => (path ? pathUtils.validatePath(path, 5) : undefined);

const transformOwner = (owner: CardanoPoolOwner): PoolOwner => {
  validateParams(owner, [{ name: 'stakingKeyHash', type: 'string' }]);
  const { stakingKeyHash, stakingKeyPath } = owner;
  if (!stakingKeyHash && !stakingKeyPath) {
    throw ERRORS.invalidParameter('Either stakingKeyHash or stakingKeyPath must be supplied');
  }
  return { staking_key_hash: stakingKeyHash, staking_key_path: readPath(stakingKeyPath) };
};

/** What each type of relay and of certificate has to have, or may have. */
const RELAY_RULES: Record<number, ParamSchemaEntry[]> = {
  [RELAY.SINGLE_HOST_IP]: [
    { name: 'ipv4Address', type: 'string' },
    { name: 'ipv6Address', type: 'string' },
    ...needed('number', 'port'),
  ],
  [RELAY.SINGLE_HOST_NAME]: [...needed('string', 'hostName'), ...needed('number', 'port')],
  [RELAY.MULTIPLE_HOST_NAME]: needed('string', 'hostName'),
};
const CERTIFICATE_RULES: Record<number, ParamSchemaEntry[]> = {
  [CERTIFICATE.STAKE_DELEGATION]: needed('string', 'pool'),
  [CERTIFICATE.STAKE_POOL_REGISTRATION]: needed('object', 'poolParameters'),
};

const transformRelay = (relay: CardanoPoolRelay): MessageInput<'CardanoPoolRelayParameters'> => {
  validateParams(relay, [...needed('number', 'type'), ...(RELAY_RULES[relay.type] ?? [])]);
  const { type, ipv4Address, ipv6Address, hostName, port } = relay;
  if (type === RELAY.SINGLE_HOST_IP && !ipv4Address && !ipv6Address) {
    throw ERRORS.invalidParameter('Either ipv4Address or ipv6Address must be supplied');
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
    ...needed('string', 'poolId', 'vrfKeyHash', 'pledge', 'cost', 'rewardAccount'),
    ...needed('object', 'margin'),
    ...needed('array', 'owners'),
    { name: 'relays', type: 'array', obligatory: true, allowEmpty: true },
    { name: 'metadata', type: 'object' },
  ]);
  const { margin, metadata } = parameters;
  validateParams(margin, needed('string', 'numerator', 'denominator'));
  const poolOwners = parameters.owners.map(transformOwner);
  if (poolOwners.filter((owner) => owner.staking_key_path).length !== 1) {
    throw ERRORS.invalidParameter('Exactly one pool owner must be given as a path');
  }
  const poolRelays = parameters.relays.map(transformRelay);
  if (metadata) {
    validateParams(metadata, needed('string', 'url', 'hash'));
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
  validateParams(certificate, [
    ...needed('number', 'type'),
    { name: 'scriptHash', type: 'string' },
    ...(CERTIFICATE_RULES[certificate.type] ?? []),
  ]);
  const { type, path, scriptHash, pool, poolParameters } = certificate;
  const fields = { type, path: readPath(path), pool };
  if (type !== CERTIFICATE.STAKE_POOL_REGISTRATION) {
    return { certificate: { ...fields, script_hash: scriptHash }, poolOwners: [], poolRelays: [] };
  }
  const { pool_parameters, ...ownersAndRelays } = transformPool(poolParameters!);
  return { certificate: { ...fields, pool_parameters }, ...ownersAndRelays };
};
