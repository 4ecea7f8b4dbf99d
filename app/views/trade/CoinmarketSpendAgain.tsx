/*
 * A yes-or-no dialog whose answer travels through the decision object it is opened with: the
 * confirming button resolves it with true, while the cancel button just closes the dialog.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { AppModal } from '../../components/common/AppModal.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import styles from './trade.module.css';

/** Asks whether a checkout that is just like a paid one is a new purchase. */
export const CoinmarketSpendAgain = ({ decision, onCancel }: DialogProps<'coinmarket-spend-again'>) => (
  <AppModal
    size="small"
    cancelable
    onCancel={onCancel}
    heading={<Translation id="TR_SPEND_AGAIN_HEADER" />}
    description={<Translation id="TR_SPEND_AGAIN_INFO" />}
  >
    <div className={styles.buttons}>
      <Button variant="secondary" onClick={onCancel}>
        <Translation id="TR_CANCEL" />
      </Button>
      <Button
        data-test="@trade/spend-again"
        onClick={() => {
          // The answer is given before the dialog closes: onCancel is also what a refusal calls,
          // so after it a yes could come too late.
          decision.resolve(true);
          onCancel();
        }}
      >
        <Translation id="TR_SPEND_AGAIN" />
      </Button>
    </div>
  </AppModal>
);
