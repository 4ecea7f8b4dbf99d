import type { Account } from '../state/wallet/Account.ts';
import type { CoinmarketTrade } from '../state/wallet/CoinmarketState.ts';
import type { GraphData } from '../state/wallet/GraphState.ts';
import type { WalletTransaction } from '../state/wallet/WalletTransaction.ts';
import { repairRecord } from '../utils/trade/readPartnerAnswer.ts';
import { getIdField } from '../utils/trade/tradeSelectors.ts';
import type { StoreName, TransactionRow, ValueOf } from './DatabaseSchema.ts';
import { type CheckedRecord, isSoundRecord } from './isSoundRecord.ts';

// Records of the present database version whose meaning has changed since. Older versions are brought up to date by
// `migrate`. Each repair names the last release that has written such records.

/** 22.1.0 stored whatever a server had sent. What is left out comes again with the next refresh. */
const keepSound = <Row>(
  store: StoreName,
  rows: Row[],
  getRecord: (row: Row) => CheckedRecord | CheckedRecord[],
): Row[] => {
  const sound = rows.filter((row) => isSoundRecord(getRecord(row)));
  const left = rows.length - sound.length;
  if (left) console.warn(`Storage: ${left} damaged records of "${store}" are left out`);
  return sound;
};

const keepSoundFields = <Entry extends CheckedRecord>(entries: Entry[]) =>
  keepSound('accounts', entries, (entry) => entry);

/** 22.1.0 stored what strangers seemed to send from the account: nothing, to look-alike addresses. */
const dropFakes = (tx: WalletTransaction): WalletTransaction => {
  const isFake = ({ type, amount }: WalletTransaction['tokens'][number]) =>
    type !== 'recv' && !Number(amount);
  return tx.type === 'recv' && tx.tokens?.some(isFake)
    ? { ...tx, tokens: tx.tokens.filter((token) => !isFake(token)) }
    : tx;
};

export const repairTransactions = (rows: TransactionRow[]): TransactionRow[] =>
  keepSound('txs', rows, ({ tx }) => tx).map(({ tx, order }) => ({ order, tx: dropFakes(tx) }));

export const repairRates = (rates: ValueOf<'fiatRates'>[]) => keepSound('fiatRates', rates, (rate) => rate);

export const repairAccount = (account: Account): Account => {
  const { tokens, utxo, addresses, metadata, descriptor } = account;
  return {
    ...account,
    // 22.1.0 stored accounts without a key, and they must not all share one label file.
    metadata: { ...metadata, key: metadata.key || descriptor },
    tokens: keepSoundFields(tokens),
    utxo: utxo && keepSoundFields(utxo),
    addresses: addresses && {
      change: keepSoundFields(addresses.change),
      used: keepSoundFields(addresses.used),
      unused: keepSoundFields(addresses.unused),
    },
  };
};

/** 22.1.0 stored histories that were loading, which would never end. */
export const repairGraphs = (graphs: GraphData[]): GraphData[] =>
  keepSound(
    'graph',
    graphs.filter(({ isLoading }) => !isLoading),
    ({ data }) => data,
  );

/**
 * 22.1.0 stored a partner's answers as they came, and of a payment no time but that of the trade's last save. An id that
 * can't be read is also the record's key.
 */
export const repairTrade = (trade: CoinmarketTrade): CoinmarketTrade => ({
  ...trade,
  sentAt: trade.sentAt ?? (trade.txid ? Date.parse(trade.date) : undefined),
  data: { ...repairRecord({ [getIdField(trade.tradeType)]: trade.key }), ...repairRecord(trade.data) },
});

/** 22.1.0 stored the choice about usage data only once the user had made it. */
export const repairAnalytics = (record: ValueOf<'analytics'>): ValueOf<'analytics'> => ({
  ...record,
  confirmed: record.confirmed ?? record.enabled !== undefined,
});
