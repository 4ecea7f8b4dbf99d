/*
 * Works out what each provider would offer for an amount given in either money or coins. The
 * market price in the offer's currency is moved by the fee, and from that price come the other
 * amount and the limits. An amount out of range still gives an offer, with an error and without
 * the worked-out amount.
 */
import { randomUUID } from 'node:crypto';
import { assetOf, priceOf, readAmount, writeAmount } from './assets.ts';
import type { FiatProvider } from './providers.ts';
import type { FiatOffer } from './records.ts';

export interface FiatRequest {
  fiatCurrency: string;
  fiatStringAmount?: string;
  cryptoStringAmount?: string;
  country?: string;
}

/**
 * The routes for buying and selling turn their own field names into this common form.
 */
interface Question extends FiatRequest {
  side: 'buy' | 'sell';
  ticker: string;
  /** The amount of coins is the one that counts. */
  inCrypto: boolean;
  isLoggedIn(provider: string): boolean;
}

/**
 * Added to the provider's own fee: a card at 1.5% costs 3.5% in all.
 */
const CARD_FEE = 0.02;

/** One offer for each provider and payment method, with its amount of coins beside it. */
export function quoteFiat(
  providers: FiatProvider[],
  question: Question,
): [FiatOffer, coins: string | undefined][] {
  const { side, ticker, inCrypto, fiatCurrency: asked, country } = question;
  const amount = readAmount(inCrypto ? question.cryptoStringAmount : question.fiatStringAmount);
  return providers
    .filter(({ coins }) => coins.includes(ticker))
    .flatMap((provider) =>
      provider.methods.map((paymentMethod): [FiatOffer, string | undefined] => {
        const asset = assetOf(ticker);
        const isAlternative = !provider.currencies.includes(asked);
        const fiatCurrency = isAlternative ? provider.currencies[0]! : asked;
        const market = priceOf(asset, fiatCurrency);
        const fee = provider.fee + (paymentMethod === 'creditCard' ? CARD_FEE : 0);
        // The fee goes against the customer on both sides. At a market price of 2000 and a fee of
        // 3.5%, a buyer pays 2070 for a coin and a seller gets 1930.
        const price = market * (side === 'buy' ? 1 + fee : 1 - fee);
        // An amount of money is in the currency asked for and is converted by the ratio of the two
        // prices: at 2000 USD and 1800 EUR for a coin, 100 USD become 90 EUR.
        const fiat = inCrypto ? amount * price : amount * (market / priceOf(asset, asked));
        // The limits are kept in dollars and converted by the same kind of ratio, then rounded to
        // whole units.
        const [minFiat, maxFiat] = provider.limits.map((dollars) =>
          Math.round((dollars * market) / priceOf(asset)),
        ) as [number, number];
        const [minCrypto, maxCrypto] = [minFiat, maxFiat].map((limit) =>
          Number((limit / price).toPrecision(3)),
        ) as [number, number];
        // The amount is compared in the unit in which it was given, which the error names as well.
        const [value, min, max, unit] = inCrypto
          ? [amount, minCrypto, maxCrypto, ticker]
          : [fiat, minFiat, maxFiat, fiatCurrency];
        const error =
          value < min || value > max ? `The amount must be between ${min} and ${max} ${unit}.` : undefined;
        // Amounts that the customer gave are repeated even with an error; calculated ones are left
        // out.
        const workedOut = (text: string) => (error ? undefined : text);
        const offer: FiatOffer = {
          exchange: provider.name,
          quoteId:
            error || (provider.needsLogin && !question.isLoggedIn(provider.name)) ? undefined : randomUUID(),
          orderId: randomUUID(),
          paymentId: randomUUID(),
          paymentMethod,
          fiatCurrency,
          fiatStringAmount:
            inCrypto || isAlternative ? workedOut(fiat.toFixed(2)) : question.fiatStringAmount,
          country,
          minFiat,
          maxFiat,
          minCrypto,
          maxCrypto,
          error,
          tags: isAlternative ? ['alternativeCurrency'] : undefined,
          infoNote: provider.infoNote,
        };
        // The money is divided by the price with the fee, so the fee is already taken out of these
        // coins.
        return [offer, inCrypto ? question.cryptoStringAmount : workedOut(writeAmount(fiat / price, asset))];
      }),
    );
}
