import type { MessageId } from '@orvel/content';
import { Fragment, type ReactNode, useLayoutEffect } from 'react';
import { loadSwapryData } from '../../../actions/trade/tradeActions.ts';
import { WalletLayout } from '../../../components/account/WalletLayout.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import { selectShownAccount } from '../../../utils/account/findAccounts.ts';

/** Waits for the account, asks for the partner's lists, and starts its content anew for another account. */
export const TradePage = ({
  title,
  children,
}: {
  title: MessageId;
  children(account: Account): ReactNode;
}) => {
  const actions = useActions({ loadSwapryData });
  const selected = useSelector(({ wallet }) => wallet.selectedAccount, Object.is);
  const account = useSelector(selectShownAccount, Object.is);
  const key = account?.key;
  useLayoutEffect(() => {
    if (key) actions.loadSwapryData();
  }, [actions, key]);

  return account ? (
    <Fragment key={key}>{children(account)}</Fragment>
  ) : (
    <WalletLayout title={title} account={selected} />
  );
};
