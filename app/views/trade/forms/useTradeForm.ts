import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { getDraft, removeDraft, saveDraft } from '../../../actions/trade/formDraftActions.ts';
import { requestOffers } from '../../../actions/trade/quoteActions.ts';
import { useActions } from '../../../hooks/useActions.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { FlowType } from '../../../state/wallet/CoinmarketState.ts';
import type { QuoteRequest } from '../../../state/wallet/partnerRecords.ts';
import { isChanged } from '../../../utils/isChanged.ts';
import type { AmountLimits } from '../../../utils/trade/quotes.ts';

const DRAFT_DELAY = 200;

interface Options<Values> {
  /** Other than the defaults, where there is no draft. */
  initial?: Partial<Values>;
  /** A draft may name what is no longer there. */
  isUsable?(draft: Values): boolean;
}

/** A form's values, from its draft or its defaults, and the limits that the providers have named. */
export const useTradeForm = <Values extends object>(
  type: FlowType,
  account: Account,
  defaults: Values,
  { initial, isUsable = () => true }: Options<Values> = {},
) => {
  const actions = useActions({ getDraft, requestOffers });
  const [values, setValues] = useState(() => {
    const draft = { ...defaults, ...initial, ...(actions.getDraft(type, account.key) as Partial<Values>) };
    return isUsable(draft) ? draft : defaults;
  });
  const [limits, setLimits] = useState<AmountLimits>();
  const choices = useRef(0);
  const change = (fields: Partial<Values>) => setValues((old) => ({ ...old, ...fields }));

  return {
    type,
    account,
    defaults,
    values,
    limits,
    change,
    /** For what the limits depend on: a currency, a coin, a country. */
    choose(fields: Partial<Values>) {
      choices.current++;
      change(fields);
      setLimits(undefined);
    },
    async submit(request: QuoteRequest) {
      const before = choices.current;
      const answer = await actions.requestOffers(type, account, request);
      if (before === choices.current) setLimits(answer);
    },
  };
};

type TradeFormState<Values extends object> = ReturnType<typeof useTradeForm<Values>>;

/** Keeps a valid form as the account's draft. Gives the way to clear it, while it differs from its defaults. */
export const useFormDraft = <Values extends object>(
  form: TradeFormState<Values>,
  isValid: boolean,
  onClear?: () => void,
) => {
  const { type, account, defaults, values } = form;
  const actions = useActions({ saveDraft, removeDraft });
  const isDirty = isChanged(values, defaults);
  const isWaiting = useRef(false);
  const keep = useEffectEvent(() => {
    if (!isWaiting.current) return;
    isWaiting.current = false;
    if (!isDirty) actions.removeDraft(type, account.key);
    else if (isValid) actions.saveDraft(type, account.key, values);
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: each change starts the pause anew
  useEffect(() => {
    isWaiting.current = true;
    const timer = setTimeout(keep, DRAFT_DELAY);
    return () => clearTimeout(timer);
  }, [values, isValid]);
  // The form may be left within the pause.
  useEffect(() => () => keep(), []);

  const clear = () => {
    onClear?.();
    form.choose(defaults);
  };
  return isDirty ? clear : undefined;
};
