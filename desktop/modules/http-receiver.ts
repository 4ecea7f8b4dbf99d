import { app, logger } from '../environment.ts';
import { getRedirectAddress, showsBuyDetail } from '../receiver/getRedirectAddress.ts';
import { HttpReceiver } from '../receiver/HttpReceiver.ts';
import { ipc } from '../shell/index.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const enter: ModuleEntry = ({ mainWindow, src }) => {
  const receiver = new HttpReceiver();
  /**
   * How many returns each route may still bring. Any web site can send the browser there, and a new page drops
   * open wallets and a running firmware update: a return counts once for each address that the page asked for.
   */
  const expected = new Map<unknown, number>();

  const followReturn = (route: string, path: string) => {
    const address = getRedirectAddress(src, path);
    const count = expected.get(route);
    if (!address || !count) {
      logger.warn(
        'http-receiver',
        `Redirect refused: ${address ? 'none is expected' : 'its path is unknown'}`,
      );
      return;
    }
    expected.set(route, count - 1);
    if (route !== '/buy-redirect' || !showsBuyDetail(mainWindow.url, path)) mainWindow.load(address);
    mainWindow.focus();
  };

  receiver.on('server/listening', () => {
    receiver.on('oauth/response', (response) => {
      mainWindow.send('oauth/response', response);
      mainWindow.focus();
    });
    receiver.on('buy/redirect', (path) => followReturn('/buy-redirect', path));
    receiver.on('sell/redirect', (path) => followReturn('/sell-redirect', path));
    receiver.on('spend/message', (message) => mainWindow.send('spend/message', message));
    ipc.handle('server/request-address', (pathname) => {
      const address = receiver.getRouteAddress(pathname);
      if (address) expected.set(pathname, (expected.get(pathname) ?? 0) + 1);
      return address;
    });
  });

  logger.info('http-receiver', 'Starting server');
  // The receiver reports a failed start itself.
  receiver.start().catch(() => {});

  app.onQuit(() => {
    logger.info('http-receiver', 'Stopping server (app quit)');
    receiver.stop();
  });
};

export default enter;
