import type { AccountIdentity } from '../../state/wallet/Account.ts';
import { findAccount } from '../../utils/account/findAccounts.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { buildExportFile } from '../../utils/transaction/export/buildExportFile.ts';
import type { ExportType } from '../../utils/transaction/export/formatExportRows.ts';
import type { Thunk } from '../Thunk.ts';
import { fetchTransactions } from './fetchTransactions.ts';

/** Saves an account's whole history as a file, or rejects: a part of it is never saved. */
export const exportTransactions =
  (identity: AccountIdentity, accountName: string, type: ExportType): Thunk<Promise<void>> =>
  async (dispatch, getState, { locale, renderPdf, saveFile }) => {
    // From the first page on: a refresh that is under way may bring new ones.
    await dispatch(fetchTransactions(identity, 1, undefined, true, true));
    const { wallet } = getState();
    const account = findAccount(identity, wallet.accounts);
    if (!account) throw new Error('The account was removed');

    const { symbol: coin, metadata } = account;
    const transactions = getAccountTransactions(wallet.transactions.transactions, account)
      .filter(Boolean)
      .map((transaction) => ({
        ...transaction,
        targets: transaction.targets.map((target) => ({
          ...target,
          metadataLabel: metadata.outputLabels[transaction.txid]?.[target.n],
        })),
      }));
    const file = await buildExportFile({ coin, accountName, type, transactions, locale }, renderPdf);
    saveFile(`export-${coin}-${Date.now()}.${type}`, file);
  };
