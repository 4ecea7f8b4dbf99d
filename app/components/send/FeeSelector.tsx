/*
 * Lets the user choose a fee level and shows what it costs. The choice lives in the form as
 * selectedFee; a click goes to changeFeeLevel, and the caller passes the composed levels back in.
 * From these the payable result of the selected level is looked up, which gives the fee and the
 * exact details. When there is none, the fee stays blank and the details fall back to the level's
 * own figures. The custom level shows input fields in place of the details.
 */
import { SelectBar } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import type { ReactNode } from 'react';
import { useFormState, useWatch } from 'react-hook-form';
import type { SendForm } from '../../hooks/useFormCompose.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { FormFeeInfo, FormFeeLevel } from '../../state/wallet/FeesState.ts';
import type { ComposedLevels } from '../../state/wallet/SendState.ts';
import type { NetworkType } from '../../tables/NETWORKS.ts';
import { Decimal } from '../../utils/amount/Decimal.ts';
import { formatNetworkAmount } from '../../utils/amount/formatNetworkAmount.ts';
import { getPayableLevel } from '../../utils/send/composedLevels.ts';
import { FeeLevelLabel, feeUnitLabel, getSecondsToBlock } from '../../utils/send/feeLevels.ts';
import { InputError } from '../common/InputError.tsx';
import { AmountWithFiat } from './AmountWithFiat.tsx';
import { Duration } from './Duration.tsx';
import { FeeCustom } from './FeeCustom.tsx';
import styles from './FeeSelector.module.css';

interface DetailsProps {
  networkType: NetworkType;
  feeInfo: FormFeeInfo;
  selectedLevel: FormFeeLevel;
  transactionInfo: ReturnType<typeof getPayableLevel>;
}

/**
 * The label is optional because Ripple shows its bare rate.
 */
const Detail = ({ label, children }: { label?: MessageId; children: ReactNode }) => (
  <span>
    {label && <Translation id={label} />} <span className={styles.value}>{children}</span>
  </span>
);

/**
 * The rate shown is that of the composed transaction, divided without a remainder: 2,200 sat over
 * 100 bytes gives 22 sat/B, and so would 2,250. Before there is a result, the level's nominal rate
 * stands there without a size. The time is left out when the estimate isn't above 0.
 */
const FeeDetails = ({ networkType, feeInfo, selectedLevel: level, transactionInfo: tx }: DetailsProps) => {
  const unit = feeUnitLabel(networkType);
  return (
    <div className={styles.details}>
      {networkType === 'bitcoin' && (
        <>
          {getSecondsToBlock(feeInfo, level) > 0 && (
            <Detail label="ESTIMATED_TIME">
              <Duration seconds={getSecondsToBlock(feeInfo, level)} />
            </Detail>
          )}
          <Detail label="TR_FEE_RATE">
            {tx ? new Decimal(tx.fee).idiv(tx.bytes).toFixed() : level.feePerUnit} {unit}
            {tx && ` (${tx.bytes} B)`}
          </Detail>
        </>
      )}
      {networkType === 'ethereum' && (
        <>
          <Detail label="TR_GAS_LIMIT">{tx?.feeLimit ?? level.feeLimit}</Detail>
          <Detail label="TR_GAS_PRICE">{`${level.feePerUnit} ${unit}`}</Detail>
        </>
      )}
      {networkType === 'ripple' && <Detail>{`${level.feePerUnit} ${unit}`}</Detail>}
    </div>
  );
};

interface Props {
  form: SendForm;
  /**
   * Two fields are enough, so a caller needn't have a whole account.
   */
  account: Pick<Account, 'symbol' | 'networkType'>;
  feeInfo: FormFeeInfo;
  composedLevels?: ComposedLevels;
  changeFeeLevel(level: FormFeeLevel['label']): void;
  showLabel?: boolean;
  label?: MessageId;
}

/** The levels of a form's fee, with what the chosen one costs. */
export const FeeSelector = ({
  form,
  account: { symbol, networkType },
  feeInfo,
  composedLevels,
  changeFeeLevel,
  showLabel,
  label = 'FEE',
}: Props) => {
  const { control } = form;
  const { translationString } = useTranslation();
  // Before a level is set in the form, the normal one is displayed; this doesn't write it to the
  // form.
  const selected = useWatch({ control, name: 'selectedFee' }) ?? 'normal';
  // Errors of the selection as a whole. Those of a typed rate or gas limit are shown by FeeCustom
  // at their fields.
  const error = useFormState({ control, name: 'selectedFee' }).errors.selectedFee;
  // Undefined when the selected level has no payable result.
  const tx = getPayableLevel(composedLevels, selected);
  // Used for the levels other than custom. If the label isn't among the levels, no details appear.
  const level = feeInfo.levels.find((level) => level.label === selected);

  // The label names the select bar for screen readers even when showLabel is off. A composed fee
  // is in the smallest unit and is formatted before AmountWithFiat gets it: 2,200 sat becomes
  // 0.000022.
  return (
    <div className={styles.selector}>
      <div className={styles.grid}>
        {showLabel && (
          <div className={styles.label}>
            <Translation id={label} />
          </div>
        )}
        <SelectBar
          className={styles.levels}
          aria-label={translationString(label)}
          selectedOption={selected}
          options={feeInfo.levels.map((level) => ({
            value: level.label,
            label: <Translation id={FeeLevelLabel[level.label]} />,
          }))}
          onChange={changeFeeLevel}
        />
        <div className={styles.fee} data-test="@send/fee">
          {tx && <AmountWithFiat value={formatNetworkAmount(tx.fee, symbol)} symbol={symbol} />}
        </div>
        <div className={styles.below}>
          {selected === 'custom' ? (
            <FeeCustom form={form} networkType={networkType} feeInfo={feeInfo} />
          ) : (
            level && (
              <FeeDetails
                networkType={networkType}
                feeInfo={feeInfo}
                selectedLevel={level}
                transactionInfo={tx}
              />
            )
          )}
          {error && (
            <div role="alert" className={styles.error}>
              <InputError error={error} />
            </div>
          )}
        </div>
      </div>
    </div>
  );
};
