/*
 * Runs a hidden send form beside a trade form, so that fees and funds are known before the
 * provider names an address. The amount, token and placeholder flow into its single output and
 * trigger composing; the fee levels, errors and maximum flow back through the returned object and
 * the callbacks. The fee choice goes round in a circle: it seeds the hidden form once, and later
 * changes are reported for the draft.
 */
import type { NestedMessage } from '@orvel/content';
import { useEffect, useEffectEvent, useState } from 'react';
import { useForm, useWatch } from 'react-hook-form';
import { getComposeAddressPlaceholder } from '../../../actions/trade/getComposeAddressPlaceholder.ts';
import { saveComposedTransactionInfo } from '../../../actions/trade/tradeActions.ts';
import { FeeSelector } from '../../../components/send/FeeSelector.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useFeeLevels, useFormFeeInfo } from '../../../hooks/useFeeLevels.ts';
import { useFormCompose } from '../../../hooks/useFormCompose.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { SendFormValues } from '../../../state/wallet/SendState.ts';
import { getNetwork } from '../../../utils/network/getNetwork.ts';
import { getPayableLevel } from '../../../utils/send/composedLevels.ts';
import { hasErrors } from '../../../utils/send/formErrors.ts';
import { EMPTY_PAYMENT_OUTPUT, SEND_FORM_DEFAULTS } from '../../../utils/send/SEND_FORM_DEFAULTS.ts';
import { getAccountMark } from '../../../utils/trade/getAccountMark.ts';
import { leaveRoomForAddress } from '../../../utils/trade/leaveRoomForAddress.ts';

/** What a form's draft keeps of its fee. Empty until the user chooses. */
export type FeeChoice = Partial<
  Pick<SendFormValues, 'selectedFee' | 'feePerUnit' | 'feeLimit' | 'estimatedFeeLimit'>
>;

interface Options {
  account: Account;
  /** Empty while it breaks a rule. */
  amount: string;
  /** All that there is, whatever the amount. */
  isMax: boolean;
  token?: string;
  fee: FeeChoice;
  onFeeChange(fee: FeeChoice): void;
  /**
   * Called with the largest payable amount, and only while isMax is set.
   */
  onMax(amount: string): void;
}

/**
 * Nobody's, and without any token: to pay those who have one already, or oneself, takes less gas. Contracts of tokens
 * often refuse to be paid themselves.
 */
const STRANGER = '0x1c3768c326efbd90bcdc71e81f7cbfc11a9c0abc';

/**
 * Ethereum gets the fixed address above, Bitcoin-type accounts the address that is looked up, and
 * other networks the account's own descriptor.
 */
const usePlaceholder = (account: Account) => {
  const actions = useActions({ getComposeAddressPlaceholder });
  const [found, setFound] = useState<string>();
  const find = useEffectEvent(() => actions.getComposeAddressPlaceholder(account));
  // Looked up once per mount; a later change of the account doesn't repeat it.
  useEffect(() => void find().then(setFound), []);
  // Comes after the hooks, which React needs to run in the same order on each render.
  if (account.networkType === 'ethereum') return STRANGER;
  // Until the lookup answers, the first change address stands in. Without either the result is
  // undefined, and composing starts with an empty address.
  return account.networkType === 'bitcoin'
    ? (found ?? account.addresses?.change[0]?.address)
    : account.descriptor;
};

/**
 * Composes the payment to a placeholder, as the provider's address isn't known yet: that prices the fee levels,
 * checks the funds and finds the largest amount. It is never signed.
 */
export const useProvisionalPayment = ({
  account,
  amount,
  isMax,
  token,
  fee,
  onFeeChange,
  onMax,
}: Options) => {
  const actions = useActions({ saveComposedTransactionInfo });
  const placeholder = usePlaceholder(account);
  const feeInfo = useFormFeeInfo(account);
  // The saved fee is spread last so that it overrides the defaults. Default values count only at
  // the start, so later fee props don't reset this form.
  const form = useForm<SendFormValues>({
    mode: 'onChange',
    defaultValues: { ...SEND_FORM_DEFAULTS, outputs: [EMPTY_PAYMENT_OUTPUT], ...fee },
  });
  const { control, setValue, formState } = form;
  const { composedLevels, isLoading, composeRequest, onFeeLevelChange } = useFormCompose({
    form,
    state: { account, network: getNetwork(account.symbol)!, feeInfo },
    // Uses isMax of the current render, so a maximum isn't written into the form once the user has
    // gone back to a typed amount.
    onResult: ({ max, feePerByte }) =>
      isMax && max && onMax(leaveRoomForAddress(max, feePerByte, account.symbol, placeholder)),
  });
  const { changeFeeLevel } = useFeeLevels({
    form,
    feeInfo,
    composedLevels,
    composeRequest,
    onChange: onFeeLevelChange,
  });

  const address = placeholder ?? '';
  // Blank under isMax, because onMax puts its figure into the caller's amount. If that figure came
  // through here, it would change the output and set off composing again.
  const paid = isMax ? '' : amount;
  // The output and the maximum flag are set before composeRequest, so that it finds the new values
  // in the form.
  useEffect(() => {
    setValue('outputs', [{ ...EMPTY_PAYMENT_OUTPUT, address, amount: paid, token: token ?? null }]);
    // 0 is the index of the only output, so undefined and not 0 means that no maximum is wanted.
    setValue('setMaxOutputId', isMax ? 0 : undefined);
    composeRequest();
  }, [address, paid, isMax, token, setValue, composeRequest]);

  const [selectedFee, feePerUnit, feeLimit, estimatedFeeLimit] = useWatch({
    control,
    name: ['selectedFee', 'feePerUnit', 'feeLimit', 'estimatedFeeLimit'],
  });
  // Callers pass a new function on each render; this way that alone doesn't run the effect below.
  const report = useEffectEvent(onFeeChange);
  useEffect(() => {
    // A custom fee is reported with all its fields, another level by its name alone. "normal" or
    // nothing gives an empty object, so an untouched fee leaves no trace in the draft.
    if (selectedFee === 'custom') report({ selectedFee, feePerUnit, feeLimit, estimatedFeeLimit });
    else report(selectedFee && selectedFee !== 'normal' ? { selectedFee } : {});
  }, [selectedFee, feePerUnit, feeLimit, estimatedFeeLimit]);

  return {
    isComposing: isLoading,
    error:
      formState.errors.outputs?.[0] &&
      (form.getFieldState('outputs.0.amount').error?.message as NestedMessage | undefined),
    isValid: !hasErrors(formState.errors),
    feeSelector: <FeeSelector showLabel {...{ form, account, feeInfo, composedLevels, changeFeeLevel }} />,
    resetFee: () => changeFeeLevel('normal'),
    /** Keeps the choice for the real payment. */
    keepFee() {
      // When no composed level is found, the rate and limit come from the form's own fields and
      // the fee is an empty string.
      const level = getPayableLevel(composedLevels, selectedFee);
      actions.saveComposedTransactionInfo({
        owner: getAccountMark(account),
        token,
        selectedFee: selectedFee ?? 'normal',
        composed: {
          fee: level?.fee ?? '',
          feePerByte: level?.feePerByte ?? feePerUnit,
          feeLimit: level?.feeLimit ?? feeLimit,
        },
      });
    },
  };
};
