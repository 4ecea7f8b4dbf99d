export type MessageCategory = 'banner' | 'context' | 'modal';

/** A range of semantic versions, or any of several. "!" matches none. */
export type VersionCondition = string | string[];

/** Holds when every field that it has holds. */
export interface MessageCondition {
  duration?: { from: string; to: string };
  /** By the name of the environment, the system, the browser or the transport. */
  environment?: Record<string, VersionCondition>;
  os?: Record<string, VersionCondition>;
  browser?: Record<string, VersionCondition>;
  transport?: Record<string, VersionCondition>;
  /** Any of them; the keys are `tor` and the symbols of networks. */
  settings?: Record<string, boolean>[];
  /** Any of them; the empty list asks for no device. */
  devices?: { model: string; vendor: string; firmware: VersionCondition; variant: string }[];
}

/** By language. */
type MessageText = { en: string } & Record<string, string | undefined>;

/** A notice of the makers. */
export interface Message {
  id: string;
  category: MessageCategory | MessageCategory[];
  priority: number;
  variant: 'info' | 'warning' | 'critical';
  content: MessageText;
  dismissible?: boolean;
  /** The link is an address, or the name of a route. */
  cta?: { action: 'internal-link' | 'external-link'; label: MessageText; link: string };
}

export interface MessageSystemConfig {
  sequence: number;
  actions: { conditions: MessageCondition[]; message: Message }[];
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
