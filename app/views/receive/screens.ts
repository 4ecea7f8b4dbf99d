/*
 * Maps the `wallet-receive` page to a component that is imported on demand.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

export const receive = {
  pages: { 'wallet-receive': lazyScreen(() => import('./ReceivePage.tsx'), 'ReceivePage') },
} satisfies Screens;
