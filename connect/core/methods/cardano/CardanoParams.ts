/*
 * Describes a checked Cardano transaction in the one shape that both ways of signing take,
 * streamed or all at once.
 */
import type { MessageInput } from '../../../device/index.ts';
import type { AssetGroupWithTokens } from './tokenBundle.ts';
import type { CertificateWithPoolOwnersAndRelays } from './transformCertificate.ts';
import type { OutputWithTokens } from './transformOutput.ts';

/** The transaction as the device gets it, whatever its firmware. */
export interface CardanoParams {
  signingMode: number;
  inputsWithPath: { input: MessageInput<'CardanoTxInput'>; path?: number[] }[];
  outputsWithTokens: OutputWithTokens[];
  fee: string;
  /**
   * Text, so that `0` differs from an absent value: `0` counts as the feature `ZeroTTL`, undefined
   * as none.
   */
  ttl?: string;
  certificatesWithPoolOwnersAndRelays: CertificateWithPoolOwnersAndRelays[];
  withdrawals: { path?: number[]; amount: string; script_hash?: string }[];
  mint: AssetGroupWithTokens[];
  auxiliaryData?: MessageInput<'CardanoTxAuxiliaryData'>;
  validityIntervalStart?: string;
  protocolMagic: number;
  networkId: number;
  witnessPaths: number[][];
  additionalWitnessRequests: number[][];
  derivationType: number;
}
