/*
 * Shows the field for a lock time and, on networks that offer RBF, a switch below it. The two
 * exclude each other: a valid lock time turns RBF off, and using the switch empties the lock time.
 * Both paths end by composing the transaction again, after the form has its new values.
 */
import { Icon, Input, Switch } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { checkLocktime } from '../../../utils/send/fieldRules.ts';
import { isRbfAvailable } from '../../../utils/send/formValues.ts';
import { RemoveButton } from '../fields/fieldParts.tsx';
import { useTextField } from '../fields/useTextField.tsx';
import { useSendFormContext } from '../SendContext.ts';
import styles from './Options.module.css';

/** A payment for later is neither replaceable nor, unless the user says so again, broadcast. */
export const Locktime = ({ hasRbf, close }: { hasRbf: boolean; close(): void }) => {
  const { network, fill, setOption, composeTransaction } = useSendFormContext();
  const { translationString } = useTranslation();
  const { props } = useTextField('bitcoinLockTime', {
    check: checkLocktime,
    onChange: (_, isValid) => {
      // A text that fails the check leaves both options as they were, so a mistyped lock time does
      // not change how the payment is sent.
      if (isValid) {
        setOption('bitcoinRBF', false);
        setOption('broadcast', false);
      }
      composeTransaction('bitcoinLockTime');
    },
  });

  return (
    <>
      <Input
        {...props}
        inputMode="numeric"
        label={
          <span className={styles.label}>
            <Icon icon="CALENDAR" size={16} />
            <Translation id="LOCKTIME_SCHEDULE_SEND" />
          </span>
        }
        labelRight={<RemoveButton onClick={close} />}
      />
      {isRbfAvailable(network) && (
        <div className={styles.rbf}>
          <Icon icon="RBF" size={16} />
          <div className={styles.rbfText}>
            <Translation id={hasRbf ? 'RBF_ON' : 'RBF_OFF'} />
            <div className={styles.description}>
              <Translation id="RBF_DESCRIPTION" />
            </div>
          </div>
          <Switch
            checked={hasRbf}
            aria-label={translationString('RBF')}
            onChange={(isOn) => {
              // Emptied whichever way the switch goes. `broadcast` is not set here, so it stays as
              // the lock time or the user left it.
              fill('bitcoinLockTime', '');
              setOption('bitcoinRBF', isOn);
              composeTransaction('bitcoinLockTime');
            }}
          />
        </div>
      )}
    </>
  );
};
