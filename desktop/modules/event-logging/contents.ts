/*
 * Logs what happens to the page: failed loads, navigation, crashes, hangs and the developer tools.
 * Addresses are cut before their query on the way into the log.
 */
import { app, hasSwitch, isDev, logger } from '../../environment.ts';
import { withoutQuery } from '../../logging/withoutQuery.ts';
import type { ModuleEntry } from '../ModuleContext.ts';

const enter: ModuleEntry = ({ mainWindow }) => {
  mainWindow.on('load-failed', (url, code, description) =>
    logger.error('content', `Failure to load ${withoutQuery(url)} (${code} - ${description})`),
  );
  mainWindow.on('navigate', (url) => logger.info('content', `Navigate to ${withoutQuery(url)}`));
  mainWindow.on('gone', (reason) => logger.error('content', `Render process gone (reason: ${reason})`));

  // Set while the page hangs; the two handlers below share it to measure how long that lasted.
  let stoppedAt: number | undefined;
  mainWindow.on('unresponsive', (since) => {
    stoppedAt = since;
    logger.warn('content', 'Unresponsive');
  });
  mainWindow.on('responsive', () => {
    if (stoppedAt === undefined) return;
    // A hang of 2500 ms is logged as 2.5s.
    logger.warn('content', `Responsive again after ${((Date.now() - stoppedAt) / 1000).toFixed(1)}s`);
    stoppedAt = undefined;
  });

  app.on('dev-tools', (isOpen) => logger.info('content', `Dev tools ${isOpen ? 'opened' : 'closed'}`));

  // In development the switch has no effect, and the page's console lines are not copied here.
  if (!isDev && hasSwitch('log-ui'))
    mainWindow.on('console', ({ level, text, source, line }) =>
      logger.log(level, 'ui-log', `${text} - ${withoutQuery(source)}:${line}`),
    );
};

export default enter;
