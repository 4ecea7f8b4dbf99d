/*
 * Offers an account's transactions for export from a dropdown menu with one entry per format.
 * While an export runs, a loader takes the menu's place, so a second one can't be picked
 * meanwhile. A failed export is logged and reported in an error toast, and the menu comes back in
 * either case.
 */
import { Dropdown, Loader } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { useState } from 'react';
import { addToast } from '../../actions/notifications/addNotification.ts';
import { exportTransactions } from '../../actions/transactions/exportTransactions.ts';
import { INCOMPLETE } from '../../actions/transactions/fetchTransactions.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { getNetworkTitleId } from '../../utils/network/getNetworkTitleId.ts';
import type { ExportType } from '../../utils/transaction/export/formatExportRows.ts';

const TYPES: ExportType[] = ['csv', 'pdf', 'json'];
const TEST_ID = '@wallet/accounts/export-transactions';

export const ExportAction = ({ account }: { account: Account }) => {
  const { translationString } = useTranslation();
  const actions = useActions({ exportTransactions, addToast });
  const [isRunning, setIsRunning] = useState(false);

  const run = async (type: ExportType) => {
    const { symbol, index, metadata } = account;
    // `||` also skips an empty label. The name is then the network's title and a number counted
    // from one, so index 0 gives "#1".
    const name = metadata.accountLabel || `${translationString(getNetworkTitleId(symbol))} #${index + 1}`;
    setIsRunning(true);
    try {
      await actions.exportTransactions(account, name, type);
    } catch (error) {
      console.error('Export transaction failed: ', error);
      // Only an error with exactly this message gets its own text; whatever else is thrown, even a
      // value that isn't an `Error`, is reported as a general failure.
      const isIncomplete = error instanceof Error && error.message === INCOMPLETE;
      const text = isIncomplete ? 'TR_HISTORY_INCOMPLETE' : 'TR_EXPORT_FAIL';
      actions.addToast({ type: 'error', error: translationString(text) });
    } finally {
      setIsRunning(false);
    }
  };

  // In the box of the menu's icon, so that nothing beside it moves.
  if (isRunning) return <Loader size={18} style={{ width: 24 }} data-test={`${TEST_ID}/running`} />;

  const options = TYPES.map((type) => ({
    key: `export-${type}`,
    label: <Translation id="TR_EXPORT_AS" values={{ as: type.toUpperCase() }} />,
    'data-test': `${TEST_ID}/${type}`,
    // `run` handles a failed export itself, so its promise can be dropped here.
    callback: () => void run(type),
  }));
  return (
    <Dropdown alignMenu="right" data-test={`${TEST_ID}/dropdown`} items={[{ key: 'export', options }]} />
  );
};
