/*
 * Renders the offers for buying and selling, which differ in their texts and in the bank account
 * that a sale needs. The first list holds offers in the asked currency, the second those in
 * another, under a heading of its own. The side on which the user entered an amount decides which
 * amount the headings show. Taking an offer is left to the caller through onTake.
 */
import { Card, cx } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { TradeData } from '../../../state/wallet/partnerRecords.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { needToRegisterOrVerifyBankAccount } from '../../../utils/trade/quotes.ts';
import { getAskedSide, getSides } from '../../../utils/trade/tradeAmounts.ts';
import { FormattedTradeAmount } from '../frame/FormattedTradeAmount.tsx';
import { CoinmarketPaymentType } from '../frame/partnerInfo.tsx';
import shared from '../trade.module.css';
import { Fact, OfferCard } from './OfferCard.tsx';
import { CoinmarketRefreshTime, OfferLists, OffersHeading } from './OffersPage.tsx';
import styles from './offers.module.css';
import type { Offers } from './useOffers.ts';

interface Props {
  type: 'buy' | 'sell';
  offers: Offers;
  onTake(quote: TradeData): void;
}

/** The offers to buy or to sell: in the asked currency, then in another. */
export const FiatOfferLists = ({ type, offers, onTake }: Props) => {
  const { texts } = TRADE_FLOWS[type];
  const side = getAskedSide(offers.request);
  const asked = getSides(type, offers.request);
  // Keeps the amount on the asked side and blanks the other one, which differs from offer to offer
  // and is shown on the cards. The second heading is built from the first alternative alone, so it
  // fits only if all alternatives share that currency.
  const getHeading = (data: TradeData) => {
    const { from, to } = getSides(type, data);
    const other = side === 'from' ? { to: { ...to, amount: '' } } : { from: { ...from, amount: '' } };
    return { from, to, ...other };
  };

  // One provider can appear with several payment methods or currencies, so the key joins all three
  // to stay unique.
  const showOffer = (quote: TradeData) => {
    // True for a sale when no bank account is verified; a quote without any list of accounts
    // counts the same. A purchase never needs one. The provider's own note is then appended to the
    // bank note and not replaced by it.
    const needsBank = type === 'sell' && !quote.bankAccounts?.some(({ verified }) => verified);
    const bankNote = needsBank && <Translation id="TR_SELL_BANK_ACCOUNT_VERIFICATION_INFO" />;
    return (
      <OfferCard
        key={[quote.exchange, quote.paymentMethod, quote.fiatCurrency].join('-')}
        offers={offers}
        quote={quote}
        buttonLabel={
          type === 'sell' && needToRegisterOrVerifyBankAccount(quote) ? 'TR_SELL_REGISTER' : undefined
        }
        note={
          bankNote ? (
            <>
              {bankNote}
              {quote.infoNote && ` • ${quote.infoNote}`}
            </>
          ) : (
            quote.infoNote
          )
        }
        onTake={() => onTake(quote)}
      >
        <Fact label={texts.paidBy}>
          <CoinmarketPaymentType method={quote.paymentMethod} />
        </Fact>
        <Fact label={texts.fees} tooltip="TR_OFFER_FEE_INFO">
          <Translation id={texts.feesIncluded} />
        </Fact>
      </OfferCard>
    );
  };

  // Either list may be missing and is then treated as empty. An empty first list shows a notice,
  // an empty second one shows nothing. When the asked amount is fiat, it is repeated beside the
  // second heading as an approximation, since the alternatives are in another currency.
  return (
    <OfferLists offers={offers}>
      {([quotes = [], alternatives = []]) => (
        <>
          <OffersHeading sides={getHeading(offers.request)} account={offers.account}>
            <CoinmarketRefreshTime timer={offers.timer} label={texts.refresh} />
          </OffersHeading>
          {quotes.map(showOffer)}
          {!quotes.length && (
            <Card className={shared.muted}>
              <Translation id={texts.noOffers} />
            </Card>
          )}
          {alternatives[0] && (
            <>
              <div className={cx(shared.muted, styles.divider)}>
                <span>
                  <Translation id={texts.otherOffers} /> {alternatives[0].fiatCurrency?.toUpperCase()}
                </span>
              </div>
              <OffersHeading sides={getHeading(alternatives[0])} account={offers.account}>
                {asked[side].isFiat && (
                  <span className={shared.muted}>
                    ≈ <FormattedTradeAmount {...asked[side]} />
                  </span>
                )}
              </OffersHeading>
              {alternatives.map(showOffer)}
            </>
          )}
        </>
      )}
    </OfferLists>
  );
};
