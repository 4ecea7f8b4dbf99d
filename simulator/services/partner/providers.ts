import { Refusal } from '../../chain/chain.ts';
import { ASSETS } from './assets.ts';

export interface Provider {
  name: string;
  companyName: string;
  coins: string[];
  /** The share that it keeps. */
  fee: number;
  /** The least and the most that it trades, in dollars. */
  limits: [number, number];
}

export interface FiatProvider extends Provider {
  /** Who asks for another currency is offered the first as an alternative. */
  currencies: string[];
  methods: string[];
  formMethod: 'GET' | 'POST';
  needsLogin?: boolean;
  /** The provider gives each payment an id of its own. */
  hasOwnIds?: boolean;
  infoNote?: string;
}

export interface ExchangeProvider extends Provider {
  kind: 'fixed' | 'float' | 'dex';
  kycPolicy: string;
  /** Its trades don't repeat the offer, and round its amounts. */
  isTerse?: boolean;
}

export const COUNTRY = 'US';

const all = ASSETS.map(({ ticker }) => ticker);
const onChains = ASSETS.filter(({ chain }) => chain).map(({ ticker }) => ticker);
const onEthereum = ASSETS.filter(({ chain }) => chain === 'ETH').map(({ ticker }) => ticker);
const coins = ['BTC', 'ETH', 'XRP', 'REGTEST'];
const currencies = ['USD', 'EUR', 'GBP', 'CZK'];

const larkpay: FiatProvider = {
  name: 'larkpay',
  companyName: 'Larkpay',
  coins,
  fee: 0.015,
  limits: [20, 10_000],
  currencies,
  methods: ['bankTransfer'],
  formMethod: 'GET',
};
const mintgate: FiatProvider = {
  ...larkpay,
  name: 'mintgate',
  companyName: 'Mintgate',
  fee: 0.021,
  limits: [50, 25_000],
  formMethod: 'POST',
  needsLogin: true,
  hasOwnIds: true,
};
const eurolane: FiatProvider = {
  ...larkpay,
  name: 'eurolane',
  companyName: 'Eurolane',
  fee: 0.009,
  limits: [100, 50_000],
  currencies: ['EUR'],
  methods: ['SEPA'],
  infoNote: 'A SEPA transfer takes up to two working days.',
};

export const BUY_PROVIDERS: FiatProvider[] = [
  { ...larkpay, coins: onChains, methods: ['bankTransfer', 'creditCard'] },
  { ...mintgate, methods: ['creditCard'] },
  eurolane,
];

/** The best first: the wallet shows offers in the partner's order. */
export const SELL_PROVIDERS: FiatProvider[] = [eurolane, larkpay, mintgate];

export const VOUCHER_PROVIDER = { name: 'giftgrove', companyName: 'Giftgrove', coins };

export const EXCHANGE_PROVIDERS: ExchangeProvider[] = [
  {
    name: 'steadyswap',
    companyName: 'Steadyswap',
    kind: 'fixed',
    coins: all,
    fee: 0.012,
    limits: [30, 20_000],
    kycPolicy: 'Identity is checked only for suspicious payments.',
  },
  {
    name: 'driftline',
    companyName: 'Driftline',
    kind: 'float',
    isTerse: true,
    coins: all,
    fee: 0.005,
    limits: [15, Infinity],
    kycPolicy: 'Identity is checked above 2 BTC a day.',
  },
  {
    name: 'poolside',
    companyName: 'Poolside',
    kind: 'dex',
    coins: onEthereum,
    fee: 0.003,
    limits: [1, Infinity],
    kycPolicy: 'Identity is never checked.',
  },
];

export function providerOf<Row extends { name: string }>(providers: Row[], name: string): Row {
  const provider = providers.find((other) => other.name === name);
  if (!provider) throw new Refusal(`There is no provider "${name}".`);
  return provider;
}

/** What the lists tell of every provider. */
export const describeProvider = (
  { name, companyName }: Pick<Provider, 'name' | 'companyName'>,
  url: string,
  id: 'paymentId' | 'orderId',
) => ({
  name,
  companyName,
  logo: `${name}.svg`,
  statusUrl: `${url}/partner/status/{{${id}}}`,
  supportUrl: `${url}/partner/support/{{${id}}}`,
});
