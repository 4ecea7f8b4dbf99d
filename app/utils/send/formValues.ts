/*
 * Builds the starting values of a send form and turns imported payment rows into its outputs.
 * `getValuesOnLoad` lays a draft or imported outputs over the defaults and then settles the fee
 * choice. `getImportedOutputs` tries a row's currency as the network's coin, then as a fiat
 * currency with a known rate, then as a token of the account.
 */
import type { ImportedPayment } from '../../state/UserModalPayload.ts';
import type { FormFeeLevel } from '../../state/wallet/FeesState.ts';
import type { FiatRates } from '../../state/wallet/FiatState.ts';
import type {
  ComposeState,
  CurrencyOption,
  PaymentOutput,
  SendFormValues,
} from '../../state/wallet/SendState.ts';
import { FIAT_TABLE } from '../../tables/FIAT_TABLE.ts';
import type { NetworkEntry } from '../../tables/NETWORKS.ts';
import { fromFiatCurrency, toFiatCurrency } from '../amount/fiatCurrency.ts';
import { isFeatureEnabled } from '../env/isFeatureEnabled.ts';
import { EMPTY_PAYMENT_OUTPUT, SEND_FORM_DEFAULTS } from './SEND_FORM_DEFAULTS.ts';

export const toCurrencyOption = (code: string): CurrencyOption => ({
  value: code,
  label: code.toUpperCase(),
});

export const CURRENCY_OPTIONS = FIAT_TABLE.currencies.map(toCurrencyOption);

export const isRbfAvailable = ({ features }: NetworkEntry): boolean =>
  isFeatureEnabled('RBF') && !!features?.includes('rbf');

/** What a send form starts with: the defaults, under a draft or imported outputs. */
export const getValuesOnLoad = (
  network: NetworkEntry,
  currency: CurrencyOption,
  given?: Partial<SendFormValues>,
  lastUsed?: FormFeeLevel,
): SendFormValues => {
  // `given` is spread last, so its options or outputs replace these lists whole instead of merging
  // with them.
  const values: SendFormValues = {
    ...SEND_FORM_DEFAULTS,
    options: isRbfAvailable(network) ? ['bitcoinRBF', 'broadcast'] : ['broadcast'],
    outputs: [{ ...EMPTY_PAYMENT_OUTPUT, currency }],
    ...given,
  };
  if (values.selectedFee || !lastUsed) return values;
  const { label, feePerUnit, feeLimit = '' } = lastUsed;
  // Only a custom level brings its numbers along; for any other, the label alone is carried over.
  return { ...values, selectedFee: label, ...(label === 'custom' && { feePerUnit, feeLimit }) };
};

/** An amount in an unknown currency, or in one of several of that name, stays out, and its field says so. */
export const getImportedOutputs = (
  rows: ImportedPayment[],
  { account, network }: Pick<ComposeState, 'account' | 'network'>,
  currency: CurrencyOption,
  rates?: FiatRates,
): PaymentOutput[] =>
  (network.networkType === 'bitcoin' ? rows : rows.slice(0, 1)).map(
    ({ address = '', amount = '', ...row }) => {
      const output = { ...EMPTY_PAYMENT_OUTPUT, currency, address };
      const code = row.currency?.toLowerCase();
      if (!code) return output;
      if (code === network.symbol)
        return { ...output, amount, fiat: toFiatCurrency(amount, currency.value, rates) ?? '' };
      const option = CURRENCY_OPTIONS.find(({ value }) => value === code);
      // Without a rate for the code, the row falls through to the token lookup. With one, '20' in
      // usd stays as the fiat value and the coin amount is derived from it, or left empty when the
      // conversion gives nothing.
      if (option && rates?.[code]) {
        const converted = fromFiatCurrency(amount, code, rates, network.decimals);
        return { ...output, currency: option, fiat: amount, amount: converted ?? '' };
      }
      // The amount is taken only when exactly one token has this symbol; with a second one, just
      // the address is kept.
      const [token, twin] = account.tokens.filter(({ symbol }) => symbol === code);
      return token && !twin ? { ...output, token: token.address, amount } : output;
    },
  );
