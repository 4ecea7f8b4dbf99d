/*
 * Lists the exchange offers by kind, with DEX offers first, then fixed and floating rates, and
 * leaves out kinds that have no offers. For a DEX offer it works out the network fees from the gas
 * estimates and the fee rate in the wallet state. An offer whose amount doesn't fit into the
 * balance beside those fees is shown with an obstacle, which keeps the card's button disabled. The
 * same kept fee feeds the line beside each heading.
 */
import { cx, H3 } from '@orvel/components';
import { Translation } from '@orvel/content';
import { Fragment } from 'react';
import { FiatValue } from '../../../components/common/FiatValue.tsx';
import { FormattedCryptoAmount } from '../../../components/common/FormattedCryptoAmount.tsx';
import { QuestionTooltip } from '../../../components/common/QuestionTooltip.tsx';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { ExchangeTrade } from '../../../state/wallet/partnerRecords.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { Decimal } from '../../../utils/amount/Decimal.ts';
import { formatNetworkAmount } from '../../../utils/amount/formatNetworkAmount.ts';
import { SWAP_GAS_FACTOR } from '../../../utils/trade/preparePayment.ts';
import { formatCryptoAmount, getSides } from '../../../utils/trade/tradeAmounts.ts';
import { isSameCode } from '../../../utils/trade/tradeAssets.ts';
import { GWEI_DECIMALS } from '../../../utils/transaction/ethereumFields.ts';
import { useProvider } from '../frame/partnerInfo.tsx';
import shared from '../trade.module.css';
import { Fact, OfferCard } from './OfferCard.tsx';
import { CoinmarketRefreshTime, OfferLists, OffersHeading } from './OffersPage.tsx';
import styles from './offers.module.css';
import type { Offers } from './useOffers.ts';

/** In the order in which they are shown, each with its place among the lists. */
const KINDS = [
  { index: 2, title: 'TR_EXCHANGE_DEX_OFFERS', info: 'TR_EXCHANGE_DEX_OFFERS_INFO', isDex: true },
  { index: 0, title: 'TR_EXCHANGE_FIXED_OFFERS', info: 'TR_EXCHANGE_FIXED_OFFERS_INFO', isDex: false },
  { index: 1, title: 'TR_EXCHANGE_FLOAT_OFFERS', info: 'TR_EXCHANGE_FLOAT_OFFERS_INFO', isDex: false },
] as const;

/**
 * May be undefined, as long as no transaction has been composed; the callers then reckon with a
 * fee of 0.
 */
const useKeptFee = () => useSelector(({ wallet }) => wallet.coinmarket.composedTransactionInfo.composed);

/**
 * The amount in fiat, or a dash when there is no value to show.
 */
const worth = (amount: string, symbol: string) => (
  <FiatValue amount={amount} symbol={symbol}>
    {({ value }) => value ?? '–'}
  </FiatValue>
);

const Quote = ({ offers, quote }: { offers: Offers; quote: ExchangeTrade }) => {
  const { provider } = useProvider('exchange', quote.exchange);
  const { formattedBalance, symbol: coin } = offers.account;
  const symbol = coin.toUpperCase();
  const rate = useKeptFee()?.feePerByte;
  // Only DEX offers are charged gas here. For the others, and without a known rate, the price is 0
  // and so are both fees.
  const gasPrice = new Decimal((quote.isDex && rate) || 0);
  // The rate is in gwei and the result in whole coins: 100,000 gas at a rate of 20 is 2,000,000
  // gwei, or 0.002. A missing estimate counts as 0 gas.
  const getFee = (gas = 0) => gasPrice.times(gas).shiftedBy(-GWEI_DECIMALS).toFixed();
  const [approvalFee, swapFee] = [getFee(quote.approvalGasEstimate), getFee(quote.swapGasEstimate)];
  // What can be sent at most. The swap's gas is reserved with a margin, while the fee in the note
  // is the bare estimate, so the two don't add up to the balance.
  const remaining = new Decimal(formattedBalance)
    .minus(approvalFee)
    .minus(getFee((quote.swapGasEstimate ?? 0) * SWAP_GAS_FACTOR));
  // Gas is paid in the account's own coin, so the comparison makes sense only when that coin is
  // also the one sent; a token's amount is in another unit. Sending exactly what remains is
  // allowed. With 0.9975 remaining, an offer for 0.999 is blocked. Where no gas is charged, this
  // compares the amount with the whole balance.
  const lacksFunds = isSameCode(quote.send, symbol) && remaining.lt(quote.sendStringAmount ?? 0);

  return (
    <OfferCard
      offers={offers}
      quote={quote}
      onTake={() => void offers.takeOffer(quote)}
      obstacle={
        lacksFunds && (
          <Translation
            id="TR_EXCHANGE_DEX_OFFER_NO_FUNDS_FEES"
            values={{ symbol, max: remaining.toFixed() }}
          />
        )
      }
      note={
        approvalFee !== '0' &&
        swapFee !== '0' && (
          <Translation
            id="TR_EXCHANGE_DEX_OFFER_FEE_INFO"
            values={{
              symbol,
              approvalFee: formatCryptoAmount(approvalFee),
              approvalFeeFiat: worth(approvalFee, coin),
              swapFee: formatCryptoAmount(swapFee),
              swapFeeFiat: worth(swapFee, coin),
            }}
          />
        )
      }
    >
      <Fact label="TR_EXCHANGE_KYC" tooltip="TR_EXCHANGE_KYC_INFO">
        {provider?.kycPolicy}
      </Fact>
    </OfferCard>
  );
};

const FeesInfo = ({ isDex, symbol }: { isDex: boolean; symbol: string }) => {
  // The composed fee is in the network's smallest unit and is formatted before it is shown or
  // converted.
  const fee = formatNetworkAmount(useKeptFee()?.fee || '0', symbol);
  const values = {
    feeAmount: <FormattedCryptoAmount value={fee} symbol={symbol} />,
    feeAmountFiat: worth(fee, symbol),
  };
  return (
    <div className={cx(styles.kind, shared.muted)}>
      <Translation id={isDex ? 'TR_EXCHANGE_DEX_FEES_INFO' : 'TR_EXCHANGE_FEES_INFO'} values={values} />
      <QuestionTooltip
        tooltip={isDex ? 'TR_EXCHANGE_DEX_FEES_INFO_TOOLTIP' : 'TR_EXCHANGE_FEES_INCLUDED_INFO'}
      />
    </div>
  );
};

/**
 * The filter on length is what makes the later non-null access to the same list sound. Each
 * quote's key is its exchange, so a list must hold no more than one quote per exchange.
 */
export const ExchangeOfferLists = ({ offers }: { offers: Offers }) => (
  <OfferLists offers={offers}>
    {(lists) => (
      <>
        <OffersHeading sides={getSides('exchange', offers.request)} account={offers.account}>
          <CoinmarketRefreshTime timer={offers.timer} label={TRADE_FLOWS.exchange.texts.refresh} />
        </OffersHeading>
        {KINDS.filter(({ index }) => lists[index]?.length).map(({ index, title, info, isDex }) => (
          <Fragment key={title}>
            <div className={styles.heading}>
              <div className={styles.kind}>
                <H3>
                  <Translation id={title} />
                </H3>
                <QuestionTooltip tooltip={info} />
              </div>
              <FeesInfo isDex={isDex} symbol={offers.account.symbol} />
            </div>
            {lists[index]!.map((quote) => (
              <Quote key={quote.exchange} offers={offers} quote={quote} />
            ))}
          </Fragment>
        ))}
      </>
    )}
  </OfferLists>
);
