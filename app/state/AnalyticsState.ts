export interface AnalyticsState {
  sessionId?: string;
  instanceId?: string;
  enabled?: boolean;
  /** In milliseconds. */
  sessionStart?: number;
  /** The user has answered the question. */
  confirmed: boolean;
}
