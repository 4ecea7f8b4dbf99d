/*
 * Turns parts of the app state into change records for the database, as plain data that some other
 * code has to write. `saveSettings` builds the same five records in the same order on each call,
 * and `diffSettings` depends on that order, since it compares two such results position by
 * position. Rates and trades have builders of their own. A token's rate is kept only while a
 * remembered device has an account that holds the token.
 */
import type { AppState } from '../state/AppState.ts';
import type { CoinmarketTrade } from '../state/wallet/CoinmarketState.ts';
import type { FiatTicker } from '../state/wallet/FiatState.ts';
import type { Change } from './DatabaseSchema.ts';

// The changes that are made whether a wallet is remembered or not.

type Put = Extract<Change, { value: unknown }>;

/** The settings and choices, one record a store. */
export const saveSettings = ({ orvel, wallet, analytics, metadata, messageSystem }: AppState): Put[] => {
  // Fields are picked by name here and below, so whatever else these slices hold stays out of the
  // records.
  const { settings, flags } = orvel;
  const { enabled, instanceId, confirmed } = analytics;
  const { config, currentSequence, dismissedMessages } = messageSystem;
  const labeling = { provider: metadata.provider, enabled: metadata.enabled };
  const messages = { config, currentSequence, dismissedMessages };
  return [
    { store: 'orvelSettings', op: 'put', key: 'orvel', value: { settings, flags } },
    { store: 'walletSettings', op: 'put', key: 'wallet', value: wallet.settings },
    { store: 'analytics', op: 'put', key: 'orvel', value: { enabled, instanceId, confirmed } },
    { store: 'metadata', op: 'put', key: 'state', value: labeling },
    { store: 'messageSystem', op: 'put', key: 'orvel', value: messages },
  ];
};

/** The records of which a field isn't the one that was written last. */
export const diffSettings = (before: Put[], after: Put[]): Put[] =>
  after.filter(({ value }, i) => {
    // Fields are compared by identity, one level deep. The wrapper objects are new on each call
    // and don't count, but a field that was rebuilt with equal contents does.
    const old = new Map(Object.entries(before[i]!.value as object));
    return Object.entries(value as object).some(([name, field]) => field !== old.get(name));
  });

/**
 * A token of `usdt` at `0xabc` gets `usdt-0xabc`, while a plain coin such as `btc` is its own key.
 * Saving and deleting must share this form.
 */
const getRateKey = ({ symbol, tokenAddress }: FiatTicker) =>
  tokenAddress ? `${symbol}-${tokenAddress}` : symbol;

/** A token's contract would tell of a wallet that isn't remembered. */
const isRateKept = ({ devices, wallet }: AppState, { mainNetworkSymbol, tokenAddress }: FiatTicker) =>
  !tokenAddress ||
  wallet.accounts.some(
    ({ symbol, tokens, deviceState }) =>
      symbol === mainNetworkSymbol &&
      tokens?.some(({ address }) => address.toLowerCase() === tokenAddress.toLowerCase()) &&
      devices.some(({ state, remember }) => remember && state === deviceState),
  );

/**
 * A timestamp of 0 keeps a rate out. A rate without `current` passes that test, because
 * `undefined` isn't 0.
 */
export const saveFiatRates = (state: AppState): Change[] =>
  state.wallet.fiat.coins
    .filter((rates) => rates.current?.ts !== 0 && isRateKept(state, rates))
    .map((value) => ({ store: 'fiatRates', op: 'put', key: getRateKey(value), value }));

export const removeStrayRates = (state: AppState): Change[] =>
  state.wallet.fiat.coins.filter((rates) => !isRateKept(state, rates)).flatMap(removeFiatRate);

export const removeFiatRate = (ticker: FiatTicker): Change[] => [
  { store: 'fiatRates', op: 'delete', key: getRateKey(ticker) },
];

export const removeCoinmarketTrade = (key: string): Change[] => [
  { store: 'coinmarketTrades', op: 'delete', key },
];

/**
 * Optional fields are spread in only when they are set. Those that belong to a sent payment go in
 * only along with `txid`.
 */
export const saveCoinmarketTrade = (trade: CoinmarketTrade): Change[] => {
  const { key, tradeType, date, data, account, txid, sentAt, sequence, fee, checkout } = trade;
  const { needsConfirmation, isOpen, isUnpaid, lost } = trade;
  const { descriptor, symbol, accountType, accountIndex } = account;
  const value = {
    key,
    tradeType,
    date,
    data,
    account: { descriptor, symbol, accountType, accountIndex },
    ...(fee && { fee }),
    ...(checkout && { checkout }),
    ...(txid && {
      txid,
      needsConfirmation,
      ...(sentAt && { sentAt }),
      ...(isOpen && { isOpen }),
      ...(sequence && { sequence }),
    }),
    ...(isUnpaid && { isUnpaid }),
    ...(lost && { lost }),
  };
  // The key travels inside the value here, not beside it as in the other stores. A trade without
  // one gives no change.
  return key ? [{ store: 'coinmarketTrades', op: 'put', value }] : [];
};
