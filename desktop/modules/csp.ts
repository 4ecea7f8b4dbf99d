/*
 * Adds a content security policy to the headers of responses, unless a switch turns that off, in
 * which case the user is warned.
 */
import { app, hasSwitch, logger } from '../environment.ts';
import { withoutQuery } from '../logging/withoutQuery.ts';
import { MAKERS_DOMAIN, MAKERS_ONION, TRADE_DOMAIN } from '../network/domains.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const HEADER = 'Content-Security-Policy';

/**
 * Kinds of resource without a directive of their own, such as scripts, fall under default-src and
 * so come from the page's own origin.
 */
const POLICY = [
  "default-src 'self'",
  'connect-src *',
  // The news, logos of the trade partners' offers, and pictures that the page makes itself, such as its icons.
  `img-src 'self' data: *.${MAKERS_DOMAIN} *.${MAKERS_ONION} *.${TRADE_DOMAIN}`,
].join(';');

const enter: ModuleEntry = () => {
  if (hasSwitch('disable-csp')) {
    logger.warn('csp', 'The application was launched with CSP disabled');
    void app.showMessageBox({
      message:
        'The application is running with CSP disabled. This is a security risk! If this is not intentional, please close the application immediately.',
      buttons: ['OK'],
    });
    return;
  }
  app.network.onHeadersReceived = (url, headers) => {
    logger.debug('csp', `Header applied to ${withoutQuery(url)}`);
    // The response's headers are spread last, so one with exactly this name replaces the policy.
    return { [HEADER]: POLICY, ...headers };
  };
};

export default enter;
