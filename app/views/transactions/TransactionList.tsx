/*
 * Shows one page of an account's transactions, either of the stored history or of the matches of a
 * search. The typed text settles into a query, which decides where the page is cut from; that page
 * is then grouped by day and drawn. Choosing a page of the history also loads it, while pages of
 * matches come from what is already stored. The page is filled again when the total changes, the
 * connection returns or the search ends.
 */
import { Translation } from '@orvel/content';
import { useCallback, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { fetchTransactions, INCOMPLETE } from '../../actions/transactions/fetchTransactions.ts';
import { Card } from '../../components/common/Card.tsx';
import { Section } from '../../components/common/Section.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { isFeatureEnabled } from '../../utils/env/isFeatureEnabled.ts';
import { filterTransactionsByQuery } from '../../utils/transaction/filterTransactions.ts';
import { getWholeDay } from '../../utils/transaction/getWholeDay.ts';
import { groupTransactionsByDay } from '../../utils/transaction/groupTransactionsByDay.ts';
import {
  getHistoryPage,
  getMatchesPage,
  hasMoreTransactions,
} from '../../utils/transaction/transactionPages.ts';
import { ExportAction } from './ExportAction.tsx';
import { InSlices } from './InSlices.tsx';
import { NoSearchResults } from './NoSearchResults.tsx';
import { Pagination } from './Pagination.tsx';
import { SearchAction } from './SearchAction.tsx';
import { TransactionListSkeleton, TransactionsGroup } from './TransactionsGroup.tsx';

interface Props {
  account: Account;
  /** As stored: with holes where pages aren't loaded. */
  transactions: readonly WalletTransaction[];
  isLoading: boolean;
}

const SEARCH_DELAY = 200;

/** The text as it was when the user last paused. */
const useSettledText = (text: string) => {
  const [settled, setSettled] = useState(text);
  // Each change drops the timer of the one before. Letters typed at 0, 100 and 250 ms settle once,
  // at 450 ms.
  useEffect(() => {
    const timer = setTimeout(() => setSettled(text), SEARCH_DELAY);
    return () => clearTimeout(timer);
  }, [text]);
  return settled;
};

/** An account's history by day, a page at a time, with its search and export. */
export const TransactionList = ({ account, transactions, isLoading }: Props) => {
  const actions = useActions({ fetchTransactions });
  const section = useRef<HTMLElement>(null);
  const [search, setSearch] = useState('');
  // What was asked for. The rest of the component goes by `page.number`, the page that was really
  // cut.
  const [wantedPage, setWantedPage] = useState(1);
  const query = useSettledText(search);

  const { metadata } = account;
  // `undefined` means that there is no search, an empty array that a search found nothing. The
  // code below tells the two apart.
  const matches = useMemo(
    () => (query ? filterTransactionsByQuery(transactions, metadata, query) : undefined),
    [transactions, metadata, query],
  );
  const page = useMemo(
    () => (matches ? getMatchesPage(matches, wantedPage) : getHistoryPage(transactions, account, wantedPage)),
    [matches, transactions, account, wantedPage],
  );
  const groups = useMemo(() => [...groupTransactionsByDay(page.transactions)], [page]);

  const selectPage = useCallback(
    (number: number) => {
      setWantedPage(number);
      // Matches are cut from the stored transactions, so a search has no page to request.
      if (!query) void actions.fetchTransactions(account, number);
      section.current?.scrollIntoView();
    },
    [actions, account, query],
  );

  // New transactions push rows of an earlier page, which may not be loaded, on to the one that is shown.
  // A page that was opened while the backend was away is loaded when that returns.
  const fillPage = useEffectEvent((total: number) => {
    // As an effect event it reads the current page and account without making them a reason to
    // run. Otherwise each turn of a page would load it here as well as in `selectPage`.
    if (total > 0 && page.number > 1) void actions.fetchTransactions(account, page.number, undefined, true);
  });
  // A coin without an entry counts as not connected.
  const isConnected = useSelector(({ wallet }) => !!wallet.blockchain[account.symbol]?.connected);
  useEffect(() => {
    if (!query && isConnected) fillPage(account.history.total);
  }, [account.history.total, query, isConnected]);

  // An incomplete history matters only when this page has nothing to draw. It then also counts as
  // the last page, so there is no step on to further gaps.
  const isLacking = useSelector(({ wallet }) => wallet.transactions.error === INCOMPLETE) && !groups.length;
  const renderGroups = () => {
    // The order matters: while loading, an empty page is not yet a result, and a search without
    // matches has its own message even if the history is incomplete.
    if (isLoading) return [1, 2, 3].map((key) => <TransactionListSkeleton key={key} />);
    if (matches?.length === 0) return <NoSearchResults />;
    if (isLacking)
      return (
        <Card role="status">
          <Translation id="TR_HISTORY_INCOMPLETE" />
        </Card>
      );
    // A day can go on over the edge of a page, so its sum needs the rows beyond this one. The last
    // argument tells whether more are still to be loaded; for matches it is false.
    return groups.map(([dateKey, group]) => (
      <TransactionsGroup
        key={dateKey}
        dateKey={dateKey}
        transactions={group}
        wholeDay={getWholeDay(
          matches ?? transactions,
          group,
          !matches && hasMoreTransactions(transactions, account),
        )}
        account={account}
      />
    ));
  };

  // Ripple accounts get no page count, which leaves their pagination with just "newer" and
  // "older".
  return (
    <Section
      ref={section}
      heading={<Translation id="TR_ALL_TRANSACTIONS" />}
      actions={
        <>
          {isFeatureEnabled('SEARCH_TRANSACTIONS') && (
            <SearchAction
              account={account}
              search={search}
              setSearch={setSearch}
              setSelectedPage={setWantedPage}
            />
          )}
          {isFeatureEnabled('EXPORT_TRANSACTIONS') && <ExportAction account={account} />}
        </>
      }
    >
      <InSlices>
        {renderGroups()}
        <Pagination
          currentPage={page.number}
          totalPages={account.networkType === 'ripple' ? undefined : page.count}
          isOnLastPage={page.isLast || isLacking}
          onPageSelected={selectPage}
        />
      </InSlices>
    </Section>
  );
};
