import { withExtraArgument } from 'redux-thunk';
import { accountLifecycleMiddleware } from './accountLifecycleMiddleware.ts';
import { analyticsMiddleware } from './analyticsMiddleware.ts';
import { appMiddleware } from './appMiddleware.ts';
import { backendEventsMiddleware } from './backendEventsMiddleware.ts';
import { backupMiddleware } from './backupMiddleware.ts';
import { buttonRequestMiddleware } from './buttonRequestMiddleware.ts';
import { coinmarketMiddleware } from './coinmarketMiddleware.ts';
import { decisionMiddleware } from './decisionMiddleware.ts';
import { discoveryControlMiddleware } from './discoveryControlMiddleware.ts';
import { firmwareMiddleware } from './firmwareMiddleware.ts';
import { graphMiddleware } from './graphMiddleware.ts';
import { logMiddleware } from './logMiddleware.ts';
import type { AppMiddleware } from './Middleware.ts';
import { messageSystemMiddleware } from './messageSystemMiddleware.ts';
import { metadataMiddleware } from './metadataMiddleware.ts';
import { notificationsMiddleware } from './notificationsMiddleware.ts';
import { onboardingMiddleware } from './onboardingMiddleware.ts';
import { processModeMiddleware } from './processModeMiddleware.ts';
import { protocolMiddleware } from './protocolMiddleware.ts';
import { ratesUpdateMiddleware } from './ratesUpdateMiddleware.ts';
import { recoveryMiddleware } from './recoveryMiddleware.ts';
import { redirectMiddleware } from './redirectMiddleware.ts';
import { storageMiddleware } from './storageMiddleware.ts';
import { toastMiddleware } from './toastMiddleware.ts';

const thunkMiddleware = ((store, services) => withExtraArgument(services)(store as never)) as AppMiddleware;

interface Place {
  name: string;
  /** Absent until the feature that it belongs to is built. */
  middleware?: AppMiddleware;
}

/** An action passes them in this order, and then the reducers. Features rely on it. */
export const MIDDLEWARES = [
  { name: 'thunkMiddleware', middleware: thunkMiddleware },
  { name: 'toastMiddleware', middleware: toastMiddleware },

  { name: 'logMiddleware', middleware: logMiddleware },
  { name: 'redirectMiddleware', middleware: redirectMiddleware },
  { name: 'appMiddleware', middleware: appMiddleware },
  { name: 'analyticsMiddleware', middleware: analyticsMiddleware },
  { name: 'buttonRequestMiddleware', middleware: buttonRequestMiddleware },
  { name: 'notificationsMiddleware', middleware: notificationsMiddleware },
  { name: 'metadataMiddleware', middleware: metadataMiddleware },
  { name: 'processModeMiddleware', middleware: processModeMiddleware },
  { name: 'messageSystemMiddleware', middleware: messageSystemMiddleware },
  { name: 'protocolMiddleware', middleware: protocolMiddleware },

  { name: 'backendEventsMiddleware', middleware: backendEventsMiddleware },
  { name: 'accountLifecycleMiddleware', middleware: accountLifecycleMiddleware },
  { name: 'discoveryControlMiddleware', middleware: discoveryControlMiddleware },
  { name: 'ratesUpdateMiddleware', middleware: ratesUpdateMiddleware },
  { name: 'storageMiddleware', middleware: storageMiddleware },
  { name: 'graphMiddleware', middleware: graphMiddleware },
  { name: 'coinmarketMiddleware', middleware: coinmarketMiddleware },

  { name: 'onboardingMiddleware', middleware: onboardingMiddleware },
  { name: 'firmwareMiddleware', middleware: firmwareMiddleware },
  { name: 'backupMiddleware', middleware: backupMiddleware },
  { name: 'recoveryMiddleware', middleware: recoveryMiddleware },

  { name: 'decisionMiddleware', middleware: decisionMiddleware },
] as const satisfies Place[];
