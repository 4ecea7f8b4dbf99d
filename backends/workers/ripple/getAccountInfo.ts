import { decimal } from '../../decimal.ts';
import type { AccountInfoRequest } from '../../messages.ts';
import type { AccountInfo } from '../../records.ts';
import { transformTransaction } from '../../ripple/transformTransaction.ts';
import { LedgerError, type LedgerSocket, type Reserve } from './LedgerSocket.ts';

const PAGE = 25;

/** An account as the ledger holds it; what it must keep as a reserve can't be spent. */
export const getAccountInfo = async (
  socket: LedgerSocket,
  /** Changes with every ledger, also while a reply is awaited. */
  current: Reserve,
  { descriptor, details, from, to, pageSize, marker }: AccountInfoRequest,
): Promise<AccountInfo> => {
  const account: AccountInfo = {
    descriptor,
    balance: '0',
    availableBalance: '0',
    empty: true,
    history: { total: -1, unconfirmed: 0 },
  };

  try {
    const { account_data } = await socket.getAccount(descriptor, 'validated');
    const { Balance, Sequence, OwnerCount } = account_data;
    const reserve = decimal(current.OWNER)
      .times(OwnerCount || 0)
      .plus(current.BASE)
      .toFixed();
    account.misc = { sequence: Sequence, reserve };
    account.balance = Balance;
    account.availableBalance = decimal(Balance).minus(reserve).toFixed();
    account.empty = false;
  } catch (error) {
    // Nobody has paid to this address yet.
    if (error instanceof LedgerError && error.error === 'actNotFound') {
      return { ...account, misc: { sequence: 0, reserve: current.BASE } };
    }
    throw error;
  }

  try {
    const { account_data, queue_data } = await socket.getAccount(descriptor, 'current');
    account.misc!.sequence = account_data.Sequence;
    account.availableBalance = decimal(account_data.Balance).minus(account.misc!.reserve!).toFixed();
    account.history.unconfirmed = queue_data?.txn_count ?? 0;
  } catch (error) {
    // The validated ledger's values are good enough, unless nobody answers any more.
    if (!(error instanceof LedgerError)) throw error;
  }

  if (details !== 'txs') return account;
  const page = await socket.getTransactions({
    account: descriptor,
    ledger_index_min: from || undefined,
    ledger_index_max: to || undefined,
    limit: pageSize || PAGE,
    marker,
  });
  account.history.transactions = page.transactions.map(({ tx, meta }) =>
    transformTransaction(descriptor, { ...tx, meta }),
  );
  account.marker = page.marker;
  return account;
};
