import { createReducer } from '../createReducer.ts';

/** The values of trade forms by the form's type and the account's key. */
export type FormDraftsState = Record<string, unknown>;

export const formDrafts = createReducer<FormDraftsState>(
  {},
  {
    '@storage/loaded': (_, { payload }) => payload.wallet.formDrafts,
    '@formDraft/store-draft': (state, { key, formDraft }) => ({ ...state, [key]: formDraft }),
    '@formDraft/remove-draft': (state, { key }) => {
      const { [key]: _, ...others } = state;
      return others;
    },
  },
);
