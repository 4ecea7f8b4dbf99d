/*
 * Fixes the order in which an action travels through the app's middlewares. Code that a middleware
 * runs before `next` follows the list and sees the state before the reducers; code after `next`
 * runs in reverse and sees the new state. An action dispatched through the store, rather than
 * passed to `next`, starts again at the top.
 */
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

/**
 * Adapts redux-thunk to the app's middleware shape, so that thunks get `services` as their third
 * argument. It has to be first: it calls a dispatched function instead of passing it on, so the
 * middlewares below receive plain actions and can read `type` without a check.
 */
const thunkMiddleware = ((store, services) => withExtraArgument(services)(store as never)) as AppMiddleware;

/** An action passes them in this order, and then the reducers. Features rely on it. */
export const MIDDLEWARES: readonly AppMiddleware[] = [
  thunkMiddleware,
  toastMiddleware,

  logMiddleware,
  redirectMiddleware,
  appMiddleware,
  analyticsMiddleware,
  buttonRequestMiddleware,
  notificationsMiddleware,
  metadataMiddleware,
  processModeMiddleware,
  messageSystemMiddleware,
  protocolMiddleware,

  backendEventsMiddleware,
  accountLifecycleMiddleware,
  discoveryControlMiddleware,
  ratesUpdateMiddleware,
  storageMiddleware,
  graphMiddleware,
  coinmarketMiddleware,

  onboardingMiddleware,
  firmwareMiddleware,
  backupMiddleware,
  recoveryMiddleware,

  decisionMiddleware,
];
