/*
 * Renders the title bar of the send page with a button that clears the form and a menu of rarer
 * actions. OP_RETURN comes from the send context, import and clearing from the parent, and the raw
 * form is opened through a store action that the page reads back.
 */
import { Button, Dropdown } from '@orvel/components';
import { Translation } from '@orvel/content';
import { sendRaw } from '../../actions/send/sendFormActions.ts';
import { WalletLayoutHeader } from '../../components/account/WalletLayoutHeader.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useSendFormContext } from './SendContext.ts';
import styles from './SendForm.module.css';

interface Props {
  hasOpReturn: boolean;
  /** While there is something to clear. */
  onClear?(): void;
  /**
   * Its result is ignored, so it may well return a promise.
   */
  onImport(): unknown;
}

export const SendHeader = ({ hasOpReturn, onClear, onImport }: Props) => {
  const { account, addOpReturn } = useSendFormContext();
  const actions = useActions({ sendRaw });
  // Applies to OP_RETURN and the import; the raw entry has no such condition and stays for every
  // network type.
  const isHidden = account.networkType !== 'bitcoin';
  const options = [
    {
      key: 'opreturn',
      'data-test': '@send/header-dropdown/opreturn',
      label: <Translation id="OP_RETURN_ADD" />,
      callback: addOpReturn,
      isDisabled: hasOpReturn,
      isHidden,
    },
    { key: 'import', label: <Translation id="IMPORT_CSV" />, callback: () => void onImport(), isHidden },
    { key: 'raw', label: <Translation id="SEND_RAW" />, callback: () => actions.sendRaw(true) },
  ];
  return (
    <WalletLayoutHeader title="TR_NAV_SEND">
      {onClear && (
        <Button variant="tertiary" isWhite className={styles.clear} data-test="clear-form" onClick={onClear}>
          <Translation id="TR_CLEAR_ALL" />
        </Button>
      )}
      <Dropdown alignMenu="right" data-test="@send/header-dropdown" items={[{ key: 'header', options }]} />
    </WalletLayoutHeader>
  );
};
