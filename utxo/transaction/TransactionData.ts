import type { Bytes } from '../bytes.ts';
import { bitcoin, type Network } from '../networks.ts';
import type { ZcashSpecific } from './shielded.ts';

export interface TransactionInput {
  /** Id of the spent transaction in internal byte order. */
  hash: Bytes;
  index: number;
  script: Bytes;
  sequence: number;
  witness: Bytes[];
  /** Decred: the tree of the spent output. */
  decredTree?: number;
  decredWitness?: {
    /** Amount of the spent output. */
    value: number | string;
    height: number;
    blockIndex: number;
    script: Bytes;
  };
}

export interface TransactionOutput {
  /** In the smallest unit; a decimal text when parsed. */
  value: number | string;
  script: Bytes;
  /** Decred: version of the script. */
  decredVersion?: number;
}

export interface DashSpecific {
  type: 'dash';
  /** Present on special transactions. */
  extraPayload?: Bytes;
}

export interface TransactionOptions {
  /** Decides the format. */
  network?: Network;
  /** What only this kind of network has. */
  txSpecific?: ZcashSpecific | DashSpecific;
  /** Accepts bytes after the end of a parsed transaction. */
  nostrict?: boolean;
}

/** What a transaction of any network holds, which the formats read and write. */
export class TransactionData {
  version = 1;
  locktime = 0;
  ins: TransactionInput[] = [];
  outs: TransactionOutput[] = [];
  network: Network;
  specific?: ZcashSpecific | DashSpecific;
  /** Peercoin. */
  timestamp?: number;
  /** Zcash from version 3 on, and Decred. */
  expiry?: number;
  /** Dash and Decred. */
  type?: number;

  constructor({ network = bitcoin, txSpecific }: TransactionOptions) {
    this.network = network;
    this.specific = txSpecific;
  }
}
