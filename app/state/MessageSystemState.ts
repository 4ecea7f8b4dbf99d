export type MessageCategory = 'banner' | 'context' | 'modal';

/** A notice of the makers, with the conditions under which it is shown. */
export interface MessageSystemConfig {
  sequence: number;
  actions: {
    conditions: Record<string, unknown>[];
    message: { id: string; category: MessageCategory | MessageCategory[]; priority: number };
  }[];
}

export interface MessageSystemState {
  config: MessageSystemConfig | null;
  currentSequence: number;
  /** Of the last fetch, in milliseconds. */
  timestamp: number;
  /** The ids of the messages whose conditions hold. */
  validMessages: Record<MessageCategory, string[]>;
  dismissedMessages: Record<string, Record<MessageCategory, boolean>>;
}
