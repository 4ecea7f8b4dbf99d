/*
 * Lists the selected wallet's accounts in groups by type, with a search box and a button to add
 * one. Two frames share the same inner parts: a column that is always there, and a bar whose panel
 * unfolds and closes again after a choice. The groups come from the store already narrowed by the
 * search, so the components here decide only what is open, what is selected and where skeletons or
 * messages stand.
 */
import { cx, H2, Icon } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { useCallback, useContext, useState } from 'react';
import { useDiscovery } from '../../../hooks/useDiscovery.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { selectAccountGroups } from '../../../utils/account/selectAccountGroups.ts';
import { LayoutContext } from '../../common/LayoutContext.ts';
import { AddAccountButton } from '../AddAccountButton.tsx';
import { AccountGroup } from './AccountGroup.tsx';
import { AccountItem, AccountItemSkeleton } from './AccountItem.tsx';
import { AccountSearchBox } from './AccountSearchBox.tsx';
import styles from './AccountsMenu.module.css';

const AccountGroups = ({ closeMenu }: { closeMenu?(): void }) => {
  const { discovery, getDiscoveryStatus } = useDiscovery();
  // Compared by reference, so the list renders again whenever the selector returns a new array,
  // and stays as it is while the same one comes back.
  const groups = useSelector(selectAccountGroups, Object.is);
  // Only the text counts as a search. A coin filter alone neither holds the groups open nor brings
  // up the message for no results.
  const isSearching = useSelector(({ wallet }) => !!wallet.accountSearch.searchString);
  // Not every state of the selected account has params, hence the check before reading them.
  const shown = useSelector(({ wallet: { selectedAccount } }) =>
    'params' in selectedAccount ? selectedAccount.params : undefined,
  );
  if (!discovery) return <AccountItemSkeleton />;
  // Comes after the check for discovery, so a wallet without one shows a skeleton and not a failed
  // search.
  if (isSearching && groups.every(({ accounts }) => !accounts.length)) {
    return (
      <div className={styles.noResults}>
        <Translation id="TR_ACCOUNT_SEARCH_NO_RESULTS" />
      </div>
    );
  }

  const isLoading = getDiscoveryStatus()?.status === 'loading';
  return groups.map(({ type, accounts }) => {
    // An empty group vanishes, except that the normal one holds a skeleton while accounts load, so
    // the list isn't blank at the start.
    if (!accounts.length) return type === 'normal' && isLoading && <AccountItemSkeleton key={type} />;
    // The group of the shown account is held open so that its selected entry can't be folded away.
    // Type alone doesn't select: with btc/legacy/0 shown, btc/legacy/1 is in the open group but
    // isn't marked.
    const isShownType = shown?.accountType === type;
    return (
      <AccountGroup
        key={type}
        type={type}
        hasBalance={accounts.some(({ availableBalance }) => availableBalance !== '0')}
        keepOpened={isShownType || isSearching}
      >
        {accounts.map((account) => (
          <AccountItem
            key={account.key}
            account={account}
            selected={isShownType && shown.symbol === account.symbol && shown.accountIndex === account.index}
            closeMenu={closeMenu}
          />
        ))}
        {isLoading && <AccountItemSkeleton />}
      </AccountGroup>
    );
  });
};

/** Without it, a list that isn't complete reads as if it were. */
const MissingAccounts = () => {
  const { getDiscoveryStatus } = useDiscovery();
  // Any other status, or none, leaves the list without the note.
  if (getDiscoveryStatus()?.type !== 'accounts-missing') return null;
  return (
    <p className={styles.missing}>
      <Translation id="TR_ACCOUNTS_MISSING_DESC" />
    </p>
  );
};

const ColumnMenu = () => {
  // The button to add an account waits for discovery, while the search box is there from the
  // start.
  const { device, discovery } = useDiscovery();
  const { translationString } = useTranslation();
  return (
    <nav aria-label={translationString('TR_MY_ACCOUNTS')} className={styles.column}>
      <div className={styles.header}>
        <div className={styles.row}>
          <H2 className={styles.heading}>
            <Translation id="TR_MY_ACCOUNTS" />
          </H2>
          {discovery && <AddAccountButton device={device} noButtonLabel />}
        </div>
        <AccountSearchBox />
      </div>
      <div className={styles.list}>
        <AccountGroups />
        <MissingAccounts />
      </div>
    </nav>
  );
};

const InlineMenu = () => {
  const { device, discovery } = useDiscovery();
  const { translationString } = useTranslation();
  // Lives in the bar, so the panel is folded again whenever the menu is mounted anew.
  const [isExpanded, setIsExpanded] = useState(false);
  // Kept stable for the memoised entries: a new function on each render would make all of them
  // render again.
  const close = useCallback(() => setIsExpanded(false), []);
  // Without discovery the bar is disabled, its arrow is gone and the panel stays away even if it
  // was unfolded before. Both an entry and the add button fold the panel through close.
  return (
    <nav aria-label={translationString('TR_MY_ACCOUNTS')} className={styles.inline}>
      <button
        type="button"
        className={cx(styles.row, styles.bar)}
        disabled={!discovery}
        aria-expanded={isExpanded}
        onClick={() => setIsExpanded(!isExpanded)}
      >
        <span className={styles.heading}>
          <Translation id="TR_MY_ACCOUNTS" />
        </span>
        {discovery && <Icon icon="ARROW_DOWN" size={20} className={styles.arrow} />}
      </button>
      {discovery && isExpanded && (
        <div className={styles.panel}>
          <div className={styles.tools}>
            <AccountSearchBox isMobile />
            <AddAccountButton device={device} noButtonLabel closeMenu={close} />
          </div>
          <AccountGroups closeMenu={close} />
          <MissingAccounts />
        </div>
      )}
    </nav>
  );
};

/** The selected wallet's accounts: a column beside the page or, where room is short, a bar that drops them over it. */
export const AccountsMenu = () => (useContext(LayoutContext).isMenuInline ? <InlineMenu /> : <ColumnMenu />);
