import type { Explorer } from '../../tables/NETWORKS.ts';

export interface BlockchainStatus {
  connected: boolean;
  /** Of the server in use. */
  url?: string;
  explorer: Explorer;
  blockHash: string;
  blockHeight: number;
  version: string;
  error?: string;
  /** The timer of the next attempt, when it fires in milliseconds, and the attempts so far. */
  reconnection?: { id: number; time: number; count: number };
}

/** By network symbol. */
export type BlockchainState = Record<string, BlockchainStatus>;
