/*
 * Sets up the partner's state on each start and returns its routes together with the acts that
 * steer them. Orders, swaps and customers live in memory, and the route builders get them through
 * `desk`, so routes and acts work on the same objects. Customers are told apart by the API key.
 */
import { createHash } from 'node:crypto';
import { toUnits } from '../../chain/units.ts';
import { escapeHtml, renderPage } from '../renderPage.ts';
import type { Service } from '../service.ts';
import { assetOf } from './assets.ts';
import { buyRoutes } from './buyRoutes.ts';
import type { PartnerOrder } from './controlPartner.ts';
import { api, type Customer, type Desk } from './desk.ts';
import { exchangeRoutes } from './exchangeRoutes.ts';
import { imageRoutes } from './imageRoutes.ts';
import { type Manners, withManners } from './manners.ts';
import { type Order, Orders } from './Orders.ts';
import { Pages } from './Pages.ts';
import { BUY_PROVIDERS, COUNTRY, SELL_PROVIDERS } from './providers.ts';
import { Swaps } from './Swaps.ts';
import { exampleBankAccount, sellRoutes } from './sellRoutes.ts';
import { startShop } from './startShop.ts';
import { voucherRoutes } from './voucherRoutes.ts';

/** The trade partner with its providers' pages and the voucher shop. It pays and is paid on the local chains. */
export const partner: Service = {
  hosts: ['exchange.swapry.example', 'staging-exchange.swapry.example'],
  start: async ({ chains, url }) => {
    const orders = new Orders(chains);
    const swaps = new Swaps(orders);
    const customers = new Map<string, Customer>();
    // A key that hasn't been seen yet gets an empty record, which is kept: later calls return the
    // same object, so logins and bank accounts added to it last.
    const customer = (key: string) => {
      if (!customers.has(key)) customers.set(key, { logins: new Map(), bankAccounts: [] });
      return customers.get(key)!;
    };
    const desk: Desk = { url, orders, pages: new Pages(url), customer };
    const browserArguments = await startShop();

    // Payments are read from the chain at each call. Their amounts become text, and an order
    // without a deposit has an empty list.
    const describe = async (order: Order): Promise<PartnerOrder> => {
      const payments = order.deposit ? await orders.paymentsTo(order.deposit) : [];
      return { ...order, payments: payments.map(({ txid, amount }) => ({ txid, amount: String(amount) })) };
    };

    // Manners apply to the API routes but not to pictures and pages. They are passed as a function
    // because `behave` replaces the object later.
    return {
      routes: [
        ...withManners(
          [
            api('GET', 'info/country(?:/(\\w+))?', (_body, _key, [country = COUNTRY]) => ({ country })),
            ...buyRoutes(desk),
            ...sellRoutes(desk),
            ...voucherRoutes(desk),
            ...exchangeRoutes(desk, swaps),
          ],
          () => orders.manners,
        ),
        ...imageRoutes,
        ...desk.pages.routes,
        [
          'GET',
          /^\/partner\/(status|support)\/(.+)$/,
          ({ params: [page, id = ''] }) => {
            const text = `${id}: ${orders.all.get(id)?.status ?? 'no such trade'}`;
            return page === 'status'
              ? renderPage('Swapry', 'Your trade', `<p>${escapeHtml(text)}</p>`)
              : renderPage('Swapry', 'Support', '<p>Here a real provider would help you.</p>');
          },
        ],
      ],
      acts: {
        orders: () => Promise.all([...orders.all.values()].map(describe)),
        setStatus: ({ id, status, error }: Order) => {
          // An unknown id becomes a bare order, so a status can be set before the trade exists.
          const order = orders.all.get(id) ?? orders.add({ id, status });
          // Dropping `next` holds the order at this status, and a call without `error` clears an
          // earlier one.
          return orders.setStatus(Object.assign(order, { error, next: undefined }), status);
        },
        behave: (manners: Manners) => {
          orders.manners = manners;
        },
        register: (descriptor: string) => {
          // The API key is this same hash of the descriptor, so the account finds its record when
          // it calls.
          const { logins, bankAccounts } = customer(createHash('sha256').update(descriptor).digest('hex'));
          for (const { name } of [...BUY_PROVIDERS, ...SELL_PROVIDERS]) logins.set(name, 1);
          // A new customer gets one unverified and one verified account; a sale accepts just the
          // latter. Calling again adds two more.
          for (const verified of [false, true])
            bankAccounts.push({ ...exampleBankAccount(bankAccounts.length), verified });
        },
        allow: ({ address, ticker, amount }) =>
          swaps.allow(address, ticker, toUnits(amount, assetOf(ticker).decimals)),
        browserArguments: () => browserArguments,
      },
    };
  },
};
