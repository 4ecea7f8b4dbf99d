import { spawnSync } from 'node:child_process';
import { join } from 'node:path';
import { desktopApi } from './desktopApi.ts';
import { app, args, hasSwitch, isDev, logger, userDataPath } from './environment.ts';
import { RequestInterceptor } from './network/RequestInterceptor.ts';
import { ipc } from './shell/index.ts';
import { loadModules, preloadModules } from './start/loadModules.ts';
import { getBuildInfo, getComputerInfo } from './start/systemInfo.ts';
import { createStore } from './storage/createStore.ts';
import { getDefaultWinBounds, MINIMUM_SIZE } from './storage/getDefaultWinBounds.ts';

const TITLE = 'Vexlon Orvel';
const NOTIFICATION_TIMEOUT = 5000;
const src = isDev ? 'http://localhost:8000/' : 'http://localhost/';
/** Without web security the browser gives the very first page no scripts of ours; every later one has them. */
const BLANK_PAGE = 'data:text/html,';

const initApp = async () => {
  const store = createStore(join(userDataPath, 'settings.json'));
  const stored = store.getWinBounds();
  const firstPage = __DEMO__ && hasSwitch('first-run') ? `${src}?first-run` : src;
  const opening = app.openWindow(
    isDev ? BLANK_PAGE : firstPage,
    {
      title: TITLE,
      userAgent: `Orvel/${__VERSION__}`,
      minimum: MINIMUM_SIZE,
      api: { ...desktopApi, origin: new URL(src).origin },
      hasDevTools: isDev,
    },
    stored,
  );
  logger.info('build', getBuildInfo());
  if (logger.level === 'debug') logger.debug('computer', getComputerInfo());

  // Not before the browser has been started.
  setTimeout(preloadModules, 50);
  const mainWindow = await opening;
  app.onQuit(() => {
    if (mainWindow.isClosed) return;
    mainWindow.removeAllListeners();
    logger.exit();
  });
  const { width, height } = stored ?? getDefaultWinBounds(await mainWindow.getDisplaySize());
  logger.debug('init', `Create Browser Window (${width}x${height})`);
  // A window that is closed by now needs no size.
  mainWindow.setSize(width, height).catch(() => {});

  logger.debug('init', `Load URL (${src})`);
  const interceptor = new RequestInterceptor(app.network);
  await loadModules({ mainWindow, src, store, interceptor });
  await mainWindow.prepared;
  app.network.open();
  if (isDev) mainWindow.load(firstPage);
};

for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => void app.quit());

logger.info('main', 'Application starting');
// An error, so that it shows at the usual log level.
if (process.getuid?.() === 0)
  logger.error('main', "Running as root: Chromium's sandbox is off. Start the program as an ordinary user.");

ipc.on('app/restart', () => {
  logger.info('main', 'App restart requested');
  void app.restart();
});

try {
  if (await app.requestSingleInstanceLock([...args])) await initApp();
  else logger.warn('main', 'Second instance detected, quitting...');
} catch (error) {
  // Unless the window was closed on purpose before everything stood.
  if (!app.isEnding) {
    const { message } = error as Error;
    logger.error('main', message);
    // Started from a menu, it has neither a terminal nor a window to say so.
    if (!process.stdout.isTTY)
      spawnSync('notify-send', [TITLE, message], { stdio: 'ignore', timeout: NOTIFICATION_TIMEOUT });
    await app.fail();
  }
}
