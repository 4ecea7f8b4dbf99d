import type { AccountAddresses, AccountTransaction } from './records.ts';

/** What the page asks of a worker. */
export const MESSAGES = {
  HANDSHAKE: 'm_handshake',
  INIT: 'm_init',
  CONNECT: 'm_connect',
  DISCONNECT: 'm_disconnect',
  GET_INFO: 'm_get_info',
  GET_BLOCK_HASH: 'm_get_block_hash',
  GET_ACCOUNT_INFO: 'm_get_account_info',
  GET_ACCOUNT_UTXO: 'm_get_account_utxo',
  GET_TRANSACTION: 'm_get_transaction',
  GET_ACCOUNT_BALANCE_HISTORY: 'm_get_account_balance_history',
  GET_CURRENT_FIAT_RATES: 'm_get_current_fiat_rates',
  GET_FIAT_RATES_FOR_TIMESTAMPS: 'm_get_fiat_rates_for_timestamps',
  GET_FIAT_RATES_TICKERS_LIST: 'm_get_fiat_rates_tickers_list',
  ESTIMATE_FEE: 'm_estimate_fee',
  SUBSCRIBE: 'm_subscribe',
  UNSUBSCRIBE: 'm_unsubscribe',
  PUSH_TRANSACTION: 'm_push_tx',
} as const;

/** What a worker answers and reports. */
export const RESPONSES = {
  ERROR: 'r_error',
  CONNECT: 'r_connect',
  GET_INFO: 'r_info',
  GET_BLOCK_HASH: 'r_get_block_hash',
  GET_CURRENT_FIAT_RATES: 'r_get_current_fiat_rates',
  GET_FIAT_RATES_FOR_TIMESTAMPS: 'r_get_fiat_rates_for_timestamps',
  GET_FIAT_RATES_TICKERS_LIST: 'r_GET_FIAT_RATES_TICKERS_LIST',
  GET_ACCOUNT_INFO: 'r_account_info',
  GET_ACCOUNT_UTXO: 'r_get_account_utxo',
  GET_ACCOUNT_BALANCE_HISTORY: 'r_get_account_balance_history',
  GET_TRANSACTION: 'r_get_transaction',
  ESTIMATE_FEE: 'r_estimate_fee',
  SUBSCRIBE: 'r_subscribe',
  UNSUBSCRIBE: 'r_unsubscribe',
  PUSH_TRANSACTION: 'r_push_tx',
  CONNECTED: 'r_connected',
  DISCONNECTED: 'r_disconnected',
  NOTIFICATION: 'r_notification',
} as const;

/** The id of what a worker sends unasked. */
export const UNSOLICITED = -1;

export interface LinkSettings {
  /** The coin's shortcut. */
  name: string;
  /** Starts the worker, or the address of a built one. Never sent to it. */
  worker: (() => Worker) | string;
  server: string[];
  /** One of the servers that is tried before the others: it has worked lately. */
  prefer?: string;
  /** One of the servers that is only tried after the others: it has dropped a line lately. */
  avoid?: string;
  debug?: boolean;
  /** Milliseconds: for the worker's start, for a connection and for each reply. */
  timeout?: number;
  /** Milliseconds of silence before the server is asked for a sign of life. */
  pingTimeout?: number;
  /** Keeps the connection also while nothing is subscribed. */
  keepAlive?: boolean;
}

export interface WorkerMessage {
  id?: number;
  type: string;
  payload?: unknown;
  settings?: Omit<LinkSettings, 'worker'>;
}

export interface AccountInfoRequest {
  descriptor: string;
  details?: string;
  tokens?: string;
  page?: number;
  pageSize?: number;
  from?: number;
  to?: number;
  contractFilter?: string;
  gap?: number;
  marker?: unknown;
}

export interface FeeRequest {
  blocks?: number[];
  specific?: {
    conservative?: boolean;
    data?: string;
    from?: string;
    to?: string;
    value?: string;
    txsize?: number;
  };
}

export interface FeeEstimate {
  feePerUnit: string;
  feePerTx?: string;
  feeLimit?: string;
}

export interface SubscriptionAccount {
  descriptor: string;
  addresses?: AccountAddresses;
}

export type SubscribeRequest =
  | { type: 'block' }
  | { type: 'accounts'; accounts: SubscriptionAccount[] }
  | { type: 'addresses'; addresses: string[] }
  | { type: 'fiatRates'; currency?: string };

export type UnsubscribeRequest =
  | { type: 'block' }
  | { type: 'accounts'; accounts?: SubscriptionAccount[] }
  | { type: 'addresses'; addresses?: string[] }
  | { type: 'fiatRates' };

export interface BalanceHistoryRequest {
  descriptor: string;
  from?: number;
  to?: number;
  groupBy?: number;
}

export interface BalanceHistoryEntry {
  time: number;
  txs: number;
  received: string;
  sent: string;
  sentToSelf?: string;
  rates: Record<string, number>;
}

export interface FiatTicker {
  ts: number;
  rates: Record<string, number>;
}

export interface BlockNotification {
  blockHeight: number;
  blockHash: string;
}

export interface TransactionNotification {
  descriptor: string;
  tx: AccountTransaction;
}

export interface FiatRatesNotification {
  rates: Record<string, number>;
}
