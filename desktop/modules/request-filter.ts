import { app, logger } from '../environment.ts';
import { withoutQuery } from '../logging/withoutQuery.ts';
import {
  CRASH_REPORTS_HOST,
  MAKERS_DOMAIN,
  MAKERS_ONION,
  PARTNER_WALLET_DOMAIN,
  TRADE_DOMAIN,
  UPSTREAM_DOMAIN,
} from '../network/domains.ts';
import type { ModuleEntry } from './ModuleContext.ts';

/** Hosts that scripts may reach, each with its subdomains. */
export const ALLOWED_HOSTS = [
  'localhost',
  '127.0.0.1',
  TRADE_DOMAIN,
  'api.releases.example',
  'api.dropboxapi.com',
  'content.dropboxapi.com',
  'notify.dropboxapi.com',
  CRASH_REPORTS_HOST,
  'oauth2.googleapis.com',
  'www.googleapis.com',
  'api.coin-prices.example',
  PARTNER_WALLET_DOMAIN,
  UPSTREAM_DOMAIN,
  `test.${PARTNER_WALLET_DOMAIN}`,
  `static.${PARTNER_WALLET_DOMAIN}`,
  `wallet.${MAKERS_DOMAIN}`,
  MAKERS_DOMAIN,
  MAKERS_ONION,
  `static.${MAKERS_DOMAIN}`,
  `connect.${MAKERS_DOMAIN}`,
];

export const isAllowedHost = (host: string): boolean =>
  ALLOWED_HOSTS.some((allowed) => host === allowed || host.endsWith(`.${allowed}`));

const enter: ModuleEntry = ({ interceptor }) => {
  const reported = new Set<string>();

  interceptor.onBeforeRequest(({ url, resourceType }) => {
    const address = withoutQuery(url);
    if (resourceType !== 'xhr') {
      logger.debug(
        'request-filter',
        `${address} was allowed because its resource type (${resourceType}) is not filtered`,
      );
      return undefined;
    }
    const host = new URL(url).hostname;
    if (isAllowedHost(host)) {
      logger.info('request-filter', `${address} was allowed because ${host} is in the exception list`);
      return undefined;
    }
    if (!reported.has(host)) {
      reported.add(host);
      void app.showMessageBox({
        message: `Orvel blocked a request to ${host}.\n\nIf you believe this is an error, please contact our support.`,
        buttons: ['OK'],
      });
    }
    logger.warn('request-filter', `${address} was blocked because ${host} is not in the exception list`);
    return { cancel: true };
  });
};

export default enter;
