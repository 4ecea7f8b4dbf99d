/*
 * Puts a trade form into the wallet's page, with tabs to switch between the kinds of trade, the
 * account's history and the partner's footer. The selected account from the store goes to the
 * outer layout, while the account prop drives the tab links and the history. The clear button in
 * the header exists only while the form passes a handler for it.
 */
import { Button, Card } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { goto } from '../../../actions/router/goto.ts';
import { WalletLayout } from '../../../components/account/WalletLayout.tsx';
import { WalletLayoutHeader } from '../../../components/account/WalletLayoutHeader.tsx';
import {
  WalletLayoutNavigation,
  WalletLayoutNavLink,
} from '../../../components/account/WalletLayoutNavigation.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import { getAccountParams } from '../../../utils/trade/tradeAssets.ts';
import { AccountTransactions } from './AccountTransactions.tsx';
import { CoinmarketFooter } from './CoinmarketFooter.tsx';

/**
 * Each route name is the target of the click, the React key, part of the test id, and what is
 * compared with the current route to mark the active tab. The const assertion keeps the names as
 * literal types. The tabs appear in this order.
 */
const TRADE_TABS = [
  ['wallet-coinmarket-buy', 'TR_NAV_BUY'],
  ['wallet-coinmarket-sell', 'TR_NAV_SELL'],
  ['wallet-coinmarket-exchange', 'TR_NAV_EXCHANGE'],
  ['wallet-coinmarket-spend', 'TR_NAV_SPEND'],
] as const;

interface Props {
  account: Account;
  /** Given while there is something to clear. */
  onClearFormButtonClick?(): void;
  children: ReactNode;
}

/** The frame of the four forms: their tabs above, the account's trades below. */
export const CoinmarketLayout = ({ account, onClearFormButtonClick, children }: Props) => {
  const actions = useActions({ goto });
  // Makes a new object on each run, so comparing with Object.is, as TradePage does for single
  // values, would count each store change as a new result. Without a route the name is undefined
  // and no tab is active.
  const { selected, routeName } = useSelector(({ wallet, router }) => ({
    selected: wallet.selectedAccount,
    routeName: router.route?.name,
  }));
  return (
    <WalletLayout title="TR_NAV_TRADE" account={selected}>
      <WalletLayoutHeader title="TR_NAV_TRADE">
        {onClearFormButtonClick && (
          <Button variant="tertiary" onClick={onClearFormButtonClick}>
            <Translation id="TR_CLEAR_ALL" />
          </Button>
        )}
      </WalletLayoutHeader>
      <Card noPadding>
        <WalletLayoutNavigation>
          {TRADE_TABS.map(([route, title]) => (
            <WalletLayoutNavLink
              key={route}
              title={title}
              data-test={`@trade/tab/${route}`}
              active={route === routeName}
              onClick={() => void actions.goto(route, getAccountParams(account))}
            />
          ))}
        </WalletLayoutNavigation>
        {children}
      </Card>
      <AccountTransactions account={account} />
      <CoinmarketFooter />
    </WalletLayout>
  );
};
