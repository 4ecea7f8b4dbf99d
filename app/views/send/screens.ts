/*
 * Registers the page and dialogs for sending. The review is imported directly and so is there at
 * once, while the others load through a dynamic import.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';
import { ReviewTransaction } from './review/ReviewTransaction.tsx';

export const send = {
  pages: { 'wallet-send': lazyScreen(() => import('./SendPage.tsx'), 'SendPage') },
  dialogs: {
    'review-transaction': ReviewTransaction,
    'qr-reader': lazyScreen(() => import('./QrScanner.tsx'), 'QrScanner'),
    'import-transaction': lazyScreen(() => import('./ImportTransactionModal.tsx'), 'ImportTransactionModal'),
  },
} satisfies Screens;
