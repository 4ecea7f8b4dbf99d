import type { Manners } from './manners.ts';
import type { Order } from './Orders.ts';
import type { TradeForm } from './records.ts';

export interface PartnerOrder extends Omit<Order, 'next'> {
  /** Every payment that reached its deposit address, in the smallest unit: a second one shows here. */
  payments: { txid: string; amount: string }[];
}

/** Requests and faults are the services server's: `services.requests('/api/')`, `services.fault(…)`. */
export interface PartnerControl {
  /** The trades so far, oldest first. */
  orders(): Promise<PartnerOrder[]>;
  /** Holds a trade at a status, also one that the partner has never heard of. SUCCESS pays out. */
  setStatus(id: string, status: string, error?: string): Promise<void>;
  /** From now on it answers so; with nothing, as usual. */
  behave(manners: Manners): Promise<void>;
  /** Logs an account in everywhere and gives it two bank accounts, the second of them verified. */
  register(descriptor: string): Promise<void>;
  /** Sets how many tokens of an address the swap contract may take. */
  allow(address: string, ticker: string, amount: string): Promise<void>;
  /** Sends a provider's page off as a person would, without a browser; gives where that leads. */
  submit(form: Pick<TradeForm, 'fields'>): Promise<string>;
  /** What Chromium needs to reach the voucher shop. */
  browserArguments(): Promise<string[]>;
}

export const controlPartner = (
  url: string,
  act: <Result>(name: string, body?: unknown) => Promise<Result>,
): PartnerControl => ({
  orders: () => act('orders'),
  setStatus: (id, status, error) => act('setStatus', { id, status, error }),
  behave: (manners) => act('behave', manners),
  register: (descriptor) => act('register', descriptor),
  allow: (address, ticker, amount) => act('allow', { address, ticker, amount }),
  submit: async ({ fields }) => {
    const { headers } = await fetch(`${url}/partner/submit/${fields.page}`, {
      method: 'POST',
      redirect: 'manual',
    });
    const location = headers.get('location');
    if (!location) throw new Error('The partner has no such page.');
    return location;
  },
  browserArguments: () => act('browserArguments'),
});
