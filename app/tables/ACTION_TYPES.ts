import { BLOCKCHAIN } from '@orvel/connect';

/** Later ones are greater: comparisons rely on it. */
export const DiscoveryStatus = { IDLE: 0, RUNNING: 1, STOPPING: 2, STOPPED: 3, COMPLETED: 4 } as const;
export type DiscoveryStatus = (typeof DiscoveryStatus)[keyof typeof DiscoveryStatus];

// The families that code goes through as a whole; any other type is written where it is used.

export const ACCOUNT_ACTION_TYPES = {
  DISPOSE: '@account/dispose',
  CREATE: '@account/create',
  REMOVE: '@account/remove',
  UPDATE: '@account/update',
  CHANGE_VISIBILITY: '@account/change-visibility',
  UPDATE_SELECTED_ACCOUNT: '@account/update-selected-account',
} as const;

export const BLOCKCHAIN_ACTION_TYPES = {
  READY: '@blockchain/ready',
  RECONNECT_TIMEOUT_START: '@blockchain/reconnect-timeout-start',
  CONNECTED: '@blockchain/connected',
  UPDATE_FEE: '@blockchain/update-fee',
  CONNECT: BLOCKCHAIN.CONNECT,
  ERROR: BLOCKCHAIN.ERROR,
  BLOCK: BLOCKCHAIN.BLOCK,
  NOTIFICATION: BLOCKCHAIN.NOTIFICATION,
  FIAT_RATES_UPDATE: BLOCKCHAIN.FIAT_RATES_UPDATE,
} as const;

export const DISCOVERY_ACTION_TYPES = {
  CREATE: '@discovery/create',
  START: '@discovery/start',
  UPDATE: '@discovery/update',
  INTERRUPT: '@discovery/interrupt',
  COMPLETE: '@discovery/complete',
  STOP: '@discovery/stop',
  REMOVE: '@discovery/remove',
  STATUS: DiscoveryStatus,
} as const;
