import { ed25519 } from '@noble/curves/ed25519.js';
import type { DeviceMessage } from '../../conversation.ts';
import type { Ed25519Key } from '../ed25519.ts';
import type { CardanoTransaction } from './transactionBody.ts';

const byronPurpose = 0x80000000 + 44;

export const signWitness = (
  keys: (path: readonly number[]) => Ed25519Key,
  path: number[],
  hash: Uint8Array,
) => {
  const { secretKey, publicKey, chainCode } = keys(path);
  const isByron = path[0] === byronPurpose;
  return {
    type: isByron ? 'BYRON_WITNESS' : 'SHELLEY_WITNESS',
    pub_key: publicKey,
    signature: ed25519.sign(hash, secretKey),
    chain_code: isByron ? chainCode : undefined,
  };
};

export type Witness = ReturnType<typeof signWitness>;

/** The paths that have to sign for stakes. */
export const stakePaths = (
  certificates: CardanoTransaction['certificates'],
  withdrawals: DeviceMessage['message'][],
): number[][] =>
  [
    ...certificates.flatMap(({ certificate, owners }) => [
      certificate.type === 'STAKE_REGISTRATION' ? undefined : certificate.path,
      ...owners.map((owner) => owner.staking_key_path),
    ]),
    ...withdrawals.map(({ path }) => path),
  ].filter((path) => path?.length > 0);
