export interface LogEntry {
  /** In milliseconds. */
  time: number;
  /** Made for the log, in place of the action itself. */
  custom: boolean;
  /** With every field that it came with, unless it was made for the log. */
  action: { type: string; payload?: unknown };
}

export interface LogState {
  excludeBalanceRelated: boolean;
  /** Oldest first. */
  entries: LogEntry[];
}
