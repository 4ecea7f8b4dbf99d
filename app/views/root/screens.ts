/*
 * Gathers the screens of the application's sections into three tables: pages by route, foreground
 * applications and dialogs. Each section exports its own part, and the tables spread these
 * together, so a new screen is added in its section and arrives here by itself. The declared types
 * turn a missing entry into a compile error.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';
import type { ForegroundRouteName } from '../../tables/ROUTES.ts';
import { account } from '../account/screens.ts';
import { backup } from '../backup/screens.ts';
import { dashboard } from '../dashboard/screens.ts';
import { device } from '../device/screens.ts';
import { firmware } from '../firmware/screens.ts';
import { labeling } from '../labeling/screens.ts';
import { notifications } from '../notifications/screens.ts';
import { onboarding } from '../onboarding/screens.ts';
import { receive } from '../receive/screens.ts';
import { recovery } from '../recovery/screens.ts';
import { send } from '../send/screens.ts';
import { settings } from '../settings/screens.ts';
import { signMessage } from '../signMessage/screens.ts';
import { trade } from '../trade/screens.ts';
import { transactions } from '../transactions/screens.ts';

/** Routes that show nothing. */
type Unused = 'orvel-start' | 'passwords-index' | 'portfolio-index';
/**
 * The field is optional in Screens, as a section may have no pages. In PAGE_MAP, foreground routes
 * and the unused ones may be left out, while the rest are required.
 */
type Pages = NonNullable<Screens['pages']>;

// The types prove that no page, application or dialog is missing.

export const PAGE_MAP: Pages & Required<Omit<Pages, ForegroundRouteName | Unused>> = {
  ...dashboard.pages,
  ...settings.pages,
  ...notifications.pages,
  ...send.pages,
  ...trade.pages,
  ...transactions.pages,
  ...account.pages,
  ...receive.pages,
  ...signMessage.pages,
};

/**
 * The last three applications belong to no section and are listed directly. lazyScreen gets a
 * function that imports the module, and the name of the export to take from it.
 */
export const FOREGROUND_APPS: Required<NonNullable<Screens['apps']>> = {
  ...device.apps,
  ...recovery.apps,
  ...backup.apps,
  ...firmware.apps,
  ...onboarding.apps,
  bridge: lazyScreen(() => import('./Bridge.tsx'), 'Bridge'),
  udev: lazyScreen(() => import('./Udev.tsx'), 'Udev'),
  version: lazyScreen(() => import('./Version.tsx'), 'Version'),
};

/**
 * Unlike the pages, the dialogs have no exceptions: each name needs an entry. If two sections gave
 * the same name, the later spread would win.
 */
export const DIALOGS: Required<NonNullable<Screens['dialogs']>> = {
  ...settings.dialogs,
  ...device.dialogs,
  ...onboarding.dialogs,
  ...labeling.dialogs,
  ...send.dialogs,
  ...trade.dialogs,
  ...transactions.dialogs,
  ...account.dialogs,
};
