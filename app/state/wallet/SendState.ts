import type { TokenInfo, TxInputType, TxOutputType } from '@orvel/connect';
import type { MessageId } from '@orvel/content';
import type { NetworkEntry } from '../../tables/NETWORKS.ts';
import type { PaymentRequest } from '../UserModalPayload.ts';
import type { Account } from './Account.ts';
import type { FormFeeInfo, FormFeeLevel } from './FeesState.ts';
import type { RbfParams } from './WalletTransaction.ts';

export interface CurrencyOption {
  value: string;
  label: string;
}

export interface PaymentOutput {
  type: 'payment';
  address: string;
  /** In the network's unit, or the token's. */
  amount: string;
  fiat: string;
  currency: CurrencyOption;
  /** The contract of a token, or null for the coin. */
  token: string | null;
  /** The code or link that has filled it in last. What that asked for goes with it. */
  request?: PaymentRequest;
}

export interface OpReturnOutput {
  type: 'opreturn';
  dataAscii: string;
  dataHex: string;
}

export type SendOutput = PaymentOutput | OpReturnOutput;

export type SendOption =
  'broadcast' | 'bitcoinRBF' | 'bitcoinLockTime' | 'ethereumData' | 'rippleDestinationTag';

/** The values of a send form. Numbers are kept as the user typed them. */
export interface SendFormValues {
  outputs: SendOutput[];
  /** The output that receives what is left; in a fee bump, the one that pays when nothing else can. */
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

/** What a form's values are composed against. */
export interface ComposeState {
  account: Account;
  network: NetworkEntry;
  feeInfo: FormFeeInfo;
}

/** What a payment costs, in base units. */
interface Costs {
  /** Amount and fee; of a token, the amount alone. */
  totalSpent: string;
  fee: string;
  /** In the unit of the form's fee levels. */
  feePerByte: string;
  bytes: number;
  /** What the output that takes the rest receives, in the network's unit or the token's. */
  max?: string;
  /** The form's output from which a fee bump takes the increase. */
  decreasedOutputId?: number;
  feeLimit?: string;
  estimatedFeeLimit?: string;
  token?: TokenInfo;
}

export interface FinalTx extends Costs {
  type: 'final';
  transaction: {
    inputs: TxInputType[];
    outputs: TxOutputType[];
    /** For each output the place that it was asked for in. */
    outputsPermutation: number[];
  };
}

export interface FailedTx {
  type: 'error';
  error: string;
  errorMessage?: { id: MessageId; values?: Record<string, string> };
}

/** A payment at one fee level. It is "nonfinal" while a receiver or an amount is missing. */
export type PrecomposedTx = FinalTx | (Costs & { type: 'nonfinal' }) | FailedTx;

/** From the cheapest level to the dearest, then the custom one. */
export type ComposedLevels = Partial<Record<FormFeeLevel['label'], PrecomposedTx>>;

/** A transaction as the device gets it. */
export interface TxToSign extends FinalTx {
  rbf?: boolean;
  /** Of the transaction that it replaces. */
  prevTxid?: string;
  /** The fee less that of the replaced transaction. */
  feeDifference?: string;
  /** The device is told what is replaced, and asks only about the difference. */
  useNativeRbf?: boolean;
  useDecreaseOutput?: boolean;
}

export interface SendState {
  /** By account key. */
  drafts: Record<string, SendFormValues>;
  /** What is being signed. */
  precomposedTx?: TxToSign;
  precomposedForm?: SendFormValues;
  /** What waits to be broadcast, in hexadecimal. */
  signedTx?: { tx: string; coin: string };
  /** The payment is on its way to the backend, and can't be called back. */
  isPushing?: boolean;
  /** The form for raw transactions is shown. */
  sendRaw?: boolean;
}
