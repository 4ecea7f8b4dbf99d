/*
 * Maps the backup app to its screen, loaded on demand.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

export const backup = {
  apps: { backup: lazyScreen(() => import('./Backup.tsx'), 'Backup') },
} satisfies Screens;
