/*
 * Decides which requests may leave. One of type `xhr` goes on only if `isAllowedHost` accepts its
 * hostname, and is cancelled otherwise; another type gets no answer, which leaves it to the next
 * filter. The log has the address from `withoutQuery`, while the decision is made on the hostname
 * of the full URL.
 */
import { app, logger } from '../environment.ts';
import { withoutQuery } from '../logging/withoutQuery.ts';
import { isAllowedHost } from '../network/isAllowedHost.ts';
import type { ModuleEntry } from './ModuleContext.ts';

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
    // The user hears of a host once in the module's life; later requests to it are still cancelled
    // and logged.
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
