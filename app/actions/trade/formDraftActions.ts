/*
 * Reads, stores and removes the form draft of a trade flow for one account. Each action builds its
 * key through the same helper, from the flow's draft name and the account key, so that what one
 * stores the others find.
 */
import type { FlowType } from '../../state/wallet/CoinmarketState.ts';
import { TRADE_FLOWS } from '../../tables/TRADE_FLOWS.ts';
import { getFormDraftKey } from '../../utils/trade/getFormDraftKey.ts';
import type { Thunk } from '../Thunk.ts';

const keyOf = (type: FlowType, accountKey: string) => getFormDraftKey(TRADE_FLOWS[type].draft, accountKey);

export const getDraft =
  (type: FlowType, accountKey: string): Thunk<unknown> =>
  (_dispatch, getState) =>
    getState().wallet.formDrafts[keyOf(type, accountKey)];

export const saveDraft =
  (type: FlowType, accountKey: string, formDraft: object): Thunk =>
  (dispatch) =>
    void dispatch({ type: '@formDraft/store-draft', key: keyOf(type, accountKey), formDraft });

export const removeDraft =
  (type: FlowType, accountKey: string): Thunk =>
  (dispatch) => {
    // Without a stored draft, no action reaches the store.
    if (dispatch(getDraft(type, accountKey))) {
      dispatch({ type: '@formDraft/remove-draft', key: keyOf(type, accountKey) });
    }
  };
