/*
 * Keeps the drafts of send forms by account key, beside the data of the one transaction that is
 * being composed, signed and pushed. The drafts outlive a dispose, which drops all the other
 * fields together.
 */
import type { SendState } from '../../state/wallet/SendState.ts';
import { getAccountKey } from '../../utils/account/accountIdentity.ts';
import { createReducer } from '../createReducer.ts';

/**
 * Keys without a draft are ignored, so removing an account that never had one does no harm.
 */
const removeDrafts = (state: SendState, keys: string[]): SendState => ({
  ...state,
  drafts: Object.fromEntries(Object.entries(state.drafts).filter(([key]) => !keys.includes(key))),
});

/**
 * A sign request without a payload clears both precomposed fields. A push request ends an earlier
 * isPushing, which the push itself sets again.
 */
export const send = createReducer<SendState>(
  { drafts: {} },
  {
    '@storage/loaded': (_, { payload }) => payload.wallet.send,
    '@send/store-draft': (state, { key, formState }) => ({
      ...state,
      drafts: { ...state.drafts, [key]: formState },
    }),
    '@send/remove-draft': (state, { key }) => removeDrafts(state, [key]),
    '@account/remove': (state, { payload }) =>
      removeDrafts(
        state,
        payload.map(({ descriptor, symbol, deviceState }) => getAccountKey(descriptor, symbol, deviceState)),
      ),
    '@send/request-sign-transaction': (state, { payload }) => ({
      ...state,
      precomposedTx: payload?.transactionInfo,
      precomposedForm: payload?.formValues,
    }),
    '@send/request-push-transaction': (state, { payload: signedTx }) => ({
      ...state,
      signedTx,
      isPushing: undefined,
    }),
    '@send/push-transaction': (state) => ({ ...state, isPushing: true }),
    '@send/send-raw': (state, { payload: sendRaw }) => ({ ...state, sendRaw }),
    '@send/dispose': ({ drafts }) => ({ drafts }),
  },
);
