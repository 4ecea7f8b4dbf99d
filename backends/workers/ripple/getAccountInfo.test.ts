import { expect, test } from 'vitest';
import { getAccountInfo } from './getAccountInfo.ts';
import type { LedgerSocket } from './LedgerSocket.ts';

test('the reserve is that of the last ledger before the reply', async () => {
  const reserve = { BASE: '10000000', OWNER: '2000000' };
  const getAccount = async () => {
    Object.assign(reserve, { BASE: '1000000', OWNER: '200000' });
    return { account_data: { Balance: '5000000', Sequence: 1, OwnerCount: 2 } };
  };
  const socket = { getAccount } as unknown as LedgerSocket;
  expect(await getAccountInfo(socket, reserve, { descriptor: 'r' })).toMatchObject({
    availableBalance: '3600000',
    misc: { reserve: '1400000' },
  });
});
