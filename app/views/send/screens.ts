import { lazyScreen, type Screens } from '../../components/Screens.ts';
import { ReviewTransaction } from './review/ReviewTransaction.tsx';

export const send = {
  dialogs: {
    'review-transaction': ReviewTransaction,
    'qr-reader': lazyScreen(() => import('./QrScanner.tsx'), 'QrScanner'),
    'import-transaction': lazyScreen(() => import('./ImportTransactionModal.tsx'), 'ImportTransactionModal'),
  },
} satisfies Screens;
