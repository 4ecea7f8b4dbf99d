/*
 * Stands between a trade route and its content, and decides what can be shown. With an account it
 * calls its child function; without one it shows the wallet layout for the selected account's
 * state, or a notice if a provider led back to another wallet's trade.
 */
import type { MessageId } from '@orvel/content';
import { Fragment, type ReactNode, useLayoutEffect } from 'react';
import { loadSwapryData } from '../../../actions/trade/tradeActions.ts';
import { WalletLayout } from '../../../components/account/WalletLayout.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { FlowType } from '../../../state/wallet/CoinmarketState.ts';
import { selectShownAccount } from '../../../utils/account/findAccounts.ts';
import { selectIsOfOtherWallet } from '../../../utils/trade/tradeSelectors.ts';
import { OtherWallet } from './OtherWallet.tsx';

/** Waits for the account, asks for the partner's lists, and starts its content anew for another account. */
export const TradePage = ({
  title,
  returnsFrom,
  children,
}: {
  title: MessageId;
  /** The kind of trade whose providers may lead back to this page. */
  returnsFrom?: FlowType;
  /**
   * A function, so the content is not built before there is an account to give it.
   */
  children(account: Account): ReactNode;
}) => {
  const actions = useActions({ loadSwapryData });
  const selected = useSelector(({ wallet }) => wallet.selectedAccount, Object.is);
  const account = useSelector(selectShownAccount, Object.is);
  // Holds only if the page names a kind to return from and the account was looked for but doesn't
  // exist. While it is still loading, the ordinary layout shows.
  const isOfOtherWallet = useSelector(
    (state) =>
      !!returnsFrom &&
      state.wallet.selectedAccount.status === 'exception' &&
      state.wallet.selectedAccount.loader === 'account-not-exists' &&
      selectIsOfOtherWallet(state, returnsFrom),
  );
  const key = account?.key;
  // Depends on the key, not the account object, so a new object for the same account, as after a
  // change of balance, doesn't ask for the lists again.
  useLayoutEffect(() => {
    if (key) actions.loadSwapryData();
  }, [actions, key]);

  // A new key makes React discard the old content with its state, so values typed for one account
  // don't carry over to the next.
  if (account) return <Fragment key={key}>{children(account)}</Fragment>;
  return returnsFrom && isOfOtherWallet ? (
    <OtherWallet type={returnsFrom} />
  ) : (
    <WalletLayout title={title} account={selected} />
  );
};
