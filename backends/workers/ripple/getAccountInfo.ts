import { decimal } from '../../decimal.ts';
import {
  type Fields,
  need,
  needRecords,
  readAmount,
  readCount,
  readRecord,
  readRecords,
} from '../../fields.ts';
import type { AccountInfoRequest } from '../../messages.ts';
import type { AccountInfo } from '../../records.ts';
import { type LedgerTransaction, transformTransaction } from '../../ripple/transformTransaction.ts';
import { LedgerError, type LedgerSocket, type Reserve } from './LedgerSocket.ts';

const PAGE = 25;

/** What came before it is lost to every server. */
const FIRST_LEDGER = 32_570;

/** What a server says that has none of the ledgers asked for. */
const LACKS_LEDGERS = ['lgrIdxsInvalid', 'lgrIdxMalformed', 'invalidLgrRange'];

/**
 * The ledger that held the account's transaction before these, as far as they tell; 0 before its very first.
 *
 * @param id of the account's record. What only concerns the account names it by that alone.
 */
const findPrevious = (id: unknown, transactions: Fields[]): number | undefined => {
  for (const { meta } of transactions.toReversed()) {
    for (const node of readRecords(readRecord(meta)?.AffectedNodes)) {
      const [change, value] = Object.entries(node)[0] ?? [];
      const entry = readRecord(value);
      if (!entry || entry.LedgerIndex !== id) continue;
      return change === 'CreatedNode' ? 0 : readCount(entry.PreviousTxnLgrSeq);
    }
  }
  return undefined;
};

/** The account in one of the ledgers. */
const readAccount = async (socket: LedgerSocket, descriptor: string, ledger: 'validated' | 'current') => {
  const answer = readRecord(await socket.getAccount(descriptor, ledger));
  const data = readRecord(answer?.account_data);
  return {
    balance: need(readAmount(data?.Balance)),
    sequence: need(readCount(data?.Sequence)),
    ownerCount: readCount(data?.OwnerCount) ?? 0,
    id: data?.index,
    changedIn: readCount(data?.PreviousTxnLgrSeq),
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

  let record: { id?: unknown; changedIn?: number };
  try {
    const { balance, sequence, ownerCount, ...others } = await readAccount(socket, descriptor, 'validated');
    record = others;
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
  const asked = readRecord(marker);
  // Servers know only their own markers, and end the list at any other.
  const isOurs = !!asked && asked.seq === undefined;
  const page = await socket
    .getTransactions({
      account: descriptor,
      ledger_index_min: from || undefined,
      ledger_index_max: isOurs ? Number(asked.ledger) : to || undefined,
      limit: pageSize || PAGE,
      marker: isOurs ? undefined : marker,
    })
    .catch((error) => {
      const isLacking = isOurs && error instanceof LedgerError && LACKS_LEDGERS.includes(error.error);
      if (!isLacking) throw error;
      return { transactions: [], marker, ledger_index_min: undefined };
    });
  const transactions = needRecords(page?.transactions);
  account.history.transactions = transactions.flatMap(
    ({ tx, meta }) =>
      transformTransaction(descriptor, { ...readRecord(tx), meta } as LedgerTransaction) ?? [],
  );

  account.marker = readRecord(page?.marker);
  if (account.marker) return account;

  // Many servers keep only the last days. The ledger itself tells where an account's history goes on.
  const oldest = from ? 0 : (readCount(page?.ledger_index_min) ?? 0);
  const isEmpty = transactions.length === 0;
  const previous =
    findPrevious(record.id, transactions) ??
    // Some of what is listed doesn't touch the account's record, and tells nothing.
    (asked ? !isEmpty && oldest - 1 : record.changedIn);
  if (previous && previous >= FIRST_LEDGER && previous < oldest) account.marker = { ledger: previous };
  else if (isEmpty && Number(asked?.ledger) < oldest) account.marker = asked;
  return account;
};
