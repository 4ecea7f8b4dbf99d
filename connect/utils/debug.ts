/**
 * Gives each module a log that records its messages whether or not it prints them, so that they
 * can be collected afterwards. Logs made by `initLog` enter a shared registry under their prefix,
 * and through it they are switched on or off and merged into one list. Printing affects neither
 * what is kept nor its order.
 */
type Level = 'log' | 'error' | 'warn' | 'debug';

export interface LogMessage {
  level: Level;
  prefix: string;
  message: unknown[];
  timestamp: number;
}

const MAX_MESSAGES = 100;

/** Keeps the last messages of one module, and prints them while it is enabled. */
export class ModuleLog {
  readonly prefix: string;
  enabled: boolean;
  messages: LogMessage[] = [];

  constructor(prefix: string, enabled: boolean) {
    this.prefix = prefix;
    this.enabled = enabled;
  }

  log(...message: unknown[]) {
    this.add('log', message);
    if (this.enabled) console.log(this.prefix, ...message);
  }

  error(...message: unknown[]) {
    this.add('error', message);
    if (this.enabled) console.error(this.prefix, ...message);
  }

  warn(...message: unknown[]) {
    this.add('warn', message);
    if (this.enabled) console.warn(this.prefix, ...message);
  }

  debug(...message: unknown[]) {
    this.add('debug', message);
    // `%c` applies the style that follows it to the prefix, so the two must stay the first
    // arguments.
    if (this.enabled) console.log(`%c${this.prefix}`, 'font-weight: bold', ...message);
  }

  private add(level: Level, message: unknown[]) {
    this.messages.push({ level, prefix: this.prefix, message, timestamp: Date.now() });
    // One message comes in at a time, so dropping one is enough to hold the limit.
    if (this.messages.length > MAX_MESSAGES) this.messages.shift();
  }
}

const logs = new Map<string, ModuleLog>();

export const initLog = (prefix: string, enabled = false) => {
  const log = new ModuleLog(prefix, enabled);
  // A later log with the same prefix takes this place; the earlier one then no longer answers to
  // the switches or appears in `getLog`.
  logs.set(prefix, log);
  return log;
};

export const enableLog = (enabled: boolean) => {
  for (const log of logs.values()) log.enabled = enabled;
};

export const enableLogByPrefix = (prefix: string, enabled: boolean) => {
  const log = logs.get(prefix);
  // A prefix that isn't registered yet is ignored, and a log created later doesn't inherit the
  // setting.
  if (log) log.enabled = enabled;
};

/** The messages of all modules by time. */
export const getLog = () =>
  [...logs.values()].flatMap(({ messages }) => messages).sort((a, b) => a.timestamp - b.timestamp);
