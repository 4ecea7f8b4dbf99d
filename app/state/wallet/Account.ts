import type { AccountAddresses, AccountInfo, TokenInfo, Utxo } from '@orvel/connect';
import type { AccountType, NetworkSymbol } from '../../tables/NETWORKS.ts';
import type { RecentPayment } from './RecentPayment.ts';

/** The labels of an account. The key is a secret. */
export interface AccountMetadata {
  /** The extended public key in its plain form, else the descriptor. */
  key: string;
  /** Empty until labeling is on, like the AES key. */
  fileName: string;
  aesKey: string;
  accountLabel?: string;
  /** By transaction id, then by the output's index. */
  outputLabels: Record<string, Record<string, string>>;
  addressLabels: Record<string, string>;
}

/** What only accounts of one network type have. */
export type AccountNetworkFields =
  | { networkType: 'bitcoin'; misc?: undefined; marker?: undefined; page: AccountInfo['page'] }
  | { networkType: 'ethereum'; misc: { nonce: string }; marker?: undefined; page: AccountInfo['page'] }
  | {
      networkType: 'ripple';
      misc: { sequence: number; reserve: string };
      marker: AccountInfo['marker'];
      page?: undefined;
    };

export type Account = AccountNetworkFields & {
  /** Tells the wallet that owns it. */
  deviceState: string;
  /** Among the accounts of its type, from 0. */
  index: number;
  path: string;
  /** Extended public key or address. */
  descriptor: string;
  /** Descriptor, symbol and device state. */
  key: string;
  accountType: AccountType;
  symbol: NetworkSymbol;
  empty: boolean;
  visible: boolean;
  /** In base units. */
  balance: string;
  availableBalance: string;
  /** In the network's unit. */
  formattedBalance: string;
  /** With balances in the token's unit. */
  tokens: TokenInfo[];
  addresses?: AccountAddresses;
  utxo?: Utxo[];
  history: Omit<AccountInfo['history'], 'transactions' | 'unconfirmed'> & { unconfirmed?: number };
  metadata: AccountMetadata;
  /** Stands in for an account that discovery couldn't load. */
  failed?: true;
  /** Was not found by discovery. */
  imported?: boolean;
  /** Oldest first. */
  recent?: RecentPayment[];
  /** What was told as lost. It counts for nothing, unless a server lists it all the same. */
  lost?: RecentPayment[];
};

/** As discovery finds it, with its first page of transactions. */
export type NewAccount = Account & { history: Pick<AccountInfo['history'], 'transactions'> };

/** What tells an account from every other. */
export type AccountIdentity = Pick<Account, 'descriptor' | 'symbol' | 'deviceState'>;

export interface ReceiveAddress {
  path: string;
  address: string;
  /** The user has compared it with the device. */
  isVerified: boolean;
}
