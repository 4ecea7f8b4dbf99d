export interface GraphRange {
  label: 'day' | 'week' | 'month' | 'year' | 'all' | 'range';
  startDate: Date | null;
  endDate: Date | null;
  groupBy: 'day' | 'month';
}

const DEFAULT_GRAPH_RANGE: GraphRange = { label: 'all', startDate: null, endDate: null, groupBy: 'month' };

export const WALLET_CONSTANTS = {
  /** Of one account type. */
  MAX_ACCOUNTS: 10,
  /** Discovery ends there even if the server calls every account used. */
  MAX_FOUND_ACCOUNTS: 100,
  /** Unused addresses in a row that a backend still looks at. */
  FRESH_ADDRESS_LIMIT: 20,
  TXS_PER_PAGE: 25,
  DEFAULT_GRAPH_RANGE,
  IMPORTANT_NOTIFICATION_TYPES: [
    'tx-sent',
    'tx-received',
    'tx-confirmed',
    'clear-storage',
    'pin-changed',
    'device-wiped',
    'backup-success',
    'backup-failed',
  ],
} as const;
