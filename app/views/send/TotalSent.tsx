/*
 * Shows the total of the transaction composed for the chosen fee level. The level and the first
 * output's token are watched in the form, so the card follows both as they change. While
 * getPayableLevel yields no transaction, the labels stay and the amount is left out. A coin
 * payment shows totalSpent with the fee in it; a token payment shows the token's amount and puts
 * the coin fee in a note, since the two can't be added up.
 */
import { Translation } from '@orvel/content';
import { useWatch } from 'react-hook-form';
import { Card } from '../../components/common/Card.tsx';
import { FormattedCryptoAmount } from '../../components/common/FormattedCryptoAmount.tsx';
import { AmountWithFiat } from '../../components/send/AmountWithFiat.tsx';
import type { ComposedLevels } from '../../state/wallet/SendState.ts';
import { formatNetworkAmount } from '../../utils/amount/formatNetworkAmount.ts';
import { getPayableLevel } from '../../utils/send/composedLevels.ts';
import { getSentAmount } from '../../utils/send/getSentAmount.ts';
import { useSendFormContext } from './SendContext.ts';
import styles from './SendForm.module.css';

export const TotalSent = ({ composedLevels }: { composedLevels?: ComposedLevels }) => {
  const { form, account } = useSendFormContext();
  // The label's note goes by the token in the form, while the amounts below go by tx.token, the
  // token of the composed transaction.
  const [selectedFee, token] = useWatch({ control: form.control, name: ['selectedFee', 'outputs.0.token'] });
  const tx = getPayableLevel(composedLevels, selectedFee);
  const { symbol } = account;
  return (
    <Card className={styles.card}>
      <div className={styles.total} data-test="@send/total">
        <div>
          <div className={styles.totalLabel}>
            <Translation id="TOTAL_SENT" />
          </div>
          {!token && (
            <div className={styles.totalNote}>
              <Translation id="INCLUDING_FEE" />
            </div>
          )}
        </div>
        {tx && !tx.token && (
          <AmountWithFiat isLarge value={formatNetworkAmount(tx.totalSpent, symbol)} symbol={symbol} />
        )}
        {tx?.token && (
          <AmountWithFiat
            isLarge
            {...getSentAmount(tx, symbol)}
            note={
              <>
                <Translation id="FEE" />
                &nbsp;
                <FormattedCryptoAmount
                  disableHiddenPlaceholder
                  value={formatNetworkAmount(tx.fee, symbol)}
                  symbol={symbol}
                />
              </>
            }
          />
        )}
      </div>
    </Card>
  );
};
