/*
 * Sends addresses that leave the application to the user's browser. New windows and navigation to
 * another origin both end in open, which refuses unknown kinds of address first and, while Tor is
 * running, asks the user before going on.
 */
import { app, logger } from '../environment.ts';
import { withoutQuery } from '../logging/withoutQuery.ts';
import { isExternalAddress, openExternal } from '../shell/index.ts';
import type { ModuleEntry } from './ModuleContext.ts';

/** Authorisation pages of the cloud drives. */
const OAUTH_PAGES = ['https://accounts.google.com/o/oauth2/', 'https://www.dropbox.com/oauth2/'];

const enter: ModuleEntry = ({ mainWindow, src, store, interceptor }) => {
  const open = async (url: string) => {
    const address = withoutQuery(url);
    if (!isExternalAddress(url)) {
      logger.warn('external-links', `${address} was not allowed (unknown kind of address)`);
      return;
    }
    // Being on this list adds a log line and nothing more; other addresses go on as well.
    if (OAUTH_PAGES.some((page) => url.startsWith(page)))
      logger.info('external-links', `${address} was allowed (OAuth list)`);
    if (url !== mainWindow.url) {
      if (store.getTorSettings().running) {
        const answer = await app.showMessageBox({
          message: `The following URL is going to be opened in your browser\n\n${url}`,
          buttons: ['Cancel', 'Continue'],
        });
        // The answer is the button's index: 1 is Continue, and anything else refuses.
        if (answer !== 1) {
          logger.info('external-links', `${address} was not allowed by user in TOR mode`);
          return;
        }
        logger.info('external-links', `${address} was allowed by user in TOR mode`);
      }
      logger.info('external-links', `${address} opened in default browser`);
    }
    openExternal(url);
  };

  mainWindow.on('open-window', (url) => void open(url));

  // Another site in the application's place would pass for it, and there is no way back.
  interceptor.onBeforeRequest(({ url, isWindow }) => {
    // Origins are compared, not whole addresses, so the application's own routes load as usual.
    if (!isWindow || new URL(url).origin === new URL(src).origin) return undefined;
    void open(url);
    // The navigation is cancelled at once, without waiting for what open asks the user.
    return { cancel: true };
  });
};

export default enter;
