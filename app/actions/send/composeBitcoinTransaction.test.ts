/*
 * Checks how composed Bitcoin payments are judged and which errors become toasts, with
 * `composeTransaction` replaced by fixed answers, so that no real inputs are needed.
 */
import { expect, test } from 'vitest';
import type { ComposeState } from '../../state/wallet/SendState.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, failure, success } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { EMPTY_PAYMENT_OUTPUT, SEND_FORM_DEFAULTS } from '../../utils/send/SEND_FORM_DEFAULTS.ts';
import { composeAction } from './composeAction.ts';

/**
 * The empty lists have to be there: without `utxo` or `addresses`, composing ends before the
 * library is asked.
 */
const compose: ComposeState = {
  account: createAccount({ utxo: [], addresses: { used: [], unused: [], change: [] } }),
  network: getNetwork('btc')!,
  feeInfo: {
    blockHeight: 1,
    blockTime: 10,
    minFee: 1,
    maxFee: 9,
    levels: [{ label: 'normal', feePerUnit: '1', blocks: 1 }],
  },
};
const values = { ...SEND_FORM_DEFAULTS, outputs: [EMPTY_PAYMENT_OUTPUT], setMaxOutputId: 0 };

// The limit itself still passes: 100,000 bytes keep the library's 'nonfinal', and one more byte
// turns the result into an error.
test.each([
  [100_000, 'nonfinal'],
  [100_001, 'error'],
])('a payment of %i bytes is %s: nodes pass on no larger one', async (bytes, type) => {
  // Gives one result per fee level, as results are matched to levels by their index.
  const { dispatch } = createTestStore({
    composeTransaction: ({ feeLevels }: { feeLevels: object[] }) =>
      success(feeLevels.map(() => ({ type: 'nonfinal', bytes, fee: '1', feePerByte: '1' }))),
  });
  expect(await dispatch(composeAction(values, compose))).toMatchObject({ normal: { type } });
});

test.each([
  [undefined, ['sign-tx-error']],
  [true, []],
])('a lost line is told of the form, but not while a payment is on its way (%s)', async (isPushing, told) => {
  // The flag silences only the toast; the failed call composes nothing in either row.
  const state = createState({ wallet: { send: { isPushing } } });
  const { dispatch, toasts } = createTestStore(
    { composeTransaction: () => failure('Backend disconnected') },
    { state },
  );
  await dispatch(composeAction(values, compose));
  expect(toasts.map(({ entry }) => entry.type)).toEqual(told);
});
