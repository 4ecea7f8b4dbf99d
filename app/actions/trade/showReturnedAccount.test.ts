/*
 * Checks that a purchase's return reveals the hidden account that it belongs to, and no other,
 * whichever of the two comes first.
 */
import { expect, test } from 'vitest';
import { createState } from '../../testing/createState.ts';
import { createTestStore } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { getAccountMark } from '../../utils/trade/getAccountMark.ts';
import { followReturn } from './providerPages.ts';

const empty = { empty: true, visible: false, index: 1 };
const bought = createAccount({ ...empty, descriptor: 'second' });
/**
 * Shares its index with the bought account but not its descriptor or device state, so matching by
 * index alone would reveal the wrong one.
 */
const other = createAccount({ ...empty, descriptor: 'third', deviceState: 'other@A:1' });

test.each(['before', 'after'])(
  "a purchase into an account that is still empty shows it, found %s the provider's return",
  async (when) => {
    const accounts = when === 'before' ? [other, bought] : [];
    const { dispatch, getState } = createTestStore({}, { state: createState({ wallet: { accounts } }) });
    await dispatch(
      followReturn({
        kind: 'detail',
        account: { symbol: 'btc', accountType: 'normal', accountIndex: 1 },
        owner: getAccountMark(bought),
        paymentId: 'payment',
      }),
    );
    // Here the return was followed while the store held no accounts, so its owner has to be
    // remembered until they are created.
    if (when === 'after')
      for (const payload of [other, bought]) dispatch({ type: '@account/create', payload });
    expect(getState().wallet.accounts.map(({ visible }) => visible)).toEqual([false, true]);
  },
);
