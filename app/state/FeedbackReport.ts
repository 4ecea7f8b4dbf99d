/**
 * Holds one bug report or suggestion with flat payload fields.
 */
export type FeedbackType = 'BUG' | 'SUGGESTION';

export interface FeedbackReport {
  type: FeedbackType;
  payload: Record<string, string | number>;
}
