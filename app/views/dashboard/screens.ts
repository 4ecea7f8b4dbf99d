/*
 * Maps the `orvel-index` route to the dashboard page, imported lazily.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

export const dashboard = {
  pages: { 'orvel-index': lazyScreen(() => import('./DashboardPage.tsx'), 'DashboardPage') },
} satisfies Screens;
