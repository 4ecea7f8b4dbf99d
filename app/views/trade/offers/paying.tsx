/*
 * Renders the last step of a sale or an exchange: the account that pays, the provider's address,
 * the amount, and the button that sends the payment. The pieces share one `offers` object, whose
 * selected quote supplies both what is shown and what is paid. A payment that succeeds writes its
 * result back as the selected quote, so the fields and the paid check are then worked out from the
 * updated trade.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { payTrade } from '../../../actions/trade/payTrade.ts';
import { Monospace } from '../../../components/common/Monospace.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useDevice } from '../../../hooks/useDevice.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { getSides } from '../../../utils/trade/tradeAmounts.ts';
import { selectIsPaid } from '../../../utils/trade/tradeSelectors.ts';
import { useProvider } from '../frame/partnerInfo.tsx';
import { AccountName } from '../frame/TradeSummary.tsx';
import { Field, StepFooter } from './SelectedOffer.tsx';
import type { Offers } from './useOffers.ts';

interface Props {
  type: 'sell' | 'exchange';
  offers: Offers;
}

/** Held while a payment runs, and for good once the trade is paid. */
export const PayButton = ({ type, offers, isDisabled }: Props & { isDisabled?: boolean }) => {
  // The quote may be undefined; the empty object lets the selector and the payment read from
  // `trade` without a guard.
  const { account, selectedQuote: trade = {}, setSelectedQuote, callInProgress } = offers;
  const actions = useActions({ payTrade });
  const { device, isLocked } = useDevice();
  // This flag lives in the store, so a button mounted while a payment is already running shows the
  // loading state too.
  const isPaying = useSelector(({ wallet }) => wallet.coinmarket.isPaying);
  const isPaid = useSelector((state) => selectIsPaid(state, type, trade));
  const pay = async () => {
    const sent = await actions.payTrade({ type, trade, account });
    // A falsy result leaves the selected quote as it was, and the same trade stays on the screen.
    if (sent) setSelectedQuote(sent);
  };

  return (
    <StepFooter>
      <Button
        data-test="@trade/pay"
        isLoading={isPaying || callInProgress}
        isDisabled={isDisabled || isPaid || isLocked() || !device?.available}
        onClick={() => void pay()}
      >
        <Translation id={TRADE_FLOWS[type].texts.send} />
      </Button>
    </StepFooter>
  );
};

export const SendFrom = ({ type, offers }: Props) => (
  <Field label={TRADE_FLOWS[type].texts.sendFrom}>
    <AccountName account={offers.account} />
  </Field>
);

/** The last step of a trade that is paid to the provider's address. */
export const SendTransaction = ({ type, offers }: Props) => {
  const { account, selectedQuote: trade = {} } = offers;
  const { providerName } = useProvider(type, trade.exchange);
  // Either part can be missing; the amount field then shows a blank in its place instead of the
  // word "undefined".
  const { amount, currency } = getSides(type, trade).from;
  return (
    <>
      <SendFrom type={type} offers={offers} />
      <Field label={<Translation id={TRADE_FLOWS[type].texts.sendTo} values={{ providerName }} />}>
        <Monospace>{type === 'sell' ? trade.destinationAddress : trade.sendAddress}</Monospace>
      </Field>
      {account.networkType === 'ripple' && trade.partnerPaymentExtraId && (
        <Field label="DESTINATION_TAG">
          <Monospace>{trade.partnerPaymentExtraId}</Monospace>
        </Field>
      )}
      <Field label="AMOUNT">{`${amount ?? ''} ${currency ?? ''}`}</Field>
      <PayButton type={type} offers={offers} />
    </>
  );
};
