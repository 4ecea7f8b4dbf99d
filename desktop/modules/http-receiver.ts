import { app, logger } from '../environment.ts';
import { createExpectedReturns } from '../receiver/createExpectedReturns.ts';
import { getRedirectAddress, showsBuyDetail } from '../receiver/getRedirectAddress.ts';
import { HttpReceiver } from '../receiver/HttpReceiver.ts';
import { ipc } from '../shell/index.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const enter: ModuleEntry = ({ mainWindow, src, store }) => {
  const receiver = new HttpReceiver();
  const expected = createExpectedReturns(store);
  /** The latest return, for as long as the page can't be left. */
  let waiting: (() => void) | undefined;

  const followReturn = async (route: string, path: string) => {
    const address = getRedirectAddress(src, path);
    if (!address || !expected.take(address)) {
      logger.warn(
        'http-receiver',
        `Redirect refused: ${address ? 'it is not expected' : 'its path is unknown'}`,
      );
      return;
    }
    mainWindow.focus();
    const isFirst = !waiting;
    waiting = () => {
      // The page may show another purchase of the account.
      if (route === '/buy-redirect' && showsBuyDetail(mainWindow.url, path))
        mainWindow.send('buy/return', address.split('#')[1]);
      else mainWindow.load(address);
    };
    if (!isFirst) return;
    // A new page would break off a backup or an installation, which the device can't take up again.
    await mainWindow.waitForWork();
    waiting();
    waiting = undefined;
  };

  receiver.on('server/listening', () => {
    // Any site can send one. The page knows whether it waits for this one, and then asks for the focus.
    receiver.on('oauth/response', (response) => mainWindow.send('oauth/response', response));
    receiver.on('buy/redirect', (path) => followReturn('/buy-redirect', path));
    receiver.on('sell/redirect', (path) => followReturn('/sell-redirect', path));
    receiver.on('spend/message', (message) => mainWindow.send('spend/message', message));
    ipc.handle('server/request-address', (pathname) => receiver.getRouteAddress(pathname));
    ipc.on('server/expect-return', (link) => {
      const path = URL.canParse(`${link}`) && new URL(`${link}`).searchParams.get('p');
      const address = path && getRedirectAddress(src, path);
      if (address) expected.add(address);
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
