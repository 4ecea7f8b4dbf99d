/*
 * A form that sends an amount to an address and then shows the amount, the fee and the id of the
 * payment. What is typed is kept as text and parsed on each render, so the error state, the button
 * and the submission go by the same amount.
 */
import { Button, Card, H3, Input, P } from '@orvel/components';
import { type FormEvent, useState } from 'react';
import { formatAmount, parseAmount } from './amounts.ts';
import type { Account, Actions } from './createSession.ts';
import styles from './Panel.module.css';

interface Props {
  account: Account;
  actions: Actions;
  canAct: boolean;
  isPaying: boolean;
}

export const Pay = ({ account, actions, canAct, isPaying }: Props) => {
  const [address, setAddress] = useState('');
  const [typed, setTyped] = useState('');
  const [sent, setSent] = useState<Awaited<ReturnType<Actions['pay']>>>();
  const amount = parseAmount(typed);
  // An empty field isn't marked as wrong, though it keeps the button disabled.
  const isAmountWrong = typed !== '' && !amount;

  const submit = async (event: FormEvent) => {
    event.preventDefault();
    // The former receipt goes first, so that it can't be taken for this payment's.
    setSent(undefined);
    // The button is disabled without an amount, which stops Enter from submitting too, so amount
    // is set here. The address is trimmed as in the button's check.
    const payment = await actions.pay(account, { address: address.trim(), amount: amount! });
    setSent(payment);
    // One more press of Enter must not pay twice.
    if (payment) setTyped('');
  };

  return (
    <Card className={styles.panel}>
      <H3 aria-level={2}>Send</H3>
      {sent && (
        <P size="small" role="status">
          You have sent {formatAmount(sent.amount)} REGTEST for a fee of {formatAmount(sent.fee)}.
          <output>{sent.txid}</output>
        </P>
      )}
      <form onSubmit={submit}>
        <Input
          label="To"
          monospace
          value={address}
          isDisabled={isPaying}
          onChange={({ target }) => setAddress(target.value)}
        />
        <Input
          label="Amount"
          value={typed}
          isDisabled={isPaying}
          state={isAmountWrong ? 'error' : undefined}
          bottomText={isAmountWrong && 'Enter an amount such as 0.25: with a point, and 8 decimals at most.'}
          onChange={({ target }) => setTyped(target.value)}
        />
        <Button type="submit" icon="SEND" isDisabled={!canAct || !amount || !address.trim()}>
          Check on device and send
        </Button>
      </form>
    </Card>
  );
};
