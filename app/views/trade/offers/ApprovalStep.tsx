/*
 * Carries a token swap from the partner's request for an approval to the point where the swap
 * itself can be sent. The trade's status decides what is shown: the approval choices and a pay
 * button, a waiting notice, a button on to the swap, or an error. Choosing another approval goes
 * through onChange, so the trade comes back changed through the props and no copy of the choice is
 * held here. While an approval is pending, a polling effect asks for its state and hands the
 * outcome to onApproved or, on failure, stores it in the selected quote.
 */
import { Button, cx, Loader, RadioButton, Truncate } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import { useEffect, useEffectEvent } from 'react';
import { watchApproval } from '../../../actions/trade/exchangeActions.ts';
import { gotoTradePage } from '../../../actions/trade/tradeActions.ts';
import { Monospace } from '../../../components/common/Monospace.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { DexApprovalType, ExchangeTrade } from '../../../state/wallet/partnerRecords.ts';
import { Decimal } from '../../../utils/amount/Decimal.ts';
import { isApproval } from '../../../utils/trade/preparePayment.ts';
import { isSameCode } from '../../../utils/trade/tradeAssets.ts';
import { useProvider } from '../frame/partnerInfo.tsx';
import shared from '../trade.module.css';
import { PayButton, SendFrom } from './paying.tsx';
import { Field, Lines, StepFooter } from './SelectedOffer.tsx';
import styles from './steps.module.css';
import type { Offers } from './useOffers.ts';

const WATCH_INTERVAL = 15_000;

interface Props {
  offers: Offers;
  trade: ExchangeTrade;
  /**
   * Sends the trade to the partner with these changes. ExchangeOffers resolves it to false when no
   * answer came, and the trade then stays as it was.
   */
  onChange(changes: ExchangeTrade): Promise<boolean>;
  /** With changes, the partner has yet to prepare the swap. */
  onApproved(changes?: ExchangeTrade): unknown;
}

/** Without a type: no new approval. */
type Choice = [type: DexApprovalType | undefined, title: MessageId, note: MessageId];

const NEW_APPROVALS: Choice[] = [
  ['MINIMAL', 'TR_EXCHANGE_APPROVAL_VALUE_MINIMAL', 'TR_EXCHANGE_APPROVAL_VALUE_MINIMAL_INFO'],
  ['INFINITE', 'TR_EXCHANGE_APPROVAL_VALUE_INFINITE', 'TR_EXCHANGE_APPROVAL_VALUE_INFINITE_INFO'],
];
const REVOCATION: Choice = [
  'ZERO',
  'TR_EXCHANGE_APPROVAL_VALUE_ZERO',
  'TR_EXCHANGE_APPROVAL_VALUE_ZERO_INFO',
];

/**
 * With APPROVAL_REQ and a preapproved amount of 5 a token gets three choices: minimal, infinite
 * and zero. With no preapproved amount it gets two, as the missing value counts as 0 and there is
 * nothing to revoke. Under CONFIRM the first entry has no type and just means going on. Other
 * statuses give an empty list, which hides the whole field.
 */
const getChoices = (trade: ExchangeTrade, isToken: boolean): Choice[] => {
  const revocation = isToken && new Decimal(trade.preapprovedStringAmount ?? 0).gt(0) ? [REVOCATION] : [];
  if (trade.status === 'APPROVAL_REQ') return [...NEW_APPROVALS, ...revocation];
  if (trade.status !== 'CONFIRM') return [];
  // A hash means that an approval was sent for this trade; without one, the allowance was there
  // before.
  const approved = trade.approvalSendTxHash
    ? 'TR_EXCHANGE_APPROVAL_SUCCESS'
    : 'TR_EXCHANGE_APPROVAL_PREAPPROVED';
  return [
    [undefined, isToken ? approved : 'TR_EXCHANGE_APPROVAL_NOT_REQUIRED', 'TR_EXCHANGE_APPROVAL_PROCEED'],
    ...revocation,
  ];
};

/** Follows an approval until it is mined. The trade stays pending until the partner has prepared what follows. */
const useApprovalWatch = ({ offers, trade, onApproved }: Props) => {
  const actions = useActions({ watchApproval });
  const isPending = trade.status === 'APPROVAL_PENDING';
  // Effect events see the props of the latest render, so the effect below can depend on isPending
  // alone. With the trade as a dependency, each new trade object would restart the polling and its
  // counter.
  const ask = useEffectEvent((counter: number) => actions.watchApproval(offers.account, trade, counter));
  // An error ends the matter here, without asking the partner again. Any other outcome goes back
  // through onApproved, with the approval type cleared so that the partner prepares the swap and
  // not one more approval.
  const apply = useEffectEvent((status: string, error?: string) =>
    status === 'ERROR'
      ? offers.setSelectedQuote({ ...trade, status, error })
      : onApproved({ status, error, approvalType: undefined }),
  );

  useEffect(() => {
    if (!isPending) return;
    let timer: ReturnType<typeof setTimeout>;
    // Tells a running request that its answer has come too late. Clearing the timer isn't enough,
    // because during a request no timer is set.
    let isWatching = true;
    const watch = async (counter: number) => {
      const { status, error } = await ask(counter);
      // Awaited, so that the next round can't start while the partner is still preparing the swap.
      // If that yields no answer, the trade is still pending and the following round tries again.
      if (isWatching && status && status !== 'APPROVAL_PENDING') await apply(status, error);
      // Setting the timer only after the answer keeps requests from overlapping: round 0 runs at
      // once, round 1 starts 15 seconds after round 0 has finished.
      if (isWatching) timer = setTimeout(watch, WATCH_INTERVAL, counter + 1);
    };
    void watch(0);
    return () => {
      isWatching = false;
      clearTimeout(timer);
    };
  }, [isPending]);
};

export const CallData = ({ label, data }: { label: MessageId; data?: string }) => (
  <Field label={label}>
    <Truncate>
      <Monospace>{data}</Monospace>
    </Truncate>
  </Field>
);

/** Lets a swap's contract take the token. What is chosen here is always what the partner has last prepared. */
export const ApprovalStep = (props: Props) => {
  useApprovalWatch(props);
  const { offers, trade, onChange, onApproved } = props;
  const { account, callInProgress } = offers;
  const { status, approvalType, approvalSendTxHash, dexTx, send, sendStringAmount } = trade;
  const actions = useActions({ gotoTradePage });
  // The choices ignore clicks during a payment, so the approval being paid isn't replaced by one
  // prepared for another type.
  const isPaying = useSelector(({ wallet }) => wallet.coinmarket.isPaying);
  const { providerName } = useProvider('exchange', trade.exchange);

  const values = { value: trade.approvalStringAmount ?? sendStringAmount, send, provider: providerName };
  const choices = getChoices(trade, !isSameCode(send, account.symbol));
  const needsSigning = choices.length > 0 && isApproval(trade);
  // A confirmed trade may still carry an approval to sign, such as a revocation chosen under
  // CONFIRM, so the status alone doesn't open the way to the swap. The button shown when ready
  // passes changes only if the trade still has an approval type; without one the parent moves on
  // and the partner isn't asked.
  const isReady = status === 'CONFIRM' && !needsSigning;
  // Undefined matches the typeless first entry under CONFIRM. While there is something to sign, a
  // trade without a type counts as MINIMAL.
  const chosen = needsSigning ? (approvalType ?? 'MINIMAL') : undefined;

  return (
    <>
      <SendFrom type="exchange" offers={offers} />
      <Field
        label={
          <Translation
            id={isReady ? 'TR_EXCHANGE_SWAP_SEND_TO' : 'TR_EXCHANGE_APPROVAL_SEND_TO'}
            values={values}
          />
        }
      >
        <Monospace>{dexTx?.to}</Monospace>
      </Field>
      {approvalSendTxHash && (
        <Field label="TR_EXCHANGE_APPROVAL_TXID">
          <Monospace>{approvalSendTxHash}</Monospace>
        </Field>
      )}
      {status === 'APPROVAL_PENDING' && (
        <div className={cx(shared.row, shared.muted, styles.box)} role="status">
          <Loader size={20} />
          <Translation id="TR_EXCHANGE_APPROVAL_CONFIRMING" />
        </div>
      )}
      {choices.length > 0 && (
        <Field label="TR_EXCHANGE_APPROVAL_VALUE">
          {choices.map(([type, title, note]) => (
            <RadioButton
              key={title}
              className={styles.choice}
              isChecked={type === chosen}
              onClick={() => type !== chosen && !isPaying && void onChange({ approvalType: type })}
            >
              <Lines title={<Translation id={title} values={values} />}>
                <Translation id={note} values={values} />
              </Lines>
            </RadioButton>
          ))}
        </Field>
      )}
      {needsSigning && (
        <>
          <CallData label="TR_EXCHANGE_APPROVAL_DATA" data={dexTx?.data} />
          <PayButton type="exchange" offers={offers} />
        </>
      )}
      {isReady && (
        <StepFooter>
          <Button
            isLoading={callInProgress}
            onClick={() => void onApproved(approvalType && { approvalType: undefined })}
          >
            <Translation id="TR_EXCHANGE_APPROVAL_TO_SWAP_BUTTON" />
          </Button>
        </StepFooter>
      )}
      {status === 'ERROR' && (
        <StepFooter>
          <span className={styles.bad} role="alert">
            <Translation id="TR_EXCHANGE_APPROVAL_FAILED" />
          </span>
          <Button onClick={() => void actions.gotoTradePage('exchange', 'form', account)}>
            <Translation id="TR_EXCHANGE_DETAIL_ERROR_BUTTON" />
          </Button>
        </StepFooter>
      )}
    </>
  );
};
