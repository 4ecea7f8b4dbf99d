/*
 * Maps the names of the account pages and dialogs to their components, each loaded through a
 * dynamic import when its screen is needed.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

export const account = {
  pages: {
    'wallet-details': lazyScreen(() => import('./DetailsPage.tsx'), 'DetailsPage'),
    'wallet-tokens': lazyScreen(() => import('./TokensPage.tsx'), 'TokensPage'),
  },
  dialogs: {
    'add-account': lazyScreen(() => import('./addAccount/AddAccount.tsx'), 'AddAccount'),
    'add-token': lazyScreen(() => import('./AddToken.tsx'), 'AddToken'),
  },
} satisfies Screens;
