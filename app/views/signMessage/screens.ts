/*
 * Ties the `wallet-sign-verify` route to its page through a dynamic import.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

export const signMessage = {
  pages: { 'wallet-sign-verify': lazyScreen(() => import('./SignVerifyPage.tsx'), 'SignVerifyPage') },
} satisfies Screens;
