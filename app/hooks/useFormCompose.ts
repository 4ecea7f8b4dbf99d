import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { FieldError, FieldPath, UseFormReturn } from 'react-hook-form';
import { composeAction } from '../actions/send/composeAction.ts';
import { signAction } from '../actions/send/signAction.ts';
import type { FormFeeLevel } from '../state/wallet/FeesState.ts';
import type {
  ComposedLevels,
  ComposeState,
  FailedTx,
  PrecomposedTx,
  SendFormValues,
} from '../state/wallet/SendState.ts';
import { findFallbackLevel, getPayableLevel } from '../utils/send/composedLevels.ts';
import { COMPOSE_ERROR, hasErrors, listComposeErrorFields } from '../utils/send/formErrors.ts';
import { useActions } from './useActions.ts';
import { useDebounce } from './useDebounce.ts';

export type SendForm = UseFormReturn<SendFormValues>;
export type SendField = FieldPath<SendFormValues>;
type Label = FormFeeLevel['label'];

interface Options {
  form: SendForm;
  /** Nothing is composed without it. Another `account` or `feeInfo` composes again, so memoise them. */
  state?: ComposeState;
  /** Shows the errors of requests that name no field; without it, every amount. */
  defaultField?: SendField;
  /** Which of the levels that work replaces one that doesn't. */
  fallback?: 'first' | 'last';
  /** The form has taken over a result that can be paid. */
  onResult?(result: Exclude<PrecomposedTx, FailedTx>): void;
}

/** Keeps the composed levels in step with a form: they are absent from a change until its answer. */
export const useFormCompose = (options: Options) => {
  const actions = useActions({ composeAction, signAction });
  const [shown, setShown] = useState<{ composedLevels?: ComposedLevels; isComposing?: boolean }>({});
  const [isSigning, setIsSigning] = useState(false);
  const latest = useRef(options);
  useLayoutEffect(() => {
    latest.current = options;
  });

  const debounce = useDebounce();
  const [{ cancel, refresh, ...operations }] = useState(() => {
    const { getValues, setValue, getErrors, setError, clearErrors } = options.form;
    let levels: ComposedLevels | undefined;
    let requests = 0;
    let target: SendField | undefined;

    const show = (composedLevels?: ComposedLevels, isComposing = false) => {
      levels = composedLevels;
      setShown({ composedLevels, isComposing });
    };

    const clearComposeErrors = () => {
      for (const field of listComposeErrorFields(getErrors())) clearErrors(field as SendField);
    };

    const listErrorFields = (): SendField[] => {
      const field = target ?? latest.current.defaultField;
      if (field) return [field];
      const amounts = getValues('outputs').flatMap(({ type }, index) =>
        type === 'payment' ? [`outputs.${index}.amount` as const] : [],
      );
      return amounts.length ? amounts : ['outputs.0.dataHex'];
    };

    const apply = (result?: PrecomposedTx) => {
      clearComposeErrors();
      if (!result) return;
      if (result.type !== 'error') {
        latest.current.onResult?.(result);
        setValue('estimatedFeeLimit', result.estimatedFeeLimit);
      } else if (result.errorMessage) {
        const error = { type: COMPOSE_ERROR, message: result.errorMessage } as unknown as FieldError;
        for (const field of listErrorFields()) setError(field, error);
      } else console.warn('Compose unexpected error', result.error);
    };

    const chooseLevel = (composed: ComposedLevels) => {
      const label = findFallbackLevel(composed, getValues(), latest.current.fallback ?? 'last');
      const custom = label === 'custom' && getPayableLevel(composed, label);
      if (custom) {
        setValue('feePerUnit', custom.feePerByte);
        setValue('feeLimit', custom.feeLimit ?? '');
      }
      if (label) setValue('selectedFee', label);
      // Where the network lacks the form's level and no other works, any of them tells why.
      apply(composed[getValues('selectedFee') ?? 'normal'] ?? Object.values(composed)[0]);
    };

    const cancel = () => ++requests;

    const schedule = (delay?: number) => {
      const request = cancel();
      show(undefined, true);
      clearComposeErrors();
      void debounce(async () => {
        if (request !== requests) return;
        const { state } = latest.current;
        const canCompose = state && !hasErrors(getErrors());
        const composed = canCompose
          ? await actions.composeAction(structuredClone(getValues()), state)
          : undefined;
        if (request !== requests) return;
        show(composed);
        if (composed) chooseLevel(composed);
      }, delay);
    };

    return {
      cancel,
      refresh: () => schedule(requests ? undefined : 0),

      /** To be called with every change of the payment. @param field shows the error, if there is one */
      composeRequest(field?: SendField) {
        target = field;
        schedule();
      },

      onFeeLevelChange(previous: Label | undefined, next: Label) {
        // The fields of a custom fee leave with the custom level, and their errors would be hidden.
        if (target === 'feePerUnit' || target === 'feeLimit') target = undefined;
        const result = levels?.[next === 'custom' ? (previous ?? 'normal') : next];
        if (!result) return schedule();
        show({ ...levels, [next]: result });
        apply(result);
      },

      /** True when the payment was signed, reviewed and taken by the backend. */
      async signTransaction() {
        const values = getValues();
        const result = levels?.[values.selectedFee ?? 'normal'];
        if (result?.type !== 'final' || hasErrors(getErrors())) return undefined;
        setIsSigning(true);
        const response = await actions.signAction(values, result).finally(() => setIsSigning(false));
        return response?.success;
      },
    };
  });

  const { account, feeInfo } = options.state ?? {};
  useEffect(() => {
    if (!account || !feeInfo) return;
    refresh();
    return () => void cancel();
  }, [account, feeInfo, refresh, cancel]);

  return { ...operations, composedLevels: shown.composedLevels, isLoading: !!shown.isComposing || isSigning };
};
