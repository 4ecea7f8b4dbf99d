/*
 * Frames an account's page: it hands the title, the accounts menu and the top panel to the
 * surrounding layout, and renders the notices and the page itself. The account's status picks the
 * body. Loading gives one large skeleton and no notices, an exception gives its explanation below
 * the notices, and any other status gives the children.
 */
import { type MessageId, useTranslation } from '@orvel/content';
import { type ReactNode, useContext, useLayoutEffect } from 'react';
import type { SelectedAccountState } from '../../state/wallet/SelectedAccountState.ts';
import { LayoutContext } from '../common/LayoutContext.ts';
import { SkeletonRectangle } from '../common/Skeleton.tsx';
import { AccountAnnouncement } from './AccountAnnouncement.tsx';
import { AccountException } from './AccountException.tsx';
import { AccountMode } from './AccountMode.tsx';
import { AccountTopPanel } from './AccountTopPanel.tsx';
import { AccountsMenu } from './menu/AccountsMenu.tsx';
import styles from './WalletLayout.module.css';

interface Props {
  title: MessageId;
  account: SelectedAccountState;
  /** For a page without a heading: keeps the heading's room. */
  showEmptyHeaderPlaceholder?: boolean;
  children?: ReactNode;
}

/** The frame of an account's pages. While the account loads or can't be shown, it stands in for its children. */
export const WalletLayout = ({ title, account, showEmptyHeaderPlaceholder, children }: Props) => {
  const { setLayout } = useContext(LayoutContext);
  const pageTitle = useTranslation().translationString(title);
  // The menu and the panel take no props here and read the store themselves, so only a new title
  // or setter has to run this again. As a layout effect it runs before the browser paints, and
  // outside a provider that supplies setLayout it does nothing.
  useLayoutEffect(
    () => setLayout?.(pageTitle, <AccountsMenu />, <AccountTopPanel />),
    [setLayout, pageTitle],
  );

  if (account.status === 'loading') {
    return (
      <div className={styles.column}>
        <SkeletonRectangle
          width="100%"
          height="300px"
          borderRadius="12px"
          background="var(--STROKE_GREY)"
          animate={account.loader === 'account-loading'}
        />
      </div>
    );
  }

  // An exception keeps the heading's room even when the page didn't ask for it. The status 'none'
  // passes no mode on.
  const isException = account.status === 'exception';
  return (
    <div className={styles.column}>
      <div className={styles.notices}>
        <AccountMode mode={account.status === 'none' ? undefined : account.mode} />
        <AccountAnnouncement selectedAccount={account} />
      </div>
      {(isException || showEmptyHeaderPlaceholder) && <div className={styles.headerPlaceholder} />}
      {isException ? <AccountException account={account} /> : children}
    </div>
  );
};
