/*
 * Builds the changes to the send form that must keep several fields in step: amount and fiat
 * worth, the maximum mark, options with their fields, and the list of outputs. Values are written
 * through the form, rows through the list. removeOutput, setMax, fillRequest and addOpReturn end
 * by composing the transaction; after the other operations that is left to the caller.
 */
import type { SendField, SendForm } from '../../hooks/useFormCompose.ts';
import type { PaymentRequest } from '../../state/UserModalPayload.ts';
import type { FiatRates } from '../../state/wallet/FiatState.ts';
import type { ComposeState, CurrencyOption, SendOption, SendOutput } from '../../state/wallet/SendState.ts';
import { toFiatCurrency } from '../../utils/amount/fiatCurrency.ts';
import { isRbfAvailable } from '../../utils/send/formValues.ts';
import { EMPTY_OPRETURN_OUTPUT, EMPTY_PAYMENT_OUTPUT } from '../../utils/send/SEND_FORM_DEFAULTS.ts';

export interface SendSetting extends ComposeState {
  form: SendForm;
  /** The current ones of the coin. */
  fiatRates?: FiatRates;
  localCurrencyOption: CurrencyOption;
  /** To be called with every change. @param field shows the error, if there is one */
  composeTransaction(field?: SendField): void;
}

interface OutputList {
  append(output: SendOutput): void;
  remove(index: number): void;
  replace(outputs: SendOutput[]): void;
}

export type SendOperations = ReturnType<typeof createSendOperations>;

/** The changes of a send form that touch more than one field. */
export const createSendOperations = (
  { form, network, fiatRates, localCurrencyOption, composeTransaction }: SendSetting,
  list: OutputList,
) => {
  const { getValues, setValue, clearErrors } = form;
  const emptyPayment = { ...EMPTY_PAYMENT_OUTPUT, currency: localCurrencyOption };

  /** An empty field is no mistake of the user's here. */
  const fill = (field: SendField, text: string) => {
    // Setting a value without validation keeps an old error in place, so an emptied field has its
    // error cleared by hand.
    setValue(field, text, { shouldValidate: !!text });
    if (!text) clearErrors(field);
  };

  // Writes only the fiat field, never the amount, so the two can't set each other off. No amount,
  // a token or a missing conversion each empty it.
  const calculateFiat = (index: number, amount?: string) => {
    const output = getValues(`outputs.${index}`);
    if (output?.type !== 'payment') return;
    // The coin's rate says nothing about a token.
    const fiat = amount && !output.token ? toFiatCurrency(amount, output.currency.value, fiatRates) : '';
    fill(`outputs.${index}.fiat`, fiat ?? '');
  };

  const setAmount = (index: number, amount: string) => {
    fill(`outputs.${index}.amount`, amount);
    calculateFiat(index, amount);
  };

  const endMax = (index: number) => {
    if (getValues('setMaxOutputId') === index) setValue('setMaxOutputId', undefined);
  };

  const setOption = (option: SendOption, isOn: boolean) => {
    const options = getValues('options');
    // Stopping when nothing changes keeps an option from being listed twice.
    if (options.includes(option) === isOn || (option === 'bitcoinRBF' && !isRbfAvailable(network))) return;
    setValue('options', isOn ? [...options, option] : options.filter((other) => other !== option));
  };

  const replaceOutputs = (output: SendOutput) => {
    setValue('setMaxOutputId', undefined);
    clearErrors('outputs');
    list.replace([output]);
  };

  const removeOutput = (index: number) => {
    const max = getValues('setMaxOutputId');
    // The mark is a position and has to move with the rows. With the maximum on output 2, removing
    // output 0 makes it 1, removing output 2 clears it, and removing output 3 leaves it alone.
    if (max !== undefined && max >= index) setValue('setMaxOutputId', max > index ? max - 1 : undefined);
    // The last row is replaced by an empty payment, so a removal never leaves the form without
    // outputs.
    if (getValues('outputs').length > 1) list.remove(index);
    else replaceOutputs(emptyPayment);
    composeTransaction();
  };

  return {
    fill,
    calculateFiat,
    setAmount,
    endMax,
    setOption,
    removeOutput,

    toggleOption: (option: SendOption) => setOption(option, !getValues('options').includes(option)),

    // isOn is the state before the press: an active maximum is lifted and the amount stays in its
    // field, otherwise the amount is emptied and the mark set.
    setMax(index: number, isOn: boolean) {
      if (isOn) {
        clearErrors([`outputs.${index}.amount`, `outputs.${index}.fiat`]);
        endMax(index);
      } else {
        setAmount(index, '');
        setValue('setMaxOutputId', index);
      }
      composeTransaction(`outputs.${index}.amount`);
    },

    /** From a scanned code or a payment link. */
    fillRequest(index: number, request: PaymentRequest) {
      const { address, amount, destinationTag } = request;
      const { rippleDestinationTag, outputs } = getValues();
      const output = outputs[index];
      if (output?.type !== 'payment') return;
      const { request: last } = output;
      const isForOther = last && last.address !== address;
      // True while address and amount are still those of the last request, so nothing typed since
      // would be lost.
      const hasLastAmount = output.address === last?.address && output.amount === last.amount;
      // A requested amount is in the coin. The token has to go before setAmount runs, or the fiat
      // worth would come out empty.
      if (amount) {
        endMax(index);
        setValue(`outputs.${index}.token`, null);
      }
      setValue(`outputs.${index}.address`, address, { shouldValidate: true });
      // Without an amount or a tag in the code, typed ones stay: some receivers show them beside the code.
      if (amount || (isForOther && hasLastAmount)) setAmount(index, amount ?? '');
      // A new tag replaces the old one. Without one, a tag that came with another receiver's
      // request is dropped, while a typed tag differs from it and stays.
      if (destinationTag) {
        setOption('rippleDestinationTag', true);
        fill('rippleDestinationTag', destinationTag);
      } else if (isForOther && last.destinationTag === rippleDestinationTag) {
        setOption('rippleDestinationTag', false);
        fill('rippleDestinationTag', '');
      }
      // Kept for comparison with the next request. A code with 0.05 and then one for the same
      // address without an amount leave 0.05 here; another address forgets it.
      setValue(`outputs.${index}.request`, {
        address,
        amount: amount ?? (isForOther ? undefined : last?.amount),
        destinationTag: destinationTag ?? (isForOther ? undefined : last?.destinationTag),
      });
      composeTransaction(`outputs.${index}.amount`);
    },

    addOutput: () => list.append(emptyPayment),

    addOpReturn() {
      const [first, ...others] = getValues('outputs');
      // Only a lone payment without address and amount gives way to the data row; otherwise the
      // row is added at the end.
      const isBlank = first?.type === 'payment' && !first.address && !first.amount && !others.length;
      if (isBlank) replaceOutputs(EMPTY_OPRETURN_OUTPUT);
      else list.append(EMPTY_OPRETURN_OUTPUT);
      composeTransaction();
    },
  };
};
