/** What a chain is to the server: something people act on, and something that answers requests. */
export interface ChainState {
  height: number;
  hash: string;
  /** Ids of the transactions that wait for a block, oldest first. */
  pending: string[];
}

export interface Payment {
  address: string;
  amount: string;
  token?: boolean;
}

export type Frame = Record<string, unknown>;

/** One connected client. */
export interface Line {
  send(frame: Frame): void;
}

export interface Chain {
  state(): ChainState;
  mine(blocks: number): void;
  replace(blocks: number): void;
  pay(payment: Payment): void;
  setFee(fee: string): void;
  /** Absent where the protocol knows no rates. */
  setRates?(rates: Record<string, number>): void;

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

export const now = (): number => Math.floor(Date.now() / 1000);
