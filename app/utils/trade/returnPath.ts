/*
 * Packs what is needed to resume a trade into a path, and unpacks it when the user comes back.
 * Both directions share one order of parts: kind, coin, account type, index with the owner's mark,
 * then the details of that kind. The reader goes by position alone, so a part added or moved in
 * the writers must move in `readReturnPath` too.
 */
import type { AccountParams } from '../../state/RouterState.ts';
import type { ComposedTransactionInfo } from '../../state/wallet/CoinmarketState.ts';
import type { BuyQuoteRequest, SellQuoteRequest } from '../../state/wallet/partnerRecords.ts';
import { UNKNOWN_COUNTRY } from '../../tables/COUNTRIES.ts';
import { getAccountParamsFromUrl } from '../router/getAccountParamsFromUrl.ts';

export type TradeTarget =
  | { kind: 'offers'; request: BuyQuoteRequest }
  | { kind: 'sell-offers'; request: SellQuoteRequest; fee: ComposedTransactionInfo }
  | { kind: 'detail'; paymentId: string };

/** What a provider's page hands back. The application starts anew there, so it is all that is left of a trade. */
export type TradeReturn = TradeTarget & {
  account: AccountParams;
  /** The account's mark: other wallets have accounts of the same number. */
  owner?: string;
};

/**
 * The label comes back from an address, so it is looked up here rather than taken as it is.
 */
const FEE_LABELS = ['low', 'economy', 'normal', 'high', 'custom'] as const;

/**
 * The leading `qc` or `qf` tells whether the amount is in crypto or in fiat, for the amount itself
 * doesn't show it: 500 EUR for BTC gives `qf/CZ/EUR/500/BTC`.
 */
const writeRequest = (request: BuyQuoteRequest | SellQuoteRequest, inCrypto: boolean, coin: string) => [
  inCrypto ? 'qc' : 'qf',
  request.country ?? UNKNOWN_COUNTRY,
  request.fiatCurrency,
  inCrypto ? request.cryptoStringAmount : request.fiatStringAmount,
  coin,
];

/** Also a usual level goes with its rate: at that, all of a coin can be sold when fees have risen meanwhile. */
const writeFee = ({ selectedFee = 'normal', composed }: ComposedTransactionInfo) => [
  selectedFee,
  composed?.feePerByte,
  composed?.feeLimit,
];

const writeDetails = (target: TradeReturn) => {
  switch (target.kind) {
    case 'offers':
      return writeRequest(target.request, target.request.wantCrypto, target.request.receiveCurrency);
    case 'sell-offers': {
      const { request, fee } = target;
      return [...writeRequest(request, request.amountInCrypto, request.cryptoCurrency), ...writeFee(fee)];
    }
    case 'detail':
      // Encoding keeps a slash or question mark in the id from splitting the path: `a/b?` becomes
      // `a%2Fb%3F`. `encodeURIComponent` throws on half of a surrogate pair, which `toWellFormed`
      // replaces beforehand.
      return [encodeURIComponent(target.paymentId.toWellFormed())];
  }
};

export const writeReturnPath = (target: TradeReturn): string => {
  const { account, owner } = target;
  const { symbol, accountType, accountIndex } = account;
  // Index 1 with the mark `1a2b3c4d` gives `1-1a2b3c4d`. The mark must hold no dash, as the reader
  // keeps only what stands between the first and the second.
  const index = owner ? `${accountIndex}-${owner}` : accountIndex;
  const details = writeDetails(target).filter(Boolean);
  return ['/coinmarket-redirect', target.kind, symbol, accountType, index, ...details].join('/');
};

const decode = (text: string) => {
  try {
    return decodeURIComponent(text);
  } catch {
    // A stray percent sign makes decoding throw; the id is then used as it came.
    return text;
  }
};

/** @param hash what follows "/coinmarket-redirect/" in a path of `writeReturnPath` */
export const readReturnPath = (hash: string): TradeReturn | undefined => {
  const [kind, symbol, accountType, index = '', ...details] = hash.split('?')[0]!.split('/');
  // This address has the index before the account type, the other way round than the return path.
  const account = getAccountParamsFromUrl(`#/${symbol}/${index}/${accountType}`);
  if (!account) return undefined;
  const [, owner] = index.split('-');
  if (kind === 'detail')
    return details[0] ? { kind, account, owner, paymentId: decode(details[0]) } : undefined;

  const [mode, country, fiatCurrency, amount, coin, label, feePerByte = '', feeLimit] = details;
  // A coin in its place means that the parts before it have places too. The mode isn't checked:
  // whatever isn't `qc` counts as fiat.
  if (!fiatCurrency || !coin) return undefined;
  const inCrypto = mode === 'qc';
  const request = { country, fiatCurrency, [inCrypto ? 'cryptoStringAmount' : 'fiatStringAmount']: amount };
  if (kind === 'offers') {
    return { kind, account, owner, request: { ...request, wantCrypto: inCrypto, receiveCurrency: coin } };
  }
  if (kind !== 'sell-offers') return undefined;
  const selectedFee = FEE_LABELS.find((known) => known === label) ?? 'normal';
  return {
    kind,
    account,
    owner,
    request: { ...request, amountInCrypto: inCrypto, cryptoCurrency: coin },
    fee: { owner, selectedFee, composed: { fee: '', feePerByte, feeLimit } },
  };
};
