import type { DBSchema, IndexNames, StoreKey, StoreNames, StoreValue } from 'idb';
import type { AppDevice } from '../state/AppDevice.ts';
import type { MessageSystemState } from '../state/MessageSystemState.ts';
import type { MetadataState } from '../state/MetadataState.ts';
import type { AnalyticsState, OrvelState } from '../state/OrvelState.ts';
import type { Account } from '../state/wallet/Account.ts';
import type { CoinmarketTrade } from '../state/wallet/CoinmarketState.ts';
import type { DiscoveryRecord } from '../state/wallet/DiscoveryRecord.ts';
import type { CoinFiatRates } from '../state/wallet/FiatState.ts';
import type { GraphData } from '../state/wallet/GraphState.ts';
import type { SendFormValues } from '../state/wallet/SendState.ts';
import type { WalletSettings } from '../state/wallet/WalletSettings.ts';
import type { WalletTransaction } from '../state/wallet/WalletTransaction.ts';

export const DATABASE_NAME = 'brenik-orvel';
export const DATABASE_VERSION = 24;

export type AccountPath = [descriptor: string, symbol: string, deviceState: string];

export interface TransactionRow {
  tx: WalletTransaction;
  /** Its place among the account's confirmed transactions, counting those of pages that aren't loaded. */
  order: number;
}

export interface DatabaseSchema extends DBSchema {
  txs: {
    key: [deviceState: string, descriptor: string, txid: string, type: string];
    value: TransactionRow;
    indexes: { txid: string; order: number; blockTime: number; deviceState: string; accountKey: AccountPath };
  };
  orvelSettings: { key: 'orvel'; value: Pick<OrvelState, 'settings' | 'flags'> };
  walletSettings: { key: 'wallet'; value: WalletSettings };
  /** By the device state. */
  devices: { key: string; value: AppDevice };
  accounts: { key: AccountPath; value: Account; indexes: { deviceState: string } };
  discovery: { key: string; value: DiscoveryRecord };
  /** By the account's key. */
  sendFormDrafts: { key: string; value: SendFormValues };
  /** By the symbol, for a token with its address. */
  fiatRates: { key: string; value: CoinFiatRates };
  /** "remains" is there when the database's files still hold a wallet that was removed from it. */
  analytics: {
    key: 'orvel' | 'remains';
    value: Partial<Pick<AnalyticsState, 'enabled' | 'instanceId' | 'confirmed'>>;
  };
  graph: { key: AccountPath; value: GraphData; indexes: { accountKey: AccountPath; deviceState: string } };
  coinmarketTrades: { key: string; value: CoinmarketTrade };
  metadata: { key: 'state'; value: Pick<MetadataState, 'provider' | 'enabled'> };
  messageSystem: {
    key: 'orvel';
    value: Pick<MessageSystemState, 'config' | 'currentSequence' | 'dismissedMessages'>;
  };
  /** By the form's prefix and the account's key. */
  formDrafts: { key: string; value: unknown };
}

export type StoreName = StoreNames<DatabaseSchema>;
export type KeyOf<Store extends StoreName> = StoreKey<DatabaseSchema, Store>;
export type ValueOf<Store extends StoreName> = StoreValue<DatabaseSchema, Store>;
export type IndexOf<Store extends StoreName> = IndexNames<DatabaseSchema, Store>;

export type ChangeOf<Store extends StoreName> = { store: Store } & (
  | { op: 'put' | 'add'; value: ValueOf<Store>; key?: KeyOf<Store> }
  | { op: 'delete'; key: KeyOf<Store> }
  | { op: 'deleteByIndex'; index: IndexOf<Store>; key: IDBValidKey }
  | { op: 'deleteByKeySuffix'; suffix: string }
  | { op: 'clear' }
);

/** One step of a write. */
export type Change = { [Store in StoreName]: ChangeOf<Store> }[StoreName];
