import type { TokenInfo } from '@orvel/connect';
import type { FormFeeLevel } from './FeesState.ts';
import type { RbfParams } from './WalletTransaction.ts';

export type SendOutput =
  | {
      type: 'payment';
      address: string;
      /** In the network's unit, or the token's. */
      amount: string;
      fiat: string;
      currency: { value: string; label: string };
      /** The contract of a token, or null for the coin. */
      token: string | null;
    }
  | { type: 'opreturn'; dataAscii: string; dataHex: string };

export type SendOption =
  'broadcast' | 'bitcoinRBF' | 'bitcoinLockTime' | 'ethereumData' | 'rippleDestinationTag';

/** The values of a send form. Numbers are kept as the user typed them. */
export interface SendFormValues {
  outputs: SendOutput[];
  /** The output that receives what is left. */
  setMaxOutputId?: number;
  selectedFee?: FormFeeLevel['label'];
  feePerUnit: string;
  feeLimit: string;
  estimatedFeeLimit?: string;
  options: SendOption[];
  bitcoinLockTime: string;
  ethereumNonce: string;
  ethereumDataAscii: string;
  ethereumDataHex: string;
  rippleDestinationTag: string;
  rbfParams?: RbfParams;
  ethereumAdjustGasLimit?: string;
}

/** A transaction that is ready to be signed, in base units. */
export interface PrecomposedTx {
  type: 'final';
  totalSpent: string;
  fee: string;
  feePerByte: string;
  bytes: number;
  max?: string;
  transaction: unknown;
  feeLimit?: string;
  estimatedFeeLimit?: string;
  token?: TokenInfo;
  rbf?: boolean;
  prevTxid?: string;
  feeDifference?: string;
  useNativeRbf?: boolean;
  useDecreaseOutput?: boolean;
}

export interface SendState {
  /** By account key. */
  drafts: Record<string, SendFormValues>;
  /** What is being signed. */
  precomposedTx?: PrecomposedTx;
  precomposedForm?: SendFormValues;
  /** What waits to be broadcast, in hexadecimal. */
  signedTx?: { tx: string; coin: string };
  /** The form for raw transactions is shown. */
  sendRaw?: boolean;
}
