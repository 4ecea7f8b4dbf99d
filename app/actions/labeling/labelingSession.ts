import type { AbstractMetadataProvider } from '../../services/labeling/AbstractMetadataProvider.ts';
import { perStore } from '../perStore.ts';

/** What labeling keeps beside the state. */
interface LabelingSession {
  provider?: AbstractMetadataProvider;
  /** By device state. */
  refreshTimers: Map<string, ReturnType<typeof setInterval>>;
  /** Wallets, by device state, whose drive was out of reach when their labels were to be loaded. */
  unread: Set<string>;
  /** The last load or save of each file. */
  queues: Map<string, Promise<unknown>>;
  /** The set-ups that are running, by device state. */
  setUps: Map<string, Promise<boolean>>;
  /** Wallets, by device state, whose device has failed to give their master key. */
  failedRequests: Set<string>;
  /** The requests for a master key that the device hasn't answered yet, by device state. */
  keyRequests: Map<string, Promise<void>>;
}

export const getSession = perStore(
  (): LabelingSession => ({
    refreshTimers: new Map(),
    unread: new Set(),
    queues: new Map(),
    setUps: new Map(),
    failedRequests: new Set(),
    keyRequests: new Map(),
  }),
);
