import { lazyScreen, type Screens } from '../../components/Screens.ts';
import { device } from '../device/screens.ts';

export const PAGE_MAP: NonNullable<Screens['pages']> = {};

export const FOREGROUND_APPS: NonNullable<Screens['apps']> = {
  ...device.apps,
  version: lazyScreen(() => import('./Version.tsx'), 'Version'),
};

export const DIALOGS: NonNullable<Screens['dialogs']> = {
  ...device.dialogs,
};
