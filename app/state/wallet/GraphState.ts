import type { GraphRange } from '../../tables/WALLET_CONSTANTS.ts';
import type { AccountIdentity } from './Account.ts';
import type { FiatRates } from './FiatState.ts';

/** What a day with transactions did to an account. */
export interface BalanceHistoryEntry {
  /** The start of the day in local time, in seconds. */
  time: number;
  txs: number;
  /** In the network's unit, like the next two. */
  received: string;
  sent: string;
  balance: string;
  /** In base units. */
  sentToSelf?: string;
  rates?: FiatRates;
}

export interface GraphData {
  account: AccountIdentity;
  /** Oldest first. */
  data: BalanceHistoryEntry[];
  /** The one whose days these are. Older records don't tell. */
  timeZone?: string;
  isLoading: boolean;
  error: boolean;
}

export interface GraphState {
  data: GraphData[];
  selectedRange: GraphRange;
  selectedView: 'linear' | 'log';
  /** The accounts whose history couldn't be loaded. */
  error: AccountIdentity[] | null;
  isLoading: boolean;
}
