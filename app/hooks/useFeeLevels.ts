import { useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { useWatch } from 'react-hook-form';
import { setLastUsedFeeLevel } from '../actions/wallet/walletSettingsActions.ts';
import type { Account } from '../state/wallet/Account.ts';
import type { FormFeeInfo, FormFeeLevel } from '../state/wallet/FeesState.ts';
import type { ComposedLevels } from '../state/wallet/SendState.ts';
import { Decimal } from '../utils/amount/Decimal.ts';
import { getNetwork } from '../utils/network/getNetwork.ts';
import { getPayableLevel } from '../utils/send/composedLevels.ts';
import { customLevel, getFormFeeInfo } from '../utils/send/feeLevels.ts';
import { LACKS_GAS_LIMIT } from '../utils/send/singleOutput.ts';
import { useActions } from './useActions.ts';
import type { SendField, SendForm } from './useFormCompose.ts';
import { useSelector } from './useSelector.ts';

type Label = FormFeeLevel['label'];

/** The fees of an account's network as a form offers them. */
export const useFormFeeInfo = ({ symbol }: Pick<Account, 'symbol'>): FormFeeInfo => {
  const fees = useSelector(({ wallet }) => wallet.fees[symbol]!);
  return useMemo(() => getFormFeeInfo(getNetwork(symbol)!, fees), [symbol, fees]);
};

interface Options {
  form: SendForm;
  feeInfo?: FormFeeInfo;
  composedLevels?: ComposedLevels;
  composeRequest(field?: SendField): void;
  onChange?(previous: Label | undefined, next: Label): void;
  /** The next form of this network starts with the user's choice. */
  saveLastUsedFee?: boolean;
}

const CUSTOM_FIELDS = ['feePerUnit', 'feeLimit'] as const;

/** Keeps a form's fee fields together. The level at the start is the form's default of `selectedFee`. */
export const useFeeLevels = ({
  form,
  feeInfo,
  composedLevels,
  composeRequest,
  onChange,
  saveLastUsedFee,
}: Options) => {
  const { control, getValues, setValue, getErrors, clearErrors, subscribe, trigger } = form;
  const actions = useActions({ setLastUsedFeeLevel });
  const selectedFee = useWatch({ control, name: 'selectedFee' });

  /** The gas limit that the user was last offered. Another one is their own, and stays as it is typed. */
  const offeredLimit = useRef(getValues('estimatedFeeLimit') || getValues('feeLimit'));
  const offerLimit = useEffectEvent((estimate: string) => {
    const limit = getValues('feeLimit');
    const isOwn = !!limit && limit !== offeredLimit.current;
    offeredLimit.current = estimate;
    if (isOwn) void trigger('feeLimit');
    else setValue('feeLimit', estimate, { shouldValidate: true });
  });

  const onCustomEdit = useEffectEvent(async (field: (typeof CUSTOM_FIELDS)[number]) => {
    composeRequest(field);
    if (!saveLastUsedFee || !(await trigger(field)) || CUSTOM_FIELDS.some((name) => getErrors(name))) return;
    const { feePerUnit, feeLimit } = getValues();
    if (feePerUnit) actions.setLastUsedFeeLevel(customLevel(feePerUnit, feeLimit));
  });

  useEffect(
    () =>
      subscribe({
        name: [...CUSTOM_FIELDS, 'estimatedFeeLimit'],
        exact: true,
        formState: { values: true },
        callback: ({ name, values }) => {
          if (values.selectedFee !== 'custom') return;
          if (name === 'feePerUnit' || name === 'feeLimit') void onCustomEdit(name);
          if (name === 'estimatedFeeLimit' && values.estimatedFeeLimit) offerLimit(values.estimatedFeeLimit);
        },
      }),
    [subscribe],
  );

  const changeFeeLevel = (next: Label) => {
    const { selectedFee: previous, estimatedFeeLimit } = getValues();
    if (next === previous || !feeInfo) return;
    const findLevel = (label: Label) => feeInfo.levels.find((level) => level.label === label);

    // Before the level changes, so that they don't count as edits.
    if (next === 'custom') {
      const level = findLevel(previous ?? 'normal');
      const composed = getPayableLevel(composedLevels, previous);
      const rate = (previous && composed?.feePerByte) || level?.feePerUnit || 0;
      setValue('feePerUnit', Decimal.max(rate, feeInfo.minFee).toFixed());
      const usualLimit = composed?.feeLimit || estimatedFeeLimit || level?.feeLimit || '';
      // Where the user has to find out the limit, an earlier payment's would look like the right one.
      offeredLimit.current = composedLevels?.[previous ?? 'normal'] === LACKS_GAS_LIMIT ? '' : usualLimit;
      setValue('feeLimit', offeredLimit.current);
    }
    setValue('selectedFee', next);
    if (previous === 'custom' && CUSTOM_FIELDS.some((name) => getErrors(name))) {
      for (const name of CUSTOM_FIELDS) setValue(name, '');
      clearErrors(CUSTOM_FIELDS);
      composeRequest();
    }
    onChange?.(previous, next);
    if (saveLastUsedFee && next !== 'custom') actions.setLastUsedFeeLevel(findLevel(next));
  };

  return { changeFeeLevel, selectedFee };
};
