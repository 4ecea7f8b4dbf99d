/*
 * Starts the device daemon and lets the page talk to it under the application's public origin. The
 * origin rule is set before the start, so it already holds for the first request. A failed start
 * is logged and the module goes on, to the check for a foreign daemon and the quit handler that
 * stops its own.
 */
import { app, hasSwitch, logger } from '../environment.ts';
import { withoutQuery } from '../logging/withoutQuery.ts';
import { APP_ORIGIN } from '../network/domains.ts';
import { BRIDGE_PORT, BridgeProcess } from '../processes/BridgeProcess.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const REFUSED =
  'Another program is using the devices.\n\nIs the demo running, or is your device still busy with a backup or new firmware? Orvel finds your device as soon as that has ended.';

const enter: ModuleEntry = async ({ src }) => {
  const daemon = new BridgeProcess();

  app.network.replaceOrigin({
    matches: ({ origin }) => origin === `http://127.0.0.1:${BRIDGE_PORT}`,
    from: new URL(src).origin,
    to: APP_ORIGIN,
    onChange: (url) => logger.debug('bridge', `Setting header for ${withoutQuery(url)}`),
    // A page that goes gives its device back, but the browser drops that request together with the page.
    onFailure: (url) => {
      // Other failed requests are left alone; repeating them here could act on the device a second
      // time.
      if (!url.pathname.includes('/release/')) return;
      fetch(url, { method: 'POST', headers: { Origin: APP_ORIGIN } }).catch(() => {});
    },
  });

  const isDevelopment = hasSwitch('bridge-dev');
  logger.info('bridge', `Starting (Dev: ${isDevelopment ? 'Yes' : 'No'})`);
  try {
    await (isDevelopment ? daemon.startDev() : daemon.start());
  } catch (error) {
    logger.error('bridge', `Start failed: ${(error as Error).message}`);
  }
  if (daemon.isRefused) {
    logger.error('bridge', `The daemon at port ${BRIDGE_PORT} is another program's`);
    // Not awaited, so the quit handler below is registered while the message is still open.
    void app.showMessageBox({ message: REFUSED, buttons: ['OK'] });
  }

  app.onQuit(() => {
    logger.info('bridge', 'Stopping (app quit)');
    void daemon.stop();
  });
};

export default enter;
