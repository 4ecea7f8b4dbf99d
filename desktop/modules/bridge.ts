import { APP_ORIGIN } from '../domains.ts';
import { app, hasSwitch, logger } from '../environment.ts';
import type { ModuleEntry } from '../ModuleContext.ts';
import { BRIDGE_PORT, BridgeProcess } from '../processes/BridgeProcess.ts';
import { withoutQuery } from '../withoutQuery.ts';

const enter: ModuleEntry = async () => {
  const daemon = new BridgeProcess();

  app.network.replaceOrigin(
    ({ protocol, hostname, port }) =>
      protocol === 'http:' && hostname === '127.0.0.1' && port === `${BRIDGE_PORT}`,
    APP_ORIGIN,
    (url) => logger.debug('bridge', `Setting header for ${withoutQuery(url)}`),
  );

  const isDevelopment = hasSwitch('bridge-dev');
  logger.info('bridge', `Starting (Dev: ${isDevelopment ? 'Yes' : 'No'})`);
  try {
    await (isDevelopment ? daemon.startDev() : daemon.start());
  } catch (error) {
    logger.error('bridge', `Start failed: ${(error as Error).message}`);
  }

  app.onQuit(() => {
    logger.info('bridge', 'Stopping (app quit)');
    void daemon.stop();
  });
};

export default enter;
