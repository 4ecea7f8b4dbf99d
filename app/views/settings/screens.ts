/*
 * Maps the names of settings pages and dialogs to components that load on demand. The second
 * argument must match an export of the imported module.
 */
import { lazyScreen, type Screens } from '../../components/Screens.ts';

/**
 * Other code opens dialogs by these keys, such as "log" from the general page, and satisfies
 * checks the shape without widening them.
 */
export const settings = {
  pages: {
    'settings-index': lazyScreen(() => import('./general/SettingsGeneral.tsx'), 'SettingsGeneral'),
    'settings-coins': lazyScreen(() => import('./coins/SettingsCoins.tsx'), 'SettingsCoins'),
    'settings-device': lazyScreen(() => import('./SettingsDevice.tsx'), 'SettingsDevice'),
    'settings-debug': lazyScreen(() => import('./SettingsDebug.tsx'), 'SettingsDebug'),
  },
  dialogs: {
    'advanced-coin-settings': lazyScreen(
      () => import('./coins/AdvancedCoinSettings.tsx'),
      'AdvancedCoinSettings',
    ),
    log: lazyScreen(() => import('./LogModal.tsx'), 'LogModal'),
    'safety-checks': lazyScreen(() => import('./SafetyChecks.tsx'), 'SafetyChecks'),
    'wipe-device': lazyScreen(() => import('./WipeDeviceModal.tsx'), 'WipeDeviceModal'),
  },
} satisfies Screens;
