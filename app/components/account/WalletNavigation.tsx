/*
 * Builds the links between an account's pages from one table of rows. The rows are filtered by
 * what the account supports and then by position, turned into items with a title, a callback and a
 * test id, and handed to AppNavigation. Their order in the table is the order of the items.
 */
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { openModal } from '../../actions/modal/modalActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { NETWORKS } from '../../tables/NETWORKS.ts';
import type { RouteName } from '../../tables/ROUTES.ts';
import { AppNavigation, type AppNavigationItem } from '../navigation/AppNavigation.tsx';

interface Row extends Pick<AppNavigationItem, 'position' | 'extra' | 'icon'> {
  /**
   * Each id is a route name except 'wallet-add-token', which opens a dialog and therefore needs
   * its own case in the callback.
   */
  id: RouteName | 'wallet-add-token';
  title: MessageId;
  /** Without it the item is always there. */
  isFor?(account: Account): boolean;
}

const isBitcoin = ({ networkType }: Account) => networkType === 'bitcoin';
const isEthereum = ({ networkType }: Account) => networkType === 'ethereum';
/**
 * A network entry without an accountType counts as 'normal', so such an entry never answers for a
 * legacy or taproot account. Symbol, type and feature must all be met by the same entry.
 */
const canSign = (account: Account) =>
  NETWORKS.some(
    ({ symbol, accountType = 'normal', features }) =>
      symbol === account.symbol && accountType === account.accountType && features?.includes('sign-verify'),
  );

/**
 * The const assertion keeps 'secondary' a literal type, without which the spread wouldn't fit Row.
 */
const EXTRA = { position: 'secondary', extra: true } as const;

const ROWS: Row[] = [
  { id: 'wallet-index', title: 'TR_NAV_TRANSACTIONS', position: 'primary' },
  { id: 'wallet-details', title: 'TR_NAV_DETAILS', position: 'primary', isFor: isBitcoin },
  { id: 'wallet-tokens', title: 'TR_NAV_TOKENS', position: 'primary', isFor: isEthereum },
  { id: 'wallet-send', title: 'TR_NAV_SEND', icon: 'SEND', position: 'secondary' },
  { id: 'wallet-receive', title: 'TR_NAV_RECEIVE', icon: 'RECEIVE', position: 'secondary' },
  { id: 'wallet-coinmarket-buy', title: 'TR_NAV_TRADE', icon: 'TRADE', position: 'secondary' },
  { id: 'wallet-add-token', title: 'TR_TOKENS_ADD', icon: 'PLUS', ...EXTRA, isFor: isEthereum },
  { id: 'wallet-sign-verify', title: 'TR_NAV_SIGN_AND_VERIFY', icon: 'SIGN', ...EXTRA, isFor: canSign },
];

interface WalletNavigationProps {
  account?: Account;
  dataTestSuffix?: string;
  filterPosition?: AppNavigationItem['position'];
  primaryContent?: ReactNode;
}

/** The ways between the pages of one account. */
export const WalletNavigation = ({
  account,
  dataTestSuffix,
  filterPosition,
  primaryContent,
}: WalletNavigationProps) => {
  const actions = useActions({ goto, openModal });
  // Without an account the rows with a condition drop out. A bitcoin account gets the details row
  // but neither of the token rows, an ethereum account the reverse.
  const items = ROWS.filter(({ isFor }) => !isFor || (account && isFor(account)))
    .filter(({ position }) => !filterPosition || position === filterPosition)
    .map(({ id, title, ...row }) => ({
      ...row,
      id,
      title: <Translation id={title} />,
      callback: () =>
        id === 'wallet-add-token'
          ? actions.openModal({ type: 'add-token' })
          : actions.goto(id, undefined, true),
      'data-test': `@wallet/menu/${id}${dataTestSuffix ? `-${dataTestSuffix}` : ''}`,
    }));
  return <AppNavigation items={items} primaryContent={primaryContent} />;
};
