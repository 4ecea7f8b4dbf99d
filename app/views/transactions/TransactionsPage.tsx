/*
 * Chooses what the transactions route shows for the current account: a bare layout, an
 * introduction for an empty account, a link to the explorer, or the summary and the list. It reads
 * account and transactions from the store in one selector and requests page 1 when the stored list
 * is missing. The list then takes care of further pages by itself.
 */
import { Translation } from '@orvel/content';
import { useEffectEvent, useLayoutEffect } from 'react';
import { fetchTransactions } from '../../actions/transactions/fetchTransactions.ts';
import { AccountEmpty } from '../../components/account/AccountEmpty.tsx';
import { AccountExceptionLayout } from '../../components/account/AccountExceptionLayout.tsx';
import { WalletLayout } from '../../components/account/WalletLayout.tsx';
import { LinkButton } from '../../components/common/LinkButton.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { selectShownAccount } from '../../utils/account/findAccounts.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { isListMissing } from '../../utils/account/isListMissing.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { InSlices } from './InSlices.tsx';
import { TransactionSummary } from './summary/TransactionSummary.tsx';
import { TransactionList } from './TransactionList.tsx';

/**
 * The descriptor is appended to the network's explorer address as it is. The account's symbol has
 * to be a known network, or the lookup throws.
 */
const TransactionsNotAvailable = ({ account: { symbol, descriptor } }: { account: Account }) => (
  <AccountExceptionLayout
    image="CLOUDY"
    title={<Translation id="TR_TRANSACTIONS_NOT_AVAILABLE" />}
    actionComponent={
      <LinkButton
        icon="EXTERNAL_LINK"
        alignIcon="right"
        href={getNetwork(symbol)!.explorer.account + descriptor}
      >
        <Translation id="TR_SHOW_DETAILS_IN_BLOCK_EXPLORER" />
      </LinkButton>
    }
  />
);

/** The first page of an account. */
export const TransactionsPage = () => {
  const actions = useActions({ fetchTransactions });
  const { selectedAccount, account, transactions, isLoading, isMissing } = useSelector((state) => {
    const account = selectShownAccount(state);
    const { selectedAccount, transactions } = state.wallet;
    return {
      selectedAccount,
      account,
      transactions: account && getAccountTransactions(transactions.transactions, account),
      isLoading: transactions.isLoading,
      isMissing: !!account && isListMissing(account, transactions.transactions),
    };
  });

  // Before the page is drawn, so that nobody reads that the list can't be had while it is on its way.
  const load = useEffectEvent(() => account && void actions.fetchTransactions(account, 1));
  // The effect goes by the key and not by the account object, so an update of the same account
  // doesn't start another load.
  const key = account?.key;
  useLayoutEffect(() => {
    // After a failed load neither value has changed, so the request isn't repeated in a loop.
    // Opening the page again or changing the account makes a new one.
    if (key && isMissing) load();
  }, [key, isMissing]);

  // Without an account there is nothing to list, but the layout still gets the selection and can
  // show its state.
  if (!account || !transactions)
    return <WalletLayout title="TR_NAV_TRANSACTIONS" account={selectedAccount} />;

  // An empty list says something only once loading is over; until then the list below draws its
  // placeholders. An account that isn't empty but has no transactions here is one whose list
  // couldn't be had.
  if (!transactions.length && !isLoading) {
    return (
      <WalletLayout title="TR_NAV_TRANSACTIONS" account={selectedAccount} showEmptyHeaderPlaceholder>
        {account.empty ? <AccountEmpty account={account} /> : <TransactionsNotAvailable account={account} />}
      </WalletLayout>
    );
  }

  return (
    <WalletLayout title="TR_NAV_TRANSACTIONS" account={selectedAccount}>
      {/* Another account starts on its first page, without a search. */}
      <InSlices key={account.key}>
        {account.networkType !== 'ripple' && <TransactionSummary account={account} />}
        <TransactionList account={account} transactions={transactions} isLoading={isLoading} />
      </InSlices>
    </WalletLayout>
  );
};
