import { Button, H3, P } from '@orvel/components';
import type { AccountAddress } from '@orvel/connect';
import { useState } from 'react';
import styles from './Panel.module.css';
import type { PanelProps } from './PanelProps.ts';

/** A fresh address is worth nothing until the device has shown the same one. */
export const Receive = ({ account, session, actions, canAct, onClose }: PanelProps) => {
  // The one that was asked for stays, also when a payment has made it a used one.
  const [fresh, setFresh] = useState<AccountAddress>();
  const [isConfirmed, setIsConfirmed] = useState(false);
  const [isCopied, setIsCopied] = useState(false);
  const isShown = isConfirmed || (session.task === 'receive' && session.question?.type === 'device');

  const confirm = async () => {
    const address = account.addresses!.unused[0]!;
    setFresh(address);
    setIsConfirmed((await actions.confirmAddress(address)) === true);
  };
  const copy = async () => {
    await navigator.clipboard.writeText(fresh!.address);
    setIsCopied(true);
  };

  return (
    <section>
      <H3 aria-level={2}>Receive</H3>
      <P size="small" className={styles.text}>
        {isConfirmed
          ? 'You have confirmed this address on your device. Give it to whoever pays you.'
          : isShown
            ? 'Your device shows an address. Confirm it there only if it is exactly this one.'
            : 'You get a fresh address, and your device shows it too, so that nobody can slip you another.'}
      </P>
      {isShown && <output className={styles.address}>{fresh?.address}</output>}
      <div className={styles.buttons}>
        {isConfirmed ? (
          <Button icon={isCopied ? 'CHECK' : 'COPY'} onClick={copy}>
            {isCopied ? 'Copied' : 'Copy address'}
          </Button>
        ) : (
          <Button
            isLoading={session.task === 'receive'}
            isDisabled={!canAct && !session.task}
            onClick={confirm}
          >
            Show address
          </Button>
        )}
        <Button variant="secondary" isDisabled={session.task === 'receive'} onClick={onClose}>
          Close
        </Button>
      </div>
    </section>
  );
};
