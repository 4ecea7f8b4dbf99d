import type { TokenSymbol } from './ethereum/contracts.ts';
import type { Rates } from './rates.ts';

export interface ChainState {
  height: number;
  hash: string;
  /** Ids of the transactions that wait for a block, oldest first. */
  pending: string[];
}

export interface Payment {
  address: string;
  amount: string;
  token?: TokenSymbol;
  /** XRP: the destination tag. */
  tag?: number;
}

/** Something that has happened, without anybody's signature. */
export interface Transfer {
  /** Unix seconds; without them it still waits for a block. */
  time?: number;
  /** An address or, on bitcoin-like chains, an account's descriptor. A side that is left out is a stranger. */
  from?: string;
  to?: string;
  /** In the smallest unit. */
  amount: string;
  token?: TokenSymbol;
  /** Bitcoin-like: it spends at least so many outputs. */
  inputs?: number;
  /** XRP: the destination tag. */
  tag?: number;
}

/** A payment or call, as its receiver sees it. */
export interface Received {
  txid: string;
  amount: bigint;
  isMined: boolean;
  /** The token's contract. */
  token?: string;
  from?: string;
  data?: string;
  tag?: number;
}

export type Frame = Record<string, unknown>;

/** One connected client. */
export interface Line {
  send(frame: Frame): void;
  /** Ethereum: its server counts only blocks in an account's balance and nonce. */
  readonly countsBlocks?: boolean;
  /** XRP: how many ledgers its server keeps, if not all. */
  readonly ledgers?: number;
}

/** What a chain is to the server: something people act on, and something that answers requests. */
export interface Chain {
  readonly rates: Rates;
  state(): ChainState;
  mine(blocks: number): void;
  /** Adds blocks that leave out all that waits. */
  pass(blocks: number): void;
  replace(blocks: number): void;
  pay(payment: Payment): void;
  /** @param fee what estimates say from now on, of one or each number of blocks; -1 means that there is none */
  setFee(fee: string | Record<string, string>): void;
  setRates(rates: Record<string, number>): void;
  /** Takes transfers, oldest first. Subscribers hear nothing of them. */
  addPast(transfers: Transfer[]): void;
  /** Forgets a pending transaction and all that depend on it, without a word, as nodes do. */
  drop(txid: string): void;
  /** What has reached an address or is on its way there. Failed calls don't count. */
  receivedBy(address: string): Received[];
  /** XRP: what an account's owner has set. */
  setAccount?(settings: Frame): void;

  methodOf(request: Frame): string;
  answer(request: Frame, line: Line): Frame | Promise<Frame>;
  /** The protocol's error reply. */
  refuse(request: Frame, message: string): Frame;
  /** The information request's reply, as another coin's server would give it; absent where none is named. */
  disguise?: { method: string; as(reply: Frame): Frame };
  leave(line: Line): void;
}

/** A request or an act that makes no sense now; its text says why. */
export class Refusal extends Error {}
