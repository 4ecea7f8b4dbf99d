/*
 * Fields for a fee that the user types in: the rate, and on Ethereum the gas limit above it. Both
 * are registered in the send form that is passed in, with rules that check the text against the
 * network's range or the recommended limit. Their errors are shown below the fields, and the one
 * for the gas limit can offer a button that fills in the recommended value. The rate is also
 * checked once on mount, before anything is typed.
 */
import { Input } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useEffect } from 'react';
import { useController } from 'react-hook-form';
import type { SendForm } from '../../hooks/useFormCompose.ts';
import type { FormFeeInfo } from '../../state/wallet/FeesState.ts';
import type { NetworkType } from '../../tables/NETWORKS.ts';
import { feeUnitLabel } from '../../utils/send/feeLevels.ts';
import { checkFeeLimit, checkFeeRate } from '../../utils/send/fieldRules.ts';
import { fieldInputState } from '../../utils/send/formErrors.ts';
import { ETHEREUM_BASE_GAS_LIMIT, GWEI_DECIMALS } from '../../utils/transaction/ethereumFields.ts';
import { InputError } from '../common/InputError.tsx';
import styles from './FeeSelector.module.css';
import { FixButton } from './FixButton.tsx';

interface Props {
  form: SendForm;
  networkType: NetworkType;
  feeInfo: FormFeeInfo;
}

/**
 * A component of its own, so that feeLimit and its rule are registered on Ethereum only; a hook
 * can't be called conditionally.
 */
const GasLimit = ({ form: { control, getValues } }: Pick<Props, 'form'>) => {
  // Read from the form at each call, so a later estimate counts at the next check or click. A
  // missing or empty estimate falls back to the base limit.
  const getRecommended = () => getValues('estimatedFeeLimit') || ETHEREUM_BASE_GAS_LIMIT;
  const {
    field: { ref, ...field },
    fieldState: { error },
  } = useController({
    control,
    name: 'feeLimit',
    rules: { validate: (text) => checkFeeLimit(text, getRecommended()) },
  });
  // Goes through field.onChange, so the form treats the value like a typed one. The error text
  // decides where the button stands.
  const button = (
    <FixButton key="fix" onClick={() => field.onChange(getRecommended())}>
      <Translation id="CUSTOM_FEE_LIMIT_USE_RECOMMENDED" />
    </FixButton>
  );
  // Spaces around a pasted number are cut before the form sees it.
  return (
    <Input
      {...field}
      onChange={({ target }) => field.onChange(target.value.trim())}
      innerRef={ref}
      data-test="feeLimit"
      monospace
      inputMode="numeric"
      label={<Translation id="TR_GAS_LIMIT" />}
      state={fieldInputState(error, field.value)}
      bottomText={error && <InputError error={error} values={{ button }} />}
    />
  );
};

/** The user's own rate, and for Ethereum the gas limit. */
export const FeeCustom = ({ form, networkType, feeInfo }: Props) => {
  const { control, trigger } = form;
  const {
    field: { ref, ...field },
    fieldState: { error },
  } = useController({
    control,
    name: 'feePerUnit',
    rules: { validate: (text) => checkFeeRate(text, networkType, feeInfo) },
  });
  // A remembered rate may have left the network's range.
  useEffect(() => void trigger('feePerUnit'), [trigger]);

  const isEthereum = networkType === 'ethereum';
  const unit = feeUnitLabel(networkType);
  // Fill the error text, as in "Enter a fee between 13 and 2000".
  const { minFee, maxFee } = feeInfo;
  // Without a gas limit beside it the rate has no label above, so the unit becomes its accessible
  // name.
  return (
    <div className={styles.custom}>
      {isEthereum && <GasLimit form={form} />}
      <Input
        {...field}
        onChange={({ target }) => field.onChange(target.value.trim())}
        innerRef={ref}
        data-test="feePerUnit"
        monospace
        inputMode="decimal"
        noTopLabel={!isEthereum}
        label={<Translation id="TR_GAS_PRICE" />}
        aria-label={isEthereum ? undefined : unit}
        innerAddon={<span className={styles.unit}>{unit}</span>}
        state={fieldInputState(error, field.value)}
        bottomText={
          error && <InputError error={error} values={{ minFee, maxFee, decimals: GWEI_DECIMALS }} />
        }
      />
    </div>
  );
};
