import { Refusal } from '../../chain/chain.ts';
import type { Route } from '../service.ts';
import type { Orders } from './Orders.ts';
import type { Pages } from './Pages.ts';
import type { FiatProvider } from './providers.ts';
import type { BankAccount, FiatOffer, TradeForm } from './records.ts';

export interface Customer {
  /** How often the customer has logged in to each provider. */
  logins: Map<string, number>;
  bankAccounts: BankAccount[];
}

/** What the four kinds of trade share. */
export interface Desk {
  url: string;
  orders: Orders;
  pages: Pages;
  customer(key: string): Customer;
}

/** A route of the API: JSON both ways, and only with a key. */
export const api = <Body>(
  method: 'GET' | 'POST',
  path: string,
  answer: (body: Body, key: string, params: string[]) => unknown,
): Route => [
  method,
  new RegExp(`^/api/${path}$`),
  async ({ headers, body, params }) => {
    const key = headers['x-orvela-api'] ?? '';
    if (!/^[0-9a-f]{64}$/.test(key)) return { status: 401, json: { error: 'The API key is missing.' } };
    return { json: await answer(method === 'POST' ? JSON.parse(String(body)) : undefined, key, params) };
  },
];

export const watchRoute = ({ orders }: Desk, path: string, id: 'paymentId' | 'orderId'): Route =>
  api('POST', `${path}/watch/\\d+`, (trade: Record<string, string>, key) =>
    orders.watch(trade[id], key, trade),
  );

export interface FiatTradeRequest<Trade> {
  trade: Trade;
  returnUrl: string;
}

/** Purchases and sales are refused inside their trade. */
export const fiatTradeRoute = <Trade extends FiatOffer>(
  path: string,
  answer: (request: FiatTradeRequest<Trade>, key: string) => Promise<[Trade, TradeForm?]>,
): Route =>
  api('POST', `${path}/trade`, async (request: FiatTradeRequest<Trade>, key) => {
    try {
      const [trade, form] = await answer(request, key);
      return { trade, tradeForm: form && { form } };
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      return { trade: { ...request.trade, status: 'ERROR', error: error.message } };
    }
  });

/** The offer as it was made, whatever the client says of it now. */
export function recall<Offer>(offers: Map<string, Offer>, id: string | undefined): Offer {
  const offer = offers.get(id ?? '');
  if (!offer) throw new Refusal('The offer has expired.');
  return offer;
}

export const openLogin = (
  { pages, customer }: Desk,
  provider: FiatProvider,
  key: string,
  returnUrl: string,
) =>
  pages.open({
    provider,
    returnUrl,
    title: 'Log in',
    inputs: { 'E-mail': 'robin@mail.example' },
    button: 'Log in',
    submit: () => {
      const { logins } = customer(key);
      logins.set(provider.name, (logins.get(provider.name) ?? 0) + 1);
    },
  });

/** Whether a provider wants a login before it goes on with an offer. */
export const needsLogin = (
  { orders, customer }: Desk,
  { name, needsLogin: wantsLogin }: FiatProvider,
  key: string,
): boolean => !!wantsLogin && (customer(key).logins.get(name) ?? 0) < (orders.manners.logins ?? 1);
