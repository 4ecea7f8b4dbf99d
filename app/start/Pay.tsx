import { Button, H3, Input, P } from '@orvel/components';
import { type FormEvent, useEffect, useState } from 'react';
import { formatAmount, parseAmount } from './amounts.ts';
import type { Composed } from './createSession.ts';
import styles from './Panel.module.css';
import type { PanelProps } from './PanelProps.ts';

const ERRORS: Record<string, string> = {
  'NOT-ENOUGH-FUNDS': 'This account doesn’t hold enough for the amount and its fee.',
  'Invalid Regtest output address format': 'This is no Regtest address.',
};

/** From the form to the sent payment. The device shows once more what it signs. */
export const Pay = ({ account, session, actions, canAct, onClose }: PanelProps) => {
  const [address, setAddress] = useState('');
  const [typed, setTyped] = useState('');
  const [composed, setComposed] = useState<Composed>();
  const [txid, setTxid] = useState<string>();
  const amount = parseAmount(typed);
  const receiver = address.trim();

  useEffect(() => {
    setComposed(undefined);
    if (!receiver || !amount || session.server !== 'ready') return;
    let isCurrent = true;
    void actions.compose(account, receiver, amount).then((result) => {
      if (isCurrent) setComposed(result);
    });
    return () => {
      isCurrent = false;
    };
  }, [account, receiver, amount, session.server, actions]);

  if (txid)
    return (
      <section>
        <H3 aria-level={2}>Your payment is on its way</H3>
        <P size="small" className={styles.text}>
          {typed} REGTEST were sent. The next block makes the payment final.
        </P>
        <output className={styles.address}>{txid}</output>
        <div className={styles.buttons}>
          <Button onClick={onClose}>Done</Button>
        </div>
      </section>
    );

  const payment = composed?.type === 'final' ? composed : undefined;
  const error = composed?.type === 'error' ? (ERRORS[composed.error] ?? composed.error) : undefined;
  const isAddressWrong = error === ERRORS['Invalid Regtest output address format'];
  const isAmountWrong = (typed !== '' && !amount) || (error !== undefined && !isAddressWrong);

  const submit = async (event: FormEvent) => {
    event.preventDefault();
    if (payment) setTxid(await actions.pay(payment));
  };

  return (
    <form onSubmit={submit}>
      <H3 aria-level={2} className={styles.heading}>
        Send
      </H3>
      <Input
        label="To"
        monospace
        value={address}
        isDisabled={session.task === 'pay'}
        state={isAddressWrong ? 'error' : undefined}
        bottomText={isAddressWrong ? error : undefined}
        onChange={({ currentTarget }) => setAddress(currentTarget.value)}
      />
      <Input
        label="Amount"
        labelRight={`${formatAmount(account.availableBalance)} available`}
        inputMode="decimal"
        innerAddon="REGTEST"
        value={typed}
        isDisabled={session.task === 'pay'}
        state={isAmountWrong ? 'error' : undefined}
        bottomText={
          isAmountWrong ? (error ?? 'Enter an amount such as 0.25, with 8 decimals at most.') : undefined
        }
        onChange={({ currentTarget }) => setTyped(currentTarget.value)}
      />
      <dl className={styles.costs}>
        <dt>Fee</dt>
        <dd>{payment ? formatAmount(payment.fee) : '–'}</dd>
        <dt>Total</dt>
        <dd>{payment ? formatAmount(payment.totalSpent) : '–'}</dd>
      </dl>
      <div className={styles.buttons}>
        <Button
          type="submit"
          isLoading={session.task === 'pay'}
          isDisabled={!payment || (!canAct && !session.task)}
        >
          Check on device and send
        </Button>
        <Button variant="secondary" isDisabled={session.task === 'pay'} onClick={onClose}>
          Close
        </Button>
      </div>
    </form>
  );
};
