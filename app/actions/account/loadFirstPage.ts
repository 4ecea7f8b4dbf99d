import type { AccountInfo, BrenikConnectClient, TokenInfo } from '@orvel/connect';
import type { Account, AccountIdentity } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import { findAccount, findTwins } from '../../utils/account/findAccounts.ts';
import { formatTokens } from '../../utils/account/formatTokens.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { isAccountOutdated } from '../../utils/account/isAccountOutdated.ts';
import { isChanged } from '../../utils/isChanged.ts';
import { completeAccountInfo, countWaiting } from '../../utils/send/completeAccountInfo.ts';
import { findIncoming } from '../../utils/send/findIncoming.ts';
import { isExpired } from '../../utils/send/isExpired.ts';
import { reviewPayments } from '../../utils/send/reviewPayments.ts';
import { toAccountInfo } from '../../utils/send/toAccountInfo.ts';
import { diffAccountTransactions } from '../../utils/transaction/diffAccountTransactions.ts';
import { findForeign } from '../../utils/transaction/findForeign.ts';
import { findRowsAhead } from '../../utils/transaction/findRowsAhead.ts';
import { getMarkerLedger } from '../../utils/transaction/transactionPages.ts';
import { findTxById, isTxPending } from '../../utils/transaction/txStatus.ts';
import type { Thunk } from '../Thunk.ts';
import { updateAccountFromInfo } from './accountActions.ts';
import { enqueue } from './enqueue.ts';
import { followPayments } from './followPayments.ts';
import { reclaimPayments } from './reclaimPayments.ts';
import { addTransactions, announceTransaction } from './transactionActions.ts';

const findToken = (tokens: readonly TokenInfo[] | undefined, { address }: TokenInfo) =>
  tokens?.find((token) => token.address.toLowerCase() === address.toLowerCase() && token.balance);

/** What payments are made from and to. */
const describeFunds = ({ utxo = [], addresses }: Pick<Account, 'utxo' | 'addresses'>) => [
  utxo.map(({ txid, vout, blockHeight }) => [txid, vout, blockHeight]),
  [...(addresses?.change ?? []), ...(addresses?.unused ?? [])].map(({ path }) => path),
];

/** XRP: the rows asked for at once behind a first page. */
const GAP_PAGE = 200;

/** The balances of tokens that the backend lists only when asked for them, such as those the user added. */
const fetchMissingTokenBalances = async (
  connect: BrenikConnectClient,
  { symbol: coin, descriptor, tokens }: Account,
  info: AccountInfo,
): Promise<TokenInfo[]> => {
  const missing = tokens.filter((token) => !findToken(info.tokens, token));
  const found = await Promise.all(
    missing.map(async (token) => {
      const request = { coin, descriptor, details: 'tokenBalances', contractFilter: token.address } as const;
      const response = await connect.getAccountInfo(request);
      if (!response.success) return [];
      return [findToken(response.payload.tokens, token) ?? { ...token, balance: '0' }];
    }),
  );
  return found.flat();
};

const leavePending = (rows: readonly WalletTransaction[]) => rows.filter((row) => !isTxPending(row));

/** Whether an XRP account's first page leads to the stored rows, so that none is missing between. */
const isJoined = (info: AccountInfo, stored: readonly WalletTransaction[]) => {
  const end = info.history.transactions?.findLast((row) => !isTxPending(row))?.txid;
  const next = getMarkerLedger(info);
  return !info.marker || stored.some(({ txid, blockHeight }) => txid === end || blockHeight === next);
};

/** Reads on from an XRP account's first page until the stored rows follow, or until the server has no more. */
const fillGap = async (
  connect: BrenikConnectClient,
  { symbol: coin, descriptor }: Account,
  first: AccountInfo,
  stored: readonly WalletTransaction[],
): Promise<AccountInfo | string> => {
  let info = first;
  while (stored.length && !isJoined(info, stored)) {
    const request = { coin, descriptor, details: 'txs', pageSize: GAP_PAGE, marker: info.marker } as const;
    const response = await connect.getAccountInfo(request);
    if (!response.success) return response.payload.error;
    const { history, marker } = response.payload;
    const { transactions: before = [] } = info.history;
    const end = history.transactions?.at(-1)?.txid;
    // A faulty server may repeat itself for ever.
    if (!end || before.some(({ txid }) => txid === end)) break;
    const transactions = [...before, ...history.transactions!];
    info = { ...info, marker, history: { ...info.history, transactions } };
  }
  return info;
};

/** Where an XRP account's list is to be read on, once a first page has been laid over the stored rows. */
const findMarker = (account: Account, info: AccountInfo, stored: readonly WalletTransaction[]) => {
  const last = stored.at(-1)?.txid;
  if (!last || info.history.transactions?.some(({ txid }) => txid === last)) return info.marker;
  // The page may also have closed a gap that another server had left.
  const isClosed = getMarkerLedger(info) < getMarkerLedger(account);
  return isJoined(info, stored) && !isClosed ? account.marker : info.marker;
};

/**
 * Updates the account and the top of its list to a server's answer, or to one that was completed here.
 *
 * @param recent the payments to remember from now on, if they have changed
 */
export const applyAccountInfo =
  (account: Account, info: AccountInfo, recent?: Account['recent']): Thunk =>
  (dispatch, getState) => {
    const getList = () => getAccountTransactions(getState().wallet.transactions.transactions, account);
    const fresh = info.history.transactions ?? [];
    const isLedger = account.networkType === 'ripple';
    const marker = isLedger ? findMarker(account, info, leavePending(getList())) : undefined;
    const { add, newTransactions, ...diff } = diffAccountTransactions(fresh, getList());
    // What the XRP Ledger has validated is final, though many servers keep only its last days.
    const remove = isLedger
      ? getList().filter((row) => isTxPending(row) && !fresh.some(({ txid }) => txid === row.txid))
      : diff.remove;
    // A payment's change may go to an address that the record doesn't know yet.
    const owner = { ...account, addresses: info.addresses ?? account.addresses };

    if (remove.length) dispatch({ type: '@transaction/remove', account, txs: remove });
    // Rows that stay between the new ones show where each belongs.
    const isMixed = isLedger && diff.remove.some((row) => !isTxPending(row));
    if (add.length)
      dispatch(isMixed ? addTransactions(fresh, owner, 1) : addTransactions(add.toReversed(), owner));
    // Where rows have gone, older ones move up to the first page.
    if (fresh.some(({ txid }) => !findTxById(txid, getList()))) dispatch(addTransactions(fresh, owner, 1));
    for (const transaction of newTransactions) {
      dispatch(announceTransaction('tx-confirmed', transaction, account));
    }

    // The outputs are read after the list, and may have come from a chain that was replaced since. What a server had
    // spoilt was left out at the start.
    const isRepaired =
      isChanged(describeFunds(account), describeFunds({ ...info, addresses: owner.addresses })) ||
      formatTokens(info.tokens).some((token) => findToken(account.tokens, token)?.balance !== token.balance);
    const isMoved = isLedger && isChanged(marker, account.marker);
    if (recent || remove.length || add.length || isRepaired || isMoved || isAccountOutdated(account, info)) {
      dispatch(updateAccountFromInfo(account, { ...info, marker }, recent));
    }
  };

/** Counts an account's recent payments in before any server has been asked. */
export const applyRecentPayments =
  (account: Account): Thunk =>
  (dispatch, getState) => {
    const rows = getAccountTransactions(getState().wallet.transactions.transactions, account);
    const info = completeAccountInfo(toAccountInfo(account, rows), account.recent);
    dispatch(applyAccountInfo(account, info, account.recent));
  };

/** What another wallet of the same seed has sent lately counts here too. */
export const adoptRecentPayments =
  (identity: AccountIdentity): Thunk =>
  (dispatch, getState) => {
    const { accounts } = getState().wallet;
    const account = findAccount(identity, accounts);
    if (!account) return;
    const { recent: own = [] } = account;
    const others = findTwins(account, accounts).flatMap(({ recent = [] }) => recent);
    const known = new Map<string, RecentPayment>();
    for (const payment of others) known.set(payment.tx.txid, { ...payment, draft: undefined });
    for (const payment of own) known.set(payment.tx.txid, payment);
    if (known.size) dispatch(applyRecentPayments({ ...account, recent: [...known.values()] }));
  };

/**
 * Brings an account and the top of its list up to date. Gives the error of a request that failed.
 * Belongs in the account's queue.
 */
export const loadFirstPage =
  (asked: Account): Thunk<Promise<string | undefined>> =>
  async (dispatch, getState, { connect }) => {
    const getHeight = () => getState().wallet.blockchain[asked.symbol]?.blockHeight ?? 0;
    const height = getHeight();
    const response = await connect.getAccountInfo({
      coin: asked.symbol,
      descriptor: asked.descriptor,
      details: 'txs',
      page: 1,
      pageSize: Math.max(asked.history.unconfirmed ?? 0, WALLET_CONSTANTS.TXS_PER_PAGE),
    });
    if (!response.success) return response.payload.error;
    const getStored = () => getAccountTransactions(getState().wallet.transactions.transactions, asked);
    const filled =
      asked.networkType === 'ripple'
        ? await fillGap(connect, asked, response.payload, leavePending(getStored()))
        : response.payload;
    if (typeof filled === 'string') return filled;
    const { tokens = [], ...info } = filled;
    const missing = await fetchMissingTokenBalances(connect, asked, filled);

    const getAccount = () => findAccount(asked, getState().wallet.accounts);
    const before = getAccount();
    if (!before) return undefined;
    const answer = countWaiting({ ...info, tokens: [...tokens, ...missing] });
    const rows = answer.history.transactions ?? [];
    const stored = getStored();
    // The height from before the request: a block that came since may be missing in the answer.
    const [newest] = findRowsAhead(before, Math.min(height, getHeight()), stored);
    if (newest && !rows.some(({ blockHeight = 0 }) => blockHeight >= newest.blockHeight!)) {
      const waiting = before.recent?.filter((payment) => !isExpired(payment));
      dispatch(followPayments({ ...before, recent: waiting }, filled, []));
      return undefined;
    }
    dispatch(reclaimPayments(before, rows));
    const account = getAccount()!;
    const { recent = [] } = account;
    const foreign = asked.networkType === 'ripple' ? findForeign(filled, stored) : [];
    if (foreign.length) dispatch({ type: '@transaction/remove', account, txs: foreign });
    const { known, lost } = reviewPayments(recent, rows);
    const hasChanged = known.length < recent.length || known.some((payment, i) => payment !== recent[i]);
    const incoming = findIncoming({ ...account, ...info }, getState().wallet.accounts, rows);
    // What was received may have been spent since.
    const complete = completeAccountInfo(answer, [...incoming, ...known]);
    dispatch(applyAccountInfo(account, complete, hasChanged ? known : undefined));
    dispatch(followPayments(account, filled, lost, () => dispatch(loadAgain(account))));
    return undefined;
  };

/** In each wallet that has the account. */
const loadAgain =
  (identity: Account): Thunk =>
  (dispatch, getState) => {
    for (const twin of findTwins(identity, getState().wallet.accounts))
      void dispatch(
        enqueue(twin, 'again', async () => {
          const account = findAccount(twin, getState().wallet.accounts);
          if (account) await dispatch(loadFirstPage(account));
        }),
      );
  };
