import { expect, test } from 'vitest';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { pushTransaction } from './pushTransaction.ts';

const fail = (code: string) => ({ success: false as const, payload: { code, error: 'Gone' } });

test('a lost answer is looked up at the next backend when the old one was just ending', async () => {
  const lookups = [fail('veskar/worker_runtime'), success([{ tx: {} }])];
  const { dispatch, toasts } = createTestStore({
    pushTransaction: () => fail('veskar/websocket_runtime_error'),
    blockchainGetTransactions: () => lookups.shift()!,
  });
  const response = await dispatch(
    pushTransaction('0x00', createAccount({ symbol: 'eth', networkType: 'ethereum' })),
  );
  expect([response.success, toasts]).toEqual([true, []]);
});
