/*
 * Holds what the buy and sell forms share: their empty values, the currencies on offer, the
 * country field and the step from typed values to a request. The form keeps currencies in lower
 * case and amounts as typed; getFiatRequest turns them into upper case and plain decimals at the
 * last moment.
 */
import { Flag, Select } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { COUNTRIES, UNKNOWN_COUNTRY } from '../../../tables/COUNTRIES.ts';
import { Decimal } from '../../../utils/amount/Decimal.ts';
import { CURRENCY_OPTIONS } from '../../../utils/send/formValues.ts';
import shared from '../trade.module.css';
import styles from './forms.module.css';

/** What buying and selling ask for. Only one of the amounts is filled. */
export interface FiatFormValues {
  /**
   * Kept as typed, so it may hold unfinished text such as "1." until the request is built.
   */
  fiatInput: string;
  cryptoInput: string;
  /** In lower case. */
  currency: string;
  country: string;
}

/**
 * Sorted once when the module loads, by label and with English rules whatever the user's language.
 */
const COUNTRY_OPTIONS = Object.entries(COUNTRIES)
  .map(([value, label]) => ({ value, label }))
  .sort((a, b) => a.label.localeCompare(b.label, 'en'));

/**
 * A country outside the table becomes UNKNOWN_COUNTRY. hasOwn keeps inherited names such as
 * "toString" from passing as countries.
 */
export const getFiatDefaults = (currency: string, country = UNKNOWN_COUNTRY): FiatFormValues => ({
  fiatInput: '',
  cryptoInput: '',
  currency: currency.toLowerCase(),
  country: Object.hasOwn(COUNTRIES, country) ? country : UNKNOWN_COUNTRY,
});

/**
 * Keeps the order of CURRENCY_OPTIONS and drops supported codes that aren't in it. The set must
 * use the same letter case as the option values.
 */
export const getCurrencyOptions = (supported: Set<string>) =>
  CURRENCY_OPTIONS.filter(({ value }) => supported.has(value));

/** "1.", ".5" and "0.5 " pass as they are typed, but are no amounts to a server. */
export const finishAmount = (text: string): string => text && new Decimal(text).toFixed();

/**
 * An empty amount stays an empty string rather than turning into zero, so the request shows which
 * side was filled.
 */
export const getFiatRequest = ({ fiatInput, cryptoInput, currency, country }: FiatFormValues) => ({
  fiatCurrency: currency.toUpperCase(),
  country,
  fiatStringAmount: finishAmount(fiatInput),
  cryptoStringAmount: finishAmount(cryptoInput),
});

interface Props {
  label: MessageId;
  country: string;
  onChange(country: string): void;
}

export const CountrySelect = ({ label, country, onChange }: Props) => (
  <>
    <span className={styles.label}>
      <Translation id={label} />
    </span>
    <Select
      isClean
      className={styles.country}
      isSearchable
      maxSearchLength={12}
      minWidth="160px"
      data-test="@trade/country"
      aria-label={useTranslation().translationString(label)}
      options={COUNTRY_OPTIONS}
      value={COUNTRY_OPTIONS.find(({ value }) => value === country)}
      formatOptionLabel={({ value, label: name }) => (
        <span className={shared.row}>
          <Flag country={value} size={20} />
          {name}
        </span>
      )}
      onChange={(option) => option && onChange(option.value)}
    />
  </>
);
