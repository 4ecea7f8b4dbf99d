import type { AbstractMetadataProvider } from '../../services/labeling/AbstractMetadataProvider.ts';
import type { AppState } from '../../state/AppState.ts';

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
  /** Ends when the device has answered the last request for a master key. */
  keyRequest?: Promise<void>;
}

const sessions = new WeakMap<object, LabelingSession>();

/** Each store has its own. */
export const getSession = (getState: () => AppState): LabelingSession => {
  const session = sessions.get(getState) ?? {
    refreshTimers: new Map(),
    unread: new Set(),
    queues: new Map(),
    setUps: new Map(),
    failedRequests: new Set(),
  };
  sessions.set(getState, session);
  return session;
};
