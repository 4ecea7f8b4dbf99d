/*
 * Shows an unused address of the account and has the device confirm it. One state holds both the
 * step and the address, so the hint and the address on the page change together: hidden, then
 * shown while the device waits, then confirmed.
 */
import { Button, Card, H3, P } from '@orvel/components';
import { useState } from 'react';
import type { Account, Actions } from './createSession.ts';
import styles from './Panel.module.css';

const HINTS = {
  hidden: 'You get a fresh address, and your device shows it too, so that nobody can slip you another.',
  shown: 'Confirm the address on your device only if it is exactly this one.',
  confirmed: 'You have confirmed this address on your device. Give it to whoever pays you.',
};

/** A fresh address is worth nothing until the device has shown the same one. */
export const Receive = ({
  account,
  actions,
  canAct,
}: {
  account: Account;
  actions: Actions;
  canAct: boolean;
}) => {
  const [{ step, address }, setState] = useState<{ step: keyof typeof HINTS; address?: string }>({
    step: 'hidden',
  });
  const show = async () => {
    // The account must have been read with its addresses and have at least one unused; this line
    // doesn't check.
    const fresh = account.addresses!.unused[0]!;
    setState({ step: 'shown', address: fresh.address });
    const isConfirmed = await actions.confirmAddress(fresh);
    // A refusal or an error gives undefined, and the address disappears again, so that nobody
    // passes on one that wasn't confirmed.
    setState(isConfirmed ? { step: 'confirmed', address: fresh.address } : { step: 'hidden' });
  };
  return (
    <Card className={styles.panel}>
      <H3 aria-level={2}>Receive</H3>
      <P size="small">{HINTS[step]}</P>
      {address && <output>{address}</output>}
      <Button variant="secondary" icon="RECEIVE" isDisabled={!canAct} onClick={show}>
        Show a fresh address
      </Button>
    </Card>
  );
};
