import { Button, H3, Input, P } from '@orvel/components';
import { type ClipboardEvent, type FormEvent, useEffect, useMemo, useState } from 'react';
import { formatAmount, parseAmount } from './amounts.ts';
import type { Composed, PaymentRequest } from './createSession.ts';
import styles from './Panel.module.css';
import type { PanelProps } from './PanelProps.ts';
import { readPaymentLink } from './readPaymentLink.ts';
import { takeFocus } from './takeFocus.ts';

const WRONG_ADDRESS = 'Invalid Regtest output address format';

const ERRORS: Record<string, string> = {
  'NOT-ENOUGH-FUNDS': 'This account doesn’t hold enough for the amount and its fee.',
  [WRONG_ADDRESS]: 'This is no Regtest address. Most of them begin with “bcrt1”.',
};

/** From the form to the sent payment. The device shows once more what it signs. */
export const Pay = ({ account, session, actions, canAct, onClose }: PanelProps) => {
  const [address, setAddress] = useState('');
  const [typed, setTyped] = useState('');
  const [isAll, setIsAll] = useState(false);
  const [answer, setAnswer] = useState<{ request: PaymentRequest; composed: Composed }>();
  const [sent, setSent] = useState<{ txid: string; amount: string }>();
  const request = useMemo(
    (): PaymentRequest => ({ address: address.trim(), amount: isAll ? undefined : parseAmount(typed) }),
    [address, isAll, typed],
  );
  const hasAmount = isAll || request.amount !== undefined;
  const isServerReady = session.server === 'ready';
  const isPaying = session.task === 'pay';

  useEffect(() => {
    // While it is being paid, the payment stays as the device shows it.
    if (isPaying || !isServerReady || !(request.address || hasAmount)) return;
    let isCurrent = true;
    void actions.compose(account, request).then((composed) => {
      if (isCurrent) setAnswer({ request, composed });
    });
    return () => {
      isCurrent = false;
    };
  }, [account, request, hasAmount, isPaying, isServerReady, actions]);

  if (sent)
    return (
      <section>
        <H3 aria-level={2}>Your payment is on its way</H3>
        <P size="small" className={styles.text}>
          You have sent {sent.amount} REGTEST. The next block makes the payment final.
        </P>
        <output className={styles.address}>{sent.txid}</output>
        <div className={styles.buttons}>
          <Button onClick={onClose}>Done</Button>
        </div>
      </section>
    );

  // An answer to what stood here before must never be paid.
  const composed = answer?.request === request ? answer.composed : undefined;
  const error = composed?.type === 'error' ? composed.error : undefined;
  const isAddressWrong = error === WRONG_ADDRESS;
  const isAmountWrong = hasAmount ? error !== undefined && !isAddressWrong : typed !== '';
  // Without an amount only the address was checked.
  const costs = hasAmount && composed?.type !== 'error' ? composed : undefined;
  const payment = costs?.type === 'final' ? costs : undefined;
  const amount = isAll ? costs?.max && formatAmount(costs.max) : typed;

  const paste = (event: ClipboardEvent) => {
    const link = readPaymentLink(event.clipboardData.getData('text'));
    if (!link) return;
    event.preventDefault();
    setAddress(link.address);
    if (link.amount === undefined) return;
    setTyped(link.amount);
    setIsAll(false);
  };

  const submit = async (event: FormEvent) => {
    event.preventDefault();
    if (!payment) return;
    const txid = await actions.pay(payment);
    if (txid) setSent({ txid, amount: formatAmount(payment.max ?? request.amount!) });
  };

  return (
    <form onSubmit={submit}>
      <H3 aria-level={2} className={styles.heading}>
        Send
      </H3>
      <Input
        label="To"
        monospace
        innerRef={takeFocus}
        value={address}
        isDisabled={isPaying}
        state={isAddressWrong ? 'error' : undefined}
        bottomText={isAddressWrong ? ERRORS[error!] : undefined}
        onPaste={paste}
        onChange={({ currentTarget }) => setAddress(currentTarget.value)}
      />
      <Input
        label="Amount"
        labelRight={`${formatAmount(account.availableBalance)} available`}
        inputMode="decimal"
        innerAddon={
          <span className={styles.unit}>
            REGTEST
            <Button variant="tertiary" isDisabled={isPaying} onClick={() => setIsAll(true)}>
              Send all
            </Button>
          </span>
        }
        value={amount ?? ''}
        isDisabled={isPaying}
        state={isAmountWrong ? 'error' : undefined}
        bottomText={
          isAmountWrong
            ? error && hasAmount
              ? (ERRORS[error] ?? error)
              : 'Enter an amount such as 0.25: with a point, and 8 decimals at most.'
            : undefined
        }
        onChange={({ currentTarget }) => {
          setTyped(currentTarget.value);
          setIsAll(false);
        }}
      />
      <dl className={styles.costs}>
        <dt>Fee</dt>
        <dd>{costs ? formatAmount(costs.fee) : '–'}</dd>
        <dt>Total</dt>
        <dd>{costs ? formatAmount(costs.totalSpent) : '–'}</dd>
      </dl>
      <div className={styles.buttons}>
        <Button type="submit" isLoading={isPaying} isDisabled={!isPaying && !(payment && canAct)}>
          Check on device and send
        </Button>
        <Button variant="secondary" isDisabled={isPaying} onClick={onClose}>
          Close
        </Button>
      </div>
    </form>
  );
};
