/*
 * Plays the voucher provider in three steps: a quote sends the buyer to the shop's page, a trade
 * turns the checkout that the page posted into an order with a deposit address, and a confirm
 * marks that order as done. The desk's orders carry the state between the last two, found again by
 * payment id and the caller's key.
 */
import { createHash } from 'node:crypto';
import { Refusal } from '../../chain/chain.ts';
import type { Route } from '../service.ts';
import { assetOf, priceOf, writeAmount } from './assets.ts';
import { api, type Desk } from './desk.ts';
import { providerOf, VOUCHER_PROVIDER } from './providers.ts';
import { SHOP_ORIGIN, VOUCHERS } from './startShop.ts';

type Fields<Name extends string> = Record<Name, string>;

export const voucherRoutes = ({ orders }: Desk): Route[] => [
  api('POST', 'sell/voucher/quotes', ({ cryptoCurrency }: Fields<'cryptoCurrency'>) => [
    VOUCHER_PROVIDER.coins.includes(cryptoCurrency)
      ? { siteUrl: `${SHOP_ORIGIN}/?coin=${cryptoCurrency}` }
      : { error: `${cryptoCurrency} is not accepted.` },
  ]),

  api(
    'POST',
    'sell/voucher/trade',
    async ({ exchange, cryptoCurrency, data }: Fields<'exchange' | 'cryptoCurrency' | 'data'>, key) => {
      providerOf([VOUCHER_PROVIDER], exchange);
      // The checkout "Coffee 1b2c" gives "Coffee" and so 15 dollars. Missing data becomes the text
      // "undefined", which no voucher bears, so it is refused before the hash below would throw on
      // it.
      const dollars = VOUCHERS.get(String(data).split(' ')[0]!);
      if (!dollars) throw new Refusal('The shop knows no such checkout.');
      const asset = assetOf(cryptoCurrency);
      // The id is derived from the whole checkout, so the same checkout gives the same id.
      const { id, deposit } = orders.add({
        id: createHash('sha256').update(data).digest('hex').slice(0, 32),
        kind: 'voucher',
        key,
        status: 'SEND_CRYPTO',
        deposit: await orders.openDeposit(cryptoCurrency, writeAmount(dollars / priceOf(asset), asset)),
      });
      const { ticker, amount, address } = deposit!;
      return {
        paymentId: id,
        exchange,
        status: 'SEND_CRYPTO',
        cryptoAmount: amount,
        cryptoCurrency: ticker,
        destinationAddress: address,
      };
    },
  ),

  api('POST', 'sell/voucher/confirm', (trade: Fields<'paymentId'>, key) => {
    orders.get(trade.paymentId, key).status = 'SUCCESS';
    return { ...trade, status: 'SUCCESS' };
  }),
];
