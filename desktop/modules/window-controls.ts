/*
 * Ties the main window to the life of the application. Closing all windows quits, a second
 * instance or the page's `app/focus` focuses the window, and its bounds are stored on quitting.
 * The other window events are only logged.
 */
import { app, logger } from '../environment.ts';
import { ipc } from '../shell/index.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const enter: ModuleEntry = ({ mainWindow, store }) => {
  app.on('all-windows-closed', () => {
    logger.info('window-control', 'Quitting app after all windows have been closed');
    void app.quit();
  });
  app.on('second-instance', () => mainWindow.focus());

  mainWindow.on('maximize', () => logger.debug('window-control', 'Maximize'));
  mainWindow.on('unmaximize', () => logger.debug('window-control', 'Unmaximize'));
  mainWindow.on('moved', () => logger.debug('window-control', 'Moved'));
  mainWindow.on('focus', () => logger.debug('window-control', 'Focus'));
  mainWindow.on('blur', () => logger.debug('window-control', 'Blur'));

  ipc.on('app/focus', () => {
    logger.debug('window-control', 'Focus requested');
    mainWindow.focus();
  });
  // The bounds are read when the handler runs, so one write covers all moves before it.
  app.onQuit(() => store.setWinBounds(mainWindow.bounds));
};

export default enter;
