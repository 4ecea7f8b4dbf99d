import type { MessageInput, Messages } from '../../../device/index.ts';
import type { InputScriptType, OutputScriptType } from '../../../utils/pathUtils.ts';

/** The keys of the nodes may also be given as extended-key texts. */
export type MultisigRedeemScript = NonNullable<MessageInput<'GetAddress'>['multisig']>;

/** An input as the device reads it. Bytes are hexadecimal texts, ids as they are shown. */
export interface TxInputType {
  address_n: number[];
  prev_hash: string;
  prev_index: number;
  script_type?: InputScriptType | 'EXTERNAL';
  amount?: string;
  sequence?: number;
  multisig?: MultisigRedeemScript;
  /** Of a replacement: the id of the replaced transaction, and the input's place in that one. */
  orig_hash?: string;
  orig_index?: number;
  script_sig?: string;
  witness?: string;
  decred_tree?: number;
}

/** An output as the device reads it: to an address, to one of the account's own paths, or with data. */
export interface TxOutputType {
  address?: string;
  address_n?: number[];
  amount?: string;
  script_type?: OutputScriptType | 'PAYTOSCRIPTHASH' | 'PAYTOOPRETURN';
  op_return_data?: string;
  multisig?: MultisigRedeemScript;
  orig_hash?: string;
  orig_index?: number;
}

interface RefHead {
  hash: string;
  version: number;
  lock_time: number;
  timestamp?: number;
  expiry?: number;
  extra_data?: string;
  version_group_id?: number;
  branch_id?: number;
}

type PrevInput = Omit<Messages['PrevInput'], 'decred_tree'> & { decred_tree?: number };
type PrevOutput = Omit<Messages['PrevOutput'], 'decred_script_version'> & { decred_script_version?: number };

/** A transaction whose outputs are spent. */
export interface PreviousTransaction extends RefHead {
  inputs: PrevInput[];
  bin_outputs: PrevOutput[];
  outputs?: undefined;
}

/** The transaction that is replaced. */
export interface OriginalTransaction extends RefHead {
  inputs: TxInputType[];
  outputs: TxOutputType[];
  bin_outputs?: undefined;
}

/** A transaction that the device has to know to sign another one. */
export type RefTransaction = PreviousTransaction | OriginalTransaction;

/** The head of the transaction that is signed. */
export type SigningOptions = Omit<
  MessageInput<'SignTx'>,
  'inputs_count' | 'outputs_count' | 'coin_name' | 'amount_unit'
>;

export interface SignedTransaction {
  /** One for each input. */
  signatures: string[];
  serializedTx: string;
  /** When it was broadcast. */
  txid?: string;
}
