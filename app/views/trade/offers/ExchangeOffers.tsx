/*
 * Leads an exchange from the list of offers through the receiving address and, for a DEX, the
 * approval to the sending of the payment. Each step hands its changes to one function, which sends
 * the whole trade to the partner, stores the answer as the selected quote and picks the next step
 * from its status. Trades that need no further step here are kept as orders and opened on their
 * detail page. An order that is already open skips the address step and resumes at the payment.
 */
import { useState } from 'react';
import { confirmTrade } from '../../../actions/trade/exchangeActions.ts';
import { keepOrder } from '../../../actions/trade/openOrders.ts';
import { openTradeDetail, rememberPage } from '../../../actions/trade/tradeActions.ts';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { ExchangeQuoteRequest, ExchangeTrade } from '../../../state/wallet/partnerRecords.ts';
import { getAccountParams } from '../../../utils/trade/tradeAssets.ts';
import { selectOpenOrder } from '../../../utils/trade/tradeSelectors.ts';
import type { Receiver } from '../frame/TradeSummary.tsx';
import { ApprovalStep } from './ApprovalStep.tsx';
import { ExchangeOfferLists } from './ExchangeOfferLists.tsx';
import { OffersPage } from './OffersPage.tsx';
import { SendTransaction } from './paying.tsx';
import { ReceiveStep, useReceiveChoice } from './ReceiveStep.tsx';
import { SelectedOffer } from './SelectedOffer.tsx';
import { SwapStep } from './SwapStep.tsx';
import { type OffersProps, useOffers } from './useOffers.ts';

const STEPS = {
  RECEIVING_ADDRESS: 'TR_EXCHANGE_VERIFY_ADDRESS_STEP',
  SEND_APPROVAL_TRANSACTION: 'TR_EXCHANGE_CREATE_APPROVAL_STEP',
  SEND_TRANSACTION: 'TR_EXCHANGE_CONFIRM_SEND_STEP',
} as const;

type ExchangeStep = keyof typeof STEPS;

/** What follows once the order is open. */
const getPayStep = ({ isDex }: ExchangeTrade): ExchangeStep =>
  isDex ? 'SEND_APPROVAL_TRANSACTION' : 'SEND_TRANSACTION';

const ExchangeOffers = (props: OffersProps<ExchangeQuoteRequest>) => {
  const { account, request } = props;
  const actions = useActions({ confirmTrade, keepOrder, openTradeDetail, rememberPage });
  const order = useSelector((state) => selectOpenOrder(state, 'exchange'));
  const offers = useOffers('exchange', props, order?.data);
  const { selectedQuote: quote, setSelectedQuote, callInProgress, call } = offers;
  // The open order counts only at mounting. A DEX order resumes at the approval, any other at the
  // payment, as its receiver is already settled.
  const [step, setStep] = useState<ExchangeStep>(() =>
    order ? getPayStep(order.data) : 'RECEIVING_ADDRESS',
  );
  const choice = useReceiveChoice(request.receive);
  /** As the partner was told, whatever becomes of the choice. */
  const [receiver, setReceiver] = useState<Receiver | undefined>(
    order && { address: order.data.receiveAddress, extraField: order.data.extraField },
  );
  // The offer as it was before the partner's answers replace the selected quote. SwapStep gets it
  // next to the current trade.
  const [taken, setTaken] = useState(order?.data);
  if (!quote) return <ExchangeOfferLists offers={offers} />;

  /** Sends the trade with these changes. They count only with the partner's answer; without one it stays as it is. */
  const confirm = async (changes: ExchangeTrade, whenReady: ExchangeStep) => {
    // Taken before the request, as the user may leave the page while the partner is answering.
    const isStillHere = actions.rememberPage(account);
    const answer = await call(() => actions.confirmTrade(account, { ...quote, ...changes }));
    if (!answer) return false;
    // Stored whatever the status is, so the step that follows renders with the partner's trade and
    // not with the changes that were sent.
    setSelectedQuote(answer);
    // CONFIRM leads to the step that the caller named: a new approval type stays at the approval,
    // a finished approval goes on to the swap. A DEX trade with a status such as APPROVAL_REQ goes
    // to the approval, whatever the caller wanted.
    if (answer.status === 'CONFIRM') setStep(whenReady);
    else if (answer.isDex && answer.status?.startsWith('APPROVAL_')) setStep('SEND_APPROVAL_TRANSACTION');
    else {
      // The order is kept even if the user has gone elsewhere; only the move to its detail page
      // depends on still being here.
      const key = actions.keepOrder(account, answer);
      if (isStillHere()) await actions.openTradeDetail('exchange', key, getAccountParams(account));
    }
    return true;
  };

  // Without a DEX the approval is left out, which makes two steps instead of three. During the
  // address step the summary takes its receiver from the live choice, and only if that has an
  // account; afterwards it shows what the partner was given.
  const steps = Object.values(STEPS).filter((id) => quote.isDex || id !== STEPS.SEND_APPROVAL_TRANSACTION);
  return (
    <SelectedOffer
      offers={offers}
      steps={steps}
      step={STEPS[step]}
      receiver={step === 'RECEIVING_ADDRESS' ? choice.selected?.account && choice.selected : receiver}
    >
      {step === 'RECEIVING_ADDRESS' && (
        <ReceiveStep
          quote={quote}
          choice={choice}
          isBusy={callInProgress}
          onContinue={(chosen) => {
            // Both are set before the request, while quote is still the offer that was taken. If
            // the partner doesn't answer, the step stays the same and the next attempt overwrites
            // them.
            setReceiver(chosen);
            setTaken(quote);
            const { address: receiveAddress, extraField } = chosen;
            void confirm({ receiveAddress, extraField }, getPayStep(quote));
          }}
        />
      )}
      {step === 'SEND_APPROVAL_TRANSACTION' && (
        <ApprovalStep
          offers={offers}
          trade={quote}
          onChange={(changes) => confirm(changes, step)}
          onApproved={(changes) =>
            changes ? confirm(changes, 'SEND_TRANSACTION') : setStep('SEND_TRANSACTION')
          }
        />
      )}
      {step === 'SEND_TRANSACTION' &&
        (quote.isDex ? (
          <SwapStep
            offers={offers}
            trade={quote}
            taken={taken}
            onChange={(changes) => confirm(changes, step)}
          />
        ) : (
          <SendTransaction type="exchange" offers={offers} />
        ))}
    </SelectedOffer>
  );
};

export const CoinmarketExchangeOffersPage = () => <OffersPage type="exchange" view={ExchangeOffers} />;
