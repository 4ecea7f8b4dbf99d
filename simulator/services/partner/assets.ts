/*
 * Holds the table of what the partner trades and the helpers that turn its amounts and prices into
 * numbers and texts. The table is built once, when the module loads, from the simulator's coins
 * and tokens plus one entry written out by hand. Other code finds an entry through assetOf and
 * passes it on to priceOf or writeAmount; unknown tickers, currencies and malformed amounts end in
 * a Refusal.
 */
import { Refusal } from '../../chain/chain.ts';
import { coins } from '../../chain/coins.ts';
import { TOKENS, type TokenSymbol } from '../../chain/ethereum/contracts.ts';
import { type Priced, ratesOn } from '../../chain/rates.ts';
import { now } from '../../now.ts';
import { TOKEN_PRICES } from '../prices.ts';
import type { ExtraField } from './records.ts';

export interface Asset {
  ticker: string;
  name: string;
  category: string;
  decimals: number;
  priced: Priced;
  /** The local chain that it lives on. */
  chain?: string;
  /**
   * Set only for Ethereum tokens. Swaps takes it as the sign that an allowance is needed.
   */
  token?: TokenSymbol;
  /** What a receiver may have to name beside the address. */
  extraField?: ExtraField;
}

/**
 * The ticker must be among the simulator's coins, or reading the name throws while the module
 * loads.
 */
const coin = (ticker: string, category = 'Popular currencies', extraField?: ExtraField): Asset => {
  const priced = coins.find(({ shortcut }) => shortcut === ticker)!;
  return {
    ticker,
    name: priced.name,
    category,
    decimals: priced.decimals,
    priced,
    chain: ticker,
    extraField,
  };
};

/**
 * The partner's ticker may differ from the symbol, as USDT20 does from USDT. TOKEN_PRICES has to
 * hold the contract, since the result of the lookup is not checked.
 */
const token = (ticker: string, symbol: TokenSymbol): Asset => {
  const { name, decimals, contract } = TOKENS[symbol];
  return {
    ticker,
    name,
    category: 'Ethereum tokens',
    decimals,
    priced: TOKEN_PRICES.get(contract)!,
    chain: 'ETH',
    token: symbol,
  };
};

/**
 * The order matters beyond the listing: imageRoutes picks a badge's colour by the position here.
 */
export const ASSETS: Asset[] = [
  coin('BTC'),
  coin('ETH'),
  coin('XRP', undefined, {
    name: 'Destination tag',
    description: 'A number that tells an exchange whose payment it is.',
    required: false,
    type: 'number',
  }),
  token('USDT20', 'USDT'),
  token('DAI', 'DAI'),
  token('LOC', 'LOC'),
  coin('REGTEST', 'Other currencies'),
  // The wallet doesn't know this one, and there is no chain of it here.
  {
    ticker: 'XMR',
    name: 'Monero',
    category: 'Other currencies',
    decimals: 12,
    priced: { shortcut: 'XMR', usd: 170 },
    extraField: {
      name: 'Payment ID',
      description: 'Some receivers need it to recognise your payment.',
      required: false,
      type: 'hex',
    },
  },
];

export function assetOf(ticker: string): Asset {
  const asset = ASSETS.find((other) => other.ticker === ticker);
  if (!asset) throw new Refusal(`${ticker} is not traded.`);
  return asset;
}

export const priceOf = ({ priced }: Asset, currency = 'USD'): number => {
  // Rates are looked up by lower-case currency. A price of zero is refused like a missing one,
  // which also keeps it from becoming a divisor in quotes.
  const price = ratesOn(priced, now())[currency.toLowerCase()];
  if (!price) throw new Refusal(`${currency} is not traded.`);
  return price;
};

/** An amount that was worked out, in no more digits than the asset has or people read. */
export const writeAmount = (amount: number, { decimals }: Pick<Asset, 'decimals'>): string =>
  amount.toFixed(Math.min(decimals, 8)).replace(/\.?0+$/, '');

export function readAmount(text: string | undefined): number {
  // Signs, exponents, "1." and ".5" are refused, and so is a missing text, so the result is never
  // negative or NaN.
  if (!/^\d+(\.\d+)?$/.test(text ?? '')) throw new Refusal(`"${text}" is no amount.`);
  return Number(text);
}
