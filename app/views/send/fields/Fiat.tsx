/*
 * Renders the fiat worth of an output's amount together with the choice of its currency. A typed
 * worth is converted and filled into the amount, while a new currency works the other way, from
 * the amount to the worth. Both then compose under the amount field's name.
 */
import { Input, Select } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import type { ReactNode } from 'react';
import { useWatch } from 'react-hook-form';
import { fromFiatCurrency } from '../../../utils/amount/fiatCurrency.ts';
import { checkFiat, FIAT_DECIMALS } from '../../../utils/send/fieldRules.ts';
import { CURRENCY_OPTIONS } from '../../../utils/send/formValues.ts';
import { useSendFormContext } from '../SendContext.ts';
import styles from './Outputs.module.css';
import { useTextField } from './useTextField.tsx';

/** What an output's amount is worth. Typing here sets the amount; choosing a currency never does. */
export const Fiat = ({ outputId, amountError }: { outputId: number; amountError?: ReactNode }) => {
  const { form, network, fiatRates, localCurrencyOption, composeTransaction, fill, endMax, calculateFiat } =
    useSendFormContext();
  const { translationString } = useTranslation();
  const amountField = `outputs.${outputId}.amount` as const;
  const currencyField = `outputs.${outputId}.currency` as const;
  // An output without a currency falls back to the local one, so the choice and the conversion
  // have one to work with.
  const currency =
    useWatch({ control: form.control, name: currencyField, exact: true }) ?? localCurrencyOption;

  const { props, error } = useTextField(`outputs.${outputId}.fiat`, {
    check: checkFiat,
    onChange: (text, isValid) => {
      // A typed worth is an amount of the user's own, so the maximum ends before composing.
      endMax(outputId);
      // An invalid text or a failed conversion empties the amount, so an old one can't stand
      // beside a new worth. At a rate of 50000, a worth of 100 gives 0.002.
      fill(
        amountField,
        (isValid && fromFiatCurrency(text, currency.value, fiatRates, network.decimals)) || '',
      );
      composeTransaction(amountField);
    },
    values: { decimals: FIAT_DECIMALS },
  });

  return (
    <Input
      {...props}
      {...(amountError && props.value && !error && { state: 'error', bottomText: amountError })}
      noTopLabel
      wrapperProps={{ className: styles.worth }}
      inputMode="decimal"
      aria-label={`${translationString('AMOUNT')} (${currency.label})`}
      innerAddon={
        <Select
          isClean
          isSearchable
          hideTextCursor
          data-test={`outputs[${outputId}].currency`}
          aria-label={translationString('SEND_FIAT_CURRENCY')}
          options={CURRENCY_OPTIONS}
          value={currency}
          onChange={(option) => {
            if (!option) return;
            // The currency is stored first, because calculateFiat reads it from the form.
            form.setValue(currencyField, option);
            const amount = form.getValues(amountField);
            // Without an amount there is nothing to convert, and the transaction doesn't depend on
            // the currency.
            if (!amount) return;
            calculateFiat(outputId, amount);
            composeTransaction(amountField);
          }}
        />
      }
    />
  );
};
