import type { AccountTransaction } from '@orvel/connect';

/** What an account has sent lately: servers may not know of it yet, or know it no more. */
export interface RecentPayment {
  /** As a server lists it. */
  tx: AccountTransaction;
  /** The signed bytes in hexadecimal. */
  hex: string;
  /** Its number among those of an XRP account. */
  sequence?: number;
  /** When a server last took it, or until then when it was sent, in milliseconds. */
  sentAt: number;
  /** On its way to a server for the first time. Never there after a restart. */
  isLeaving?: true;
  /** A server has said that it has it. */
  isTaken?: true;
  /** The ids of what was built on the payments that it replaces. All that is over once a block holds it. */
  removes?: string[];
  /** The values of the send form that made it. */
  draft?: unknown;
}
