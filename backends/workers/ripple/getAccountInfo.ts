import { decimal } from '../../decimal.ts';
import { need, needRecords, readAmount, readCount, readRecord } from '../../fields.ts';
import type { AccountInfoRequest } from '../../messages.ts';
import type { AccountInfo } from '../../records.ts';
import { type LedgerTransaction, transformTransaction } from '../../ripple/transformTransaction.ts';
import { LedgerError, type LedgerSocket, type Reserve } from './LedgerSocket.ts';

const PAGE = 25;

/** The account in one of the ledgers. */
const readAccount = async (socket: LedgerSocket, descriptor: string, ledger: 'validated' | 'current') => {
  const answer = readRecord(await socket.getAccount(descriptor, ledger));
  const data = readRecord(answer?.account_data);
  return {
    balance: need(readAmount(data?.Balance)),
    sequence: need(readCount(data?.Sequence)),
    ownerCount: readCount(data?.OwnerCount) ?? 0,
    queued: readCount(readRecord(answer?.queue_data)?.txn_count) ?? 0,
  };
};

/** A reserve that has grown may be more than the account holds. */
const getAvailable = (balance: string, reserve: string): string => {
  const available = decimal(balance).minus(reserve);
  return available.isNegative() ? '0' : available.toFixed();
};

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
    const { balance, sequence, ownerCount } = await readAccount(socket, descriptor, 'validated');
    const reserve = decimal(current.OWNER).times(ownerCount).plus(current.BASE).toFixed();
    account.misc = { sequence, reserve };
    account.balance = balance;
    account.availableBalance = getAvailable(balance, reserve);
    account.empty = false;
  } catch (error) {
    // Nobody has paid to this address yet.
    if (error instanceof LedgerError && error.error === 'actNotFound') {
      return { ...account, misc: { sequence: 0, reserve: current.BASE } };
    }
    throw error;
  }

  try {
    const { balance, sequence, queued } = await readAccount(socket, descriptor, 'current');
    account.misc!.sequence = sequence;
    account.availableBalance = getAvailable(balance, account.misc!.reserve!);
    account.history.unconfirmed = queued;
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
  account.history.transactions = needRecords(page?.transactions).flatMap(
    ({ tx, meta }) =>
      transformTransaction(descriptor, { ...readRecord(tx), meta } as LedgerTransaction) ?? [],
  );
  // A marker leads to more: a server that has nothing there lacks the old history.
  const isCut = marker && needRecords(page?.transactions).length === 0;
  account.marker = readRecord(page?.marker) ?? (isCut ? readRecord(marker) : undefined);
  return account;
};
