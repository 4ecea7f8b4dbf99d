/*
 * Edits the search text that the parent owns, and makes sure there is a whole history to search.
 * Each edit sends the list to its first page and passes the text up; the first one also requests
 * all transactions. Ctrl+F or Cmd+F moves the focus here for as long as the field is mounted.
 */
import { cx, Icon, Input, Tooltip } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { useEffect, useRef } from 'react';
import { addToast } from '../../actions/notifications/addNotification.ts';
import { fetchAllTransactions } from '../../actions/transactions/fetchAllTransactions.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { Account } from '../../state/wallet/Account.ts';
import styles from './SearchAction.module.css';

interface Props {
  account: Account;
  search: string;
  setSearch(search: string): void;
  setSelectedPage(page: number): void;
}

const MAX_QUERY_LENGTH = 512;

/** A search field that is only its icon until it is used. The first letter typed loads the whole history. */
export const SearchAction = ({ account, search, setSearch, setSelectedPage }: Props) => {
  const { translationString } = useTranslation();
  const actions = useActions({ fetchAllTransactions, addToast });
  const input = useRef<HTMLInputElement>(null);
  // A ref, since nothing drawn depends on it. It lasts as long as the component, so a new mount
  // may request the history again.
  const isHistoryRequested = useRef(false);

  useEffect(() => {
    const focusOnFind = (event: KeyboardEvent) => {
      // Lower case, because with Shift or Caps Lock the key arrives as "F".
      if (!(event.ctrlKey || event.metaKey) || event.key.toLowerCase() !== 'f') return;
      // Keeps the browser's own find bar from opening.
      event.preventDefault();
      input.current?.focus();
    };
    window.addEventListener('keydown', focusOnFind);
    return () => window.removeEventListener('keydown', focusOnFind);
  }, []);

  const edit = (text: string) => {
    // A narrower result may have fewer pages than the one being shown, so every edit starts again
    // from page 1.
    setSelectedPage(1);
    setSearch(text);
    if (isHistoryRequested.current) return;
    // Set before the answer is in, so that letters typed meanwhile don't start a second load.
    isHistoryRequested.current = true;
    actions
      .fetchAllTransactions(account)
      .catch(() => actions.addToast({ type: 'error', error: translationString('TR_SEARCH_FAIL') }));
  };

  const name = translationString('TR_SEARCH_TRANSACTIONS');
  return (
    <Tooltip cursor="pointer" content={!search && <Translation id="TR_TRANSACTIONS_SEARCH_TOOLTIP" />}>
      <Input
        innerRef={input}
        wrapperProps={{
          className: cx(styles.field, search && styles.filled),
          // A click on the icon or the edge of the field counts as a click into the text.
          onClick: () => input.current?.focus(),
        }}
        variant="small"
        noTopLabel
        noError
        borderWidth={1}
        borderRadius={8}
        textIndent={[16, search ? 12 : -16]}
        innerAddon={<Icon icon="SEARCH" size={16} color="var(--TYPE_DARK_GREY)" />}
        addonAlign="left"
        placeholder={name}
        aria-label={name}
        data-test="@wallet/accounts/search-transactions"
        maxLength={MAX_QUERY_LENGTH}
        value={search}
        onChange={({ target }) => edit(target.value)}
        onFocus={({ target }) => target.select()}
        onKeyDown={({ key, currentTarget }) => key === 'Escape' && currentTarget.blur()}
        clearButton={!!search}
        onClear={() => setSearch('')}
      />
    </Tooltip>
  );
};
