/*
 * Stores unfinished forms under string keys and drops those of removed accounts. Such keys end in
 * a slash and the account key; the slash matters, as removing account 'b' drops 'x/b' but not
 * 'x/ab'.
 */
import type { FormDraftsState } from '../../state/wallet/CoinmarketState.ts';
import { createReducer } from '../createReducer.ts';

export const formDrafts = createReducer<FormDraftsState>(
  {},
  {
    '@storage/loaded': (_, { payload }) => payload.wallet.formDrafts,
    '@formDraft/store-draft': (state, { key, formDraft }) => ({ ...state, [key]: formDraft }),
    '@formDraft/remove-draft': (state, { key }) => {
      const { [key]: _, ...others } = state;
      return others;
    },
    '@account/remove': (state, { payload }) =>
      Object.fromEntries(
        Object.entries(state).filter(([key]) => !payload.some((account) => key.endsWith(`/${account.key}`))),
      ),
  },
);
