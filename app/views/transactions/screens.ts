/*
 * Ties one page and one dialog to dynamic imports, so their code is loaded apart from this table.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

export const transactions = {
  pages: { 'wallet-index': lazyScreen(() => import('./TransactionsPage.tsx'), 'TransactionsPage') },
  dialogs: {
    'transaction-detail': lazyScreen(() => import('./detail/TransactionDetail.tsx'), 'TransactionDetail'),
  },
} satisfies Screens;
