/*
 * Updates the fees twice in one store: a usable second estimate replaces the first, cut to maxFee
 * if higher (10,000 gwei is 10000000000000 wei), while zero or less leaves 7000000000 in place.
 */
import { expect, test } from 'vitest';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { updateFeeInfo } from './updateFeeInfo.ts';

/**
 * The level carries no label, so it is stored as 'normal'.
 */
const estimate = (feePerUnit: string) =>
  success({ blockTime: -1, minFee: 1, maxFee: 10_000, levels: [{ feePerUnit, feeLimit: '21000' }] });

test.each([
  ['30000000000', '30000000000'],
  ['50000000000000', '10000000000000'],
  ['0', '7000000000'],
  ['-1', '7000000000'],
  ['', '7000000000'],
])("an estimate of %j wei for Ethereum's gas makes a level of %s", async (answer, level) => {
  const answers = ['7000000000', answer];
  const { dispatch, getState } = createTestStore({
    blockchainEstimateFee: () => estimate(answers.shift()!),
  });
  await dispatch(updateFeeInfo('eth'));
  await dispatch(updateFeeInfo('eth'));
  expect(getState().wallet.fees.eth!.levels).toMatchObject([{ label: 'normal', feePerUnit: level }]);
});
