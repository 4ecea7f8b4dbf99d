/*
 * Lists the receivers of a replacement when one of them has to pay for the higher fee, and lets
 * the user pick which one. The chosen output's index is kept in the form as setMaxOutputId; after
 * a click the transaction is composed again, and the new level brings the reduced amount back as
 * max. Nothing is shown while the selected level can be paid without touching a receiver.
 */
import { cx, Icon, RadioButton } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useWatch } from 'react-hook-form';
import { getPayableLevel } from '../../utils/send/composedLevels.ts';
import { Expand } from '../common/Expand.tsx';
import { FormattedCryptoAmount } from '../common/FormattedCryptoAmount.tsx';
import styles from './ChangeFee.module.css';
import type { RbfForm } from './useRbfForm.ts';
import { WarningCard } from './WarningCard.tsx';

/** Who gets less when the account has nothing left for the fee. */
export const DecreasedOutputs = ({ rbf }: { rbf: RbfForm }) => {
  const { form, formValues, account, composedLevels, selectedFee, composeRequest } = rbf;
  const chosen = useWatch({ control: form.control, name: 'setMaxOutputId' });
  // The id is the index among all outputs, taken before the others are dropped. With a payment, a
  // data output and a payment, the ids are 0 and 2, not 0 and 1.
  const payments = formValues.outputs.flatMap((output, id) =>
    output.type === 'payment' ? [{ ...output, id }] : [],
  );
  const hasChoice = payments.length > 1;
  const result = getPayableLevel(composedLevels, selectedFee);
  // Also while that receiver's amount is too small: another one's may do.
  const isChoosing = hasChoice && !result && (chosen !== undefined || !!composedLevels);
  // Compared with undefined because 0 is a valid id, that of the first output.
  if (result?.decreasedOutputId === undefined && !isChoosing) return null;

  // The composed result goes first, then the user's choice, and the first payment if there is
  // neither.
  const decreased = result?.decreasedOutputId ?? chosen ?? payments[0]?.id;
  const show = (value: string) => (
    <FormattedCryptoAmount key={value} disableHiddenPlaceholder value={value} symbol={account.symbol} />
  );
  return (
    <Expand isOpen>
      <WarningCard title="TR_DECREASE_TX" data-test="@send/decreased-outputs">
        {payments.map(({ id, address, amount }) => {
          const isDecreased = id === decreased;
          // Has a key of its own, since a lone payment is returned from the map without the radio
          // button around it.
          const text = (
            <div key={id} className={cx(styles.output, isDecreased && styles.decreased)}>
              <div className={styles.line}>
                <Translation id="TR_REDUCE_FROM" values={{ value: show(amount) }} />
                {isDecreased && result?.max && (
                  <>
                    <Icon icon="ARROW_RIGHT_LONG" size={16} color="currentColor" />
                    {show(result.max)}
                  </>
                )}
              </div>
              <div className={styles.id}>{address}</div>
            </div>
          );
          // composeRequest is called without arguments, so the choice has to be in the form before
          // it.
          const choose = () => {
            form.setValue('setMaxOutputId', id);
            composeRequest();
          };
          return hasChoice ? (
            <RadioButton key={id} isChecked={isDecreased} onClick={choose}>
              {text}
            </RadioButton>
          ) : (
            text
          );
        })}
      </WarningCard>
    </Expand>
  );
};
