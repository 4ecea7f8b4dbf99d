/*
 * Maps the `recovery` app to a component that is imported on demand.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

export const recovery = {
  apps: { recovery: lazyScreen(() => import('./Recovery.tsx'), 'Recovery') },
} satisfies Screens;
