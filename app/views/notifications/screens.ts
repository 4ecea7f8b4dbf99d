/*
 * Registers the notifications page as a screen whose code is imported lazily.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

export const notifications = {
  pages: { 'notifications-index': lazyScreen(() => import('./NotificationsPage.tsx'), 'NotificationsPage') },
} satisfies Screens;
