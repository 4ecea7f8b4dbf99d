/*
 * Shows the transaction in its raw form, in place of the list of outputs: its size, its inputs and
 * outputs as JSON, and the signed transaction once there is one. It keeps no state; the dialog
 * opens and closes it.
 */
import { Icon } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import type { ReactNode } from 'react';
import type { TxToSign } from '../../../state/wallet/SendState.ts';
import styles from './ReviewTransaction.module.css';

/**
 * The `pre` keeps the line breaks and the indentation by 2 that `JSON.stringify` puts into the
 * text.
 */
const Entry = ({ label, children }: { label: MessageId; children: ReactNode }) => (
  <section>
    <h3 className={styles.entryLabel}>
      <Translation id={label} />
    </h3>
    <pre className={styles.entry}>{children}</pre>
  </section>
);

/** The transaction as the device gets it. */
export const Detail = ({ tx, signedTx, onClose }: { tx: TxToSign; signedTx?: string; onClose(): void }) => {
  const { translationString } = useTranslation();
  // Read from the transaction to be signed and not from the form. The summary offers these details
  // only if `inputs` has entries.
  const { inputs, outputs } = tx.transaction;
  return (
    <div className={styles.detail}>
      <h2 className={styles.detailHead}>
        <Translation id="TR_DETAIL" />
        <Icon icon="CROSS" size={20} aria-label={translationString('TR_CLOSE')} onClick={onClose} />
      </h2>
      <div className={styles.entries}>
        <Entry label="TR_SIZE">
          {tx.bytes} <Translation id="TR_BYTES" />
        </Entry>
        <Entry label="TR_INPUTS">{JSON.stringify(inputs, null, 2)}</Entry>
        <Icon icon="ARROW_DOWN" size={16} className={styles.arrow} />
        <Entry label="TR_OUTPUTS">{JSON.stringify(outputs, null, 2)}</Entry>
        {signedTx && <Entry label="TR_SIGNATURE">{signedTx}</Entry>}
      </div>
    </div>
  );
};
