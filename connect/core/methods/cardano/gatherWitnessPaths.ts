import { CARDANO } from '../../../constants/index.ts';
import type { CardanoParams } from './CardanoParams.ts';

const { STAKE_DELEGATION, STAKE_DEREGISTRATION } = CARDANO.CardanoCertificateType;

type Signers = Pick<
  CardanoParams,
  'inputsWithPath' | 'certificatesWithPoolOwnersAndRelays' | 'withdrawals' | 'additionalWitnessRequests'
>;

/** The keys that have to sign, each once and where it is first needed. */
export const gatherWitnessPaths = (
  { inputsWithPath, certificatesWithPoolOwnersAndRelays, withdrawals, additionalWitnessRequests }: Signers,
  signingMode: number,
): number[][] => {
  // Who signs with others says alone which keys are the device's.
  const isMultisig = signingMode === CARDANO.CardanoTxSigningMode.MULTISIG_TRANSACTION;
  const own = isMultisig
    ? []
    : [
        ...inputsWithPath.map(({ path }) => path),
        ...certificatesWithPoolOwnersAndRelays.flatMap(({ certificate: { type, path }, poolOwners }) => [
          type === STAKE_DELEGATION || type === STAKE_DEREGISTRATION ? path : undefined,
          ...poolOwners.map((owner) => owner.staking_key_path),
        ]),
        ...withdrawals.map(({ path }) => path),
      ];
  const paths = [...own, ...additionalWitnessRequests].filter((path) => path !== undefined);
  return [...new Map(paths.map((path) => [path.join('/'), path])).values()];
};
