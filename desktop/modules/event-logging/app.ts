/*
 * Logs quitting, the closing of all windows and, as an error, the loss of a child process, and
 * does nothing else.
 */
import { app, logger } from '../../environment.ts';
import type { ModuleEntry } from '../ModuleContext.ts';

const enter: ModuleEntry = () => {
  app.onQuit(() => logger.info('app', 'Quitting'));
  app.on('all-windows-closed', () => logger.info('app', 'All windows closed'));
  app.on('child-gone', (type, reason) =>
    logger.error('app', `Child process (${type}) gone (reason: ${reason})`),
  );
};

export default enter;
