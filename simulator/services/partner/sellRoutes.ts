/*
 * Offers sales of coins for money and carries them out. A quote is kept under its `quoteId`; the
 * trade route finds it again, asks for a login or a bank account if one is missing, and then opens
 * a deposit address. From there the chain decides: polls report SUCCESS once the deposit is mined
 * in full.
 */
import { randomUUID } from 'node:crypto';
import { Refusal } from '../../chain/chain.ts';
import type { Route } from '../service.ts';
import { api, type Desk, fiatTradeRoute, needsLogin, openLogin, recall, watchRoute } from './desk.ts';
import { COUNTRY, describeProvider, providerOf, SELL_PROVIDERS, VOUCHER_PROVIDER } from './providers.ts';
import { type FiatRequest, quoteFiat } from './quoteFiat.ts';
import type { SellTrade } from './records.ts';
import { SHOP_ORIGIN } from './startShop.ts';

type QuoteRequest = FiatRequest & Pick<SellTrade, 'amountInCrypto' | 'cryptoCurrency'>;

/**
 * The last two digits count up from 78, so index 0 ends in 78 and index 1 in 79. The cut to two
 * digits keeps the length: index 22 gives 00.
 */
export const exampleBankAccount = (index: number) => ({
  holder: 'Robin Example',
  bankAccount: `DE001234567890123456${String(78 + index).slice(-2)}`,
});

export function sellRoutes(desk: Desk): Route[] {
  const { url, orders, pages, customer } = desk;
  // The offers as they were made, so that a trade can rest on them and not on what the request
  // says.
  const offers = new Map<string, SellTrade>();

  return [
    api('GET', 'sell/list', () => ({
      country: COUNTRY,
      providers: [
        ...SELL_PROVIDERS.map((provider) => ({
          ...describeProvider(provider, url, 'orderId'),
          type: 'Fiat',
          tradedFiatCurrencies: provider.currencies,
          tradedCoins: provider.coins,
        })),
        {
          ...describeProvider(VOUCHER_PROVIDER, url, 'orderId'),
          type: 'Voucher',
          voucherSiteOrigin: SHOP_ORIGIN,
          tradedCoins: VOUCHER_PROVIDER.coins,
        },
      ],
    })),

    api('POST', 'sell/fiat/quotes', ({ amountInCrypto, cryptoCurrency, ...request }: QuoteRequest, key) => {
      const { logins, bankAccounts } = customer(key);
      const isLoggedIn = (provider: string) => logins.has(provider);
      const question = {
        ...request,
        side: 'sell',
        ticker: cryptoCurrency,
        inCrypto: amountInCrypto,
        isLoggedIn,
      } as const;
      return quoteFiat(SELL_PROVIDERS, question).map(([offer, cryptoStringAmount]) => {
        // `bankAccounts` is the customer's own array and not a copy, so an account added later
        // also appears in a kept offer.
        const quote = {
          ...offer,
          amountInCrypto,
          cryptoCurrency,
          cryptoStringAmount,
          bankAccounts: offer.quoteId ? bankAccounts : undefined,
        };
        if (quote.quoteId) offers.set(quote.quoteId, quote);
        return quote;
      });
    }),

    fiatTradeRoute<SellTrade>('sell/fiat', async ({ trade, returnUrl }, key) => {
      const provider = providerOf(SELL_PROVIDERS, trade.exchange);
      // This stands before `recall`, which needs an id. An offer without one leads to the login
      // form as well.
      if (!trade.quoteId || needsLogin(desk, provider, key))
        return [{ ...trade, status: 'LOGIN_REQUEST' }, openLogin(desk, provider, key, returnUrl)];
      const offer = recall(offers, trade.quoteId);
      const { bankAccounts } = customer(key);
      // The account is looked up in the customer's record by its number, and must be verified
      // there. Without a choice nothing matches, and the form follows.
      const bankAccount = bankAccounts.find(
        (other) => other.verified && other.bankAccount === trade.bankAccount?.bankAccount,
      );
      if (!bankAccount) {
        const example = exampleBankAccount(bankAccounts.length);
        const form = pages.open({
          provider,
          returnUrl,
          title: 'Add a bank account',
          inputs: { Holder: example.holder, IBAN: example.bankAccount },
          button: 'Add and verify',
          // Submitting only adds the account. The wallet must send the trade again with that
          // account chosen.
          submit: ({ Holder, IBAN }) =>
            bankAccounts.push({ holder: Holder!, bankAccount: IBAN!, verified: true }),
        });
        return [{ ...trade, status: 'SITE_ACTION_REQUEST' }, form];
      }
      const { orderId = randomUUID(), paymentId } = trade;
      // The coin and the amount come from the kept offer, so changes in the request don't affect
      // what must be paid.
      const deposit = await orders.openDeposit(offer.cryptoCurrency, offer.cryptoStringAmount!);
      const order = orders.add({
        id: orderId,
        kind: 'sell',
        key,
        status: 'PENDING',
        deposit,
        // Run when the trade is polled: until the deposit is mined it returns the present status,
        // which changes nothing.
        next: async () => ((await orders.progressOf(deposit)) === 'mined' ? 'SUCCESS' : order.status),
      });
      return [
        {
          ...offer,
          orderId,
          paymentId,
          bankAccount,
          status: order.status,
          destinationAddress: order.deposit?.address,
        },
      ];
    }),

    api('POST', 'sell/fiat/confirm', (trade: SellTrade, key) => {
      // The hash must be present, but the payment itself is found by its deposit address.
      // Confirming just reads the status.
      if (!trade.txid) throw new Refusal('"txid" is missing.');
      return { ...trade, status: orders.get(trade.orderId, key).status };
    }),
    watchRoute(desk, 'sell/fiat', 'orderId'),
  ];
}
