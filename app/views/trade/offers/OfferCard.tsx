/*
 * Draws one offer as a card with its amount, a row of facts, a button and a line for a problem or
 * a note. It serves all trade types, taking its texts from the flow table and the additional facts
 * from its children. A quote that doesn't fit the request and an obstacle named by the caller have
 * the same effect: the reason is shown and the offer can't be taken.
 */
import { Button, Card, cx, Icon } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { QuestionTooltip } from '../../../components/common/QuestionTooltip.tsx';
import type { TradeData } from '../../../state/wallet/partnerRecords.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { isQuoteInvalid } from '../../../utils/trade/quotes.ts';
import { getAskedSide, getRange, getSides } from '../../../utils/trade/tradeAmounts.ts';
import { FormattedTradeAmount } from '../frame/FormattedTradeAmount.tsx';
import { CoinmarketProviderInfo } from '../frame/partnerInfo.tsx';
import shared from '../trade.module.css';
import styles from './offers.module.css';
import type { Offers } from './useOffers.ts';

interface Props {
  offers: Offers;
  quote: TradeData;
  /**
   * Called by the button, which is disabled while there is a problem or another call is in
   * progress.
   */
  onTake(): void;
  buttonLabel?: MessageId;
  /** Why the account can't take an offer that is valid. */
  obstacle?: ReactNode;
  /**
   * Left undefined, it falls back to the quote's own note. False isn't undefined, so a caller that
   * passes it gets no note at all.
   */
  note?: ReactNode;
  /** The columns after the provider's. */
  children: ReactNode;
}

export const Fact = ({
  label,
  tooltip,
  children,
}: {
  label: MessageId;
  tooltip?: MessageId;
  children: ReactNode;
}) => (
  <div className={styles.fact}>
    <div className={shared.caption}>
      <Translation id={label} />
      {tooltip && <QuestionTooltip tooltip={tooltip} />}
    </div>
    {children}
  </div>
);

/**
 * Says why a quote doesn't fit. A minimum is looked at first, so it wins if both limits are given.
 * Without limits the partner's own error text is used, and a general mismatch message if there is
 * none.
 */
const QuoteError = ({ offers: { type, request }, quote }: Pick<Props, 'offers' | 'quote'>) => {
  const { amount, currency, isFiat, min, max } = getRange(type, request, quote);
  // The default turns a missing limit into an empty amount, as the values for both limits are
  // built before it is known which one applies.
  const format = (value: string | number = '') => (
    <FormattedTradeAmount amount={String(value)} isFiat={isFiat} />
  );
  const values = { amount: format(amount), currency, min: format(min), max: format(max) };
  if (min)
    return (
      <Translation
        id={isFiat ? 'TR_OFFER_ERROR_MINIMUM_FIAT' : 'TR_OFFER_ERROR_MINIMUM_CRYPTO'}
        values={values}
      />
    );
  if (max)
    return (
      <Translation
        id={isFiat ? 'TR_OFFER_ERROR_MAXIMUM_FIAT' : 'TR_OFFER_ERROR_MAXIMUM_CRYPTO'}
        values={values}
      />
    );
  return quote.error || <Translation id="TR_OFFER_ERROR_MISMATCH" />;
};

export const OfferCard = ({
  offers,
  quote,
  onTake,
  buttonLabel,
  obstacle,
  note = quote.infoNote,
  children,
}: Props) => {
  const { type, request, callInProgress } = offers;
  const { texts } = TRADE_FLOWS[type];
  const isInvalid = isQuoteInvalid(type, request, quote);
  // The side that the user didn't enter, as this is where offers differ. If 0.01 BTC to send was
  // asked for, the card shows what would be received, say 0.2 ETH.
  const offered = getSides(type, quote)[getAskedSide(request) === 'from' ? 'to' : 'from'];
  // A mismatch with the request takes precedence over the caller's obstacle. Either one also
  // displaces the note, as there is a single line for both.
  const problem = isInvalid ? <QuoteError offers={offers} quote={quote} /> : obstacle;

  return (
    <Card noPadding data-test={`@trade/offer/${quote.exchange}`}>
      <div className={styles.offer}>
        <div className={styles.amount}>{isInvalid ? 'N/A' : <FormattedTradeAmount {...offered} />}</div>
        <div className={styles.facts}>
          <Fact label={texts.provider}>
            <CoinmarketProviderInfo type={type} exchange={quote.exchange} />
          </Fact>
          {children}
        </div>
        <Button isDisabled={!!problem || callInProgress} onClick={onTake}>
          <Translation id={buttonLabel ?? texts.takeOffer} />
        </Button>
      </div>
      {(problem || note) && (
        <div className={cx(styles.note, !!problem && styles.problem)}>
          {problem && <Icon icon="CROSS" size={14} color="currentColor" />}
          <span>{problem || note}</span>
        </div>
      )}
    </Card>
  );
};
