/*
 * Keeps the window's colour scheme in step with the stored theme, which is applied once at the
 * start. A change is stored first and then shown.
 */
import { ipc } from '../shell/index.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const enter: ModuleEntry = ({ mainWindow, store }) => {
  const apply = (theme: 'system' | 'light' | 'dark') => {
    store.setThemeSettings(theme);
    mainWindow.setColorScheme(theme);
  };
  mainWindow.setColorScheme(store.getThemeSettings());
  ipc.on('theme/change', (theme) => {
    // Other values are dropped; `system` has a message of its own.
    if (theme === 'light' || theme === 'dark') apply(theme);
  });
  ipc.on('theme/system', () => apply('system'));
};

export default enter;
