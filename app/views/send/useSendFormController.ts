import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { useFieldArray, useForm } from 'react-hook-form';
import { fillSendForm, PROTOCOL_TO_NETWORK } from '../../actions/protocol/protocolActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { getDraft, importRequest } from '../../actions/send/sendFormActions.ts';
import { getLastUsedFeeLevel, setLastUsedFeeLevel } from '../../actions/wallet/walletSettingsActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useFeeLevels, useFormFeeInfo } from '../../hooks/useFeeLevels.ts';
import { type SendField, useFormCompose } from '../../hooks/useFormCompose.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { ImportedPayment } from '../../state/UserModalPayload.ts';
import type { ComposeState, SendFormValues } from '../../state/wallet/SendState.ts';
import { findCoinRates } from '../../utils/amount/findCoinRates.ts';
import { checkPayments } from '../../utils/send/checkPayments.ts';
import { listInvalidFields } from '../../utils/send/formErrors.ts';
import { getImportedOutputs, getValuesOnLoad, toCurrencyOption } from '../../utils/send/formValues.ts';
import { createSendOperations, type SendSetting } from './createSendOperations.ts';
import type { SendContextValue } from './SendContext.ts';
import { useDraft } from './useDraft.ts';

/** The send form of one account: its owner gives it the account's key as its own. */
export const useSendFormController = ({ account, network }: Pick<ComposeState, 'account' | 'network'>) => {
  const actions = useActions({
    getDraft,
    getLastUsedFeeLevel,
    setLastUsedFeeLevel,
    importRequest,
    fillSendForm,
    goto,
  });
  const feeInfo = useFormFeeInfo(account);
  const fiatRates = useSelector(
    ({ wallet }) => findCoinRates(wallet.fiat.coins, { symbol: account.symbol })?.current?.rates,
  );
  const localCurrency = useSelector(({ wallet }) => wallet.settings.localCurrency);
  const localCurrencyOption = useMemo(() => toCurrencyOption(localCurrency), [localCurrency]);
  const load = (given?: Partial<SendFormValues>) =>
    getValuesOnLoad(network, localCurrencyOption, given, actions.getLastUsedFeeLevel());

  const [start] = useState(() => {
    const draft = actions.getDraft(account.key);
    return { values: load(draft), hasDraft: !!draft };
  });
  const form = useForm<SendFormValues>({ mode: 'onChange', defaultValues: start.values });
  const {
    fields: outputs,
    append,
    remove,
    replace,
  } = useFieldArray({ control: form.control, name: 'outputs' });
  const { isDirty, markChanged, discard } = useDraft(account.key, form, start.hasDraft);

  const { composedLevels, isLoading, composeRequest, ...compose } = useFormCompose({
    form,
    state: { account, network, feeInfo },
    fallback: 'first',
    onResult: ({ max }) => {
      const index = form.getValues('setMaxOutputId');
      if (index !== undefined && max) context.setAmount(index, max);
      markChanged();
    },
  });

  // Until the user changes something, a draft is worth what it is worth now.
  const isUntouched = useRef(start.hasDraft);
  const context: SendContextValue = useMemo(() => {
    const composeTransaction = (field?: SendField) => {
      isUntouched.current = false;
      markChanged();
      composeRequest(field);
    };
    const setting: SendSetting = {
      form,
      account,
      network,
      feeInfo,
      fiatRates,
      localCurrencyOption,
      composeTransaction,
    };
    return { ...setting, ...createSendOperations(setting, { append, remove, replace }) };
  }, [
    form,
    account,
    network,
    feeInfo,
    fiatRates,
    localCurrencyOption,
    markChanged,
    composeRequest,
    append,
    remove,
    replace,
  ]);

  const { changeFeeLevel } = useFeeLevels({
    form,
    feeInfo,
    composedLevels,
    composeRequest: context.composeTransaction,
    saveLastUsedFee: true,
    onChange: (previous, next) => {
      compose.onFeeLevelChange(previous, next);
      markChanged();
    },
  });

  useEffect(() => {
    if (!isUntouched.current) return;
    for (const [index, output] of context.form.getValues('outputs').entries())
      if (output.type === 'payment') context.calculateFiat(index, output.amount);
  }, [context]);

  // What was too much may be there now. A draft's token may have gone, and its data may be older than its rules.
  useEffect(() => {
    const {
      outputs: [first],
      setMaxOutputId,
      ethereumDataHex,
    } = form.getValues();
    const fields = listInvalidFields(form.getErrors()).filter((name) => name.endsWith('.amount'));
    const hasToken =
      account.networkType === 'ethereum' && first?.type === 'payment' && first.token && first.amount;
    if (hasToken && setMaxOutputId === undefined) fields.push('outputs.0.amount');
    if (ethereumDataHex) fields.push('ethereumDataHex', 'ethereumDataAscii');
    if (fields.length) void form.trigger(fields as SendField[]);
  }, [account, form]);

  const link = useSelector(({ protocol }) => protocol.sendForm);
  const fillFromLink = useEffectEvent((address: string, amount?: string) => {
    const index = form.getValues('outputs').findIndex(({ type }) => type === 'payment');
    // The new recipient's fields have to be there, or nothing would check them.
    if (index < 0) return context.addOutput();
    actions.fillSendForm(false);
    context.fillRequest(index, { address, amount });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: again once there is a recipient to fill
  useEffect(() => {
    const { shouldFillSendForm, scheme = '', address = '', amount } = link;
    if (shouldFillSendForm && PROTOCOL_TO_NETWORK[scheme] === network.symbol) fillFromLink(address, amount);
  }, [link, network.symbol, outputs]);

  // An import goes on in effects, each of which needs what the one before has brought to the screen: the dialog's rows
  // replace the whole form, with their errors, as their fields aren't there to check them; then the fee is checked.
  const lacksTaproot = useSelector(({ orvel }) => !!orvel.device?.unavailableCapabilities?.taproot);
  const [rows, setRows] = useState<ImportedPayment[]>();
  const [imports, setImports] = useState(0);
  const takeRows = useEffectEvent((rows: ImportedPayment[]) => {
    const imported = getImportedOutputs(rows, context, localCurrencyOption, fiatRates);
    form.reset(load({ outputs: imported }));
    // Their fields come in slices, and nothing may be composed or saved unchecked meanwhile.
    const hasRate = !!fiatRates?.[localCurrencyOption.value];
    for (const { name, message } of checkPayments(imported, context, { lacksTaproot, hasRate }))
      form.setError(name, { type: 'validate', message });
    context.composeTransaction();
    setImports((count) => count + 1);
  });
  // Here the balance and the rates are those of now, not of when the dialog opened.
  useEffect(() => {
    if (rows) takeRows(rows);
  }, [rows]);
  // The reset has cleared a custom fee's errors too.
  useEffect(() => {
    if (imports) void form.trigger(['feePerUnit', 'feeLimit']);
  }, [imports, form]);

  const loadTransaction = async () => setRows(await actions.importRequest());

  const resetContext = () => {
    actions.setLastUsedFeeLevel();
    form.reset(load());
    composeRequest();
    discard();
  };

  // The draft of a payment that was told as lost goes once that arrives all the same. What is being sent has none either.
  const isOver = useSelector(({ wallet }) => !wallet.send.drafts[account.key] && !wallet.send.isPushing);
  const clearPaid = useEffectEvent(() => {
    if (!isUntouched.current) return;
    isUntouched.current = false;
    resetContext();
  });
  useEffect(() => {
    if (isOver) clearPaid();
  }, [isOver]);

  const signTransaction = async () => {
    if (!(await compose.signTransaction())) return;
    resetContext();
    await actions.goto('wallet-index', undefined, true);
  };

  return {
    context,
    outputs,
    imports,
    composedLevels,
    isLoading,
    isDirty,
    changeFeeLevel,
    loadTransaction,
    resetContext,
    signTransaction,
  };
};
