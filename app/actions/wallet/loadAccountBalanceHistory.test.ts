import { expect, test } from 'vitest';
import { PriceService } from '../../services/PriceService.ts';
import { createDeferred } from '../../state/createDeferred.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { loadAccountBalanceHistory } from './loadAccountBalanceHistory.ts';

test('missing rates come from the price service, and a newer request replaces an older one', async () => {
  const account = createAccount();
  const day = (received: string) =>
    success([{ time: 86_400, txs: 1, received, sent: '0', rates: { usd: -1 } }]);
  const late = createDeferred<ReturnType<typeof day>>();
  const answers = [late.promise, day('200000000')];
  const prices = new PriceService(async () => ({ market_data: { current_price: { usd: 7 } } }));
  const { dispatch, getState } = createTestStore(
    { blockchainGetAccountBalanceHistory: () => answers.shift()! },
    { state: createState({ wallet: { accounts: [account] } }), services: { prices } },
  );

  const older = dispatch(loadAccountBalanceHistory(account));
  await dispatch(loadAccountBalanceHistory(account));
  late.resolve(day('100000000'));
  await older;
  expect(getState().wallet.graph.data).toMatchObject([{ data: [{ balance: '2', rates: { usd: 7 } }] }]);
});
