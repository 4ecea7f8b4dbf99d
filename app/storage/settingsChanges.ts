import type { AppState } from '../state/AppState.ts';
import type { CoinmarketTrade } from '../state/wallet/CoinmarketState.ts';
import type { FiatTicker } from '../state/wallet/FiatState.ts';
import type { Change } from './DatabaseSchema.ts';

// The changes that are made whether a wallet is remembered or not.

export const saveOrvelSettings = ({ orvel: { settings, flags } }: AppState): Change[] => [
  { store: 'orvelSettings', op: 'put', key: 'orvel', value: { settings, flags } },
];

export const saveWalletSettings = ({ wallet }: AppState): Change[] => [
  { store: 'walletSettings', op: 'put', key: 'wallet', value: wallet.settings },
];

export const saveAnalytics = ({ analytics: { enabled, instanceId, confirmed } }: AppState): Change[] => [
  { store: 'analytics', op: 'put', key: 'orvel', value: { enabled, instanceId, confirmed } },
];

export const saveLabeling = ({ metadata: { provider, enabled } }: AppState): Change[] => [
  { store: 'metadata', op: 'put', key: 'state', value: { provider, enabled } },
];

export const saveMessageSystem = ({ messageSystem }: AppState): Change[] => {
  const { config, currentSequence, dismissedMessages } = messageSystem;
  const value = { config, currentSequence, dismissedMessages };
  return [{ store: 'messageSystem', op: 'put', key: 'orvel', value }];
};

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

export const saveCoinmarketTrade = (trade: CoinmarketTrade): Change[] => {
  const { key, tradeType, date, data, account, txid, needsConfirmation, isOpen } = trade;
  const { descriptor, symbol, accountType, accountIndex } = account;
  const value = {
    key,
    tradeType,
    date,
    data,
    account: { descriptor, symbol, accountType, accountIndex },
    ...(txid && { txid, needsConfirmation, ...(isOpen && { isOpen }) }),
  };
  return key ? [{ store: 'coinmarketTrades', op: 'put', value }] : [];
};
