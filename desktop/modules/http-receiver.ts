import { app, logger } from '../environment.ts';
import { getRedirectAddress, showsBuyDetail } from '../receiver/getRedirectAddress.ts';
import { HttpReceiver } from '../receiver/HttpReceiver.ts';
import { type AppWindow, ipc } from '../shell/index.ts';
import type { ModuleEntry } from '../start/ModuleContext.ts';

const handleSellRedirect = (path: string, mainWindow: AppWindow, src: string) => {
  const address = getRedirectAddress(src, path);
  if (!address) {
    logger.warn('http-receiver', 'Redirect refused: its path is unknown');
    return;
  }
  mainWindow.load(address);
  mainWindow.focus();
};

const handleBuyRedirect = (path: string, mainWindow: AppWindow, src: string) => {
  if (showsBuyDetail(mainWindow.url, path)) mainWindow.focus();
  else handleSellRedirect(path, mainWindow, src);
};

const enter: ModuleEntry = ({ mainWindow, src }) => {
  const receiver = new HttpReceiver();

  receiver.on('server/listening', () => {
    receiver.on('oauth/response', (response) => {
      mainWindow.send('oauth/response', response);
      mainWindow.focus();
    });
    receiver.on('buy/redirect', (path) => handleBuyRedirect(path, mainWindow, src));
    receiver.on('sell/redirect', (path) => handleSellRedirect(path, mainWindow, src));
    receiver.on('spend/message', (message) => mainWindow.send('spend/message', message));
    ipc.handle('server/request-address', (pathname) => receiver.getRouteAddress(pathname));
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
