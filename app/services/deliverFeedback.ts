import type { FeedbackReport } from '../state/FeedbackReport.ts';

const FEEDBACK_URL = 'https://feedback.vexlon.example';
const TIMEOUT = 20_000;

export const deliverFeedback = async ({ type, payload }: FeedbackReport): Promise<void> => {
  const query = new URLSearchParams(Object.entries(payload).map(([key, value]) => [key, String(value)]));
  const log = type === 'BUG' ? 'bugs' : 'feedback';
  const response = await fetch(`${FEEDBACK_URL}/orvel/${log}/develop.log?${query}`, {
    // An answer from the cache would be no delivery, and the text would stay on the disk.
    cache: 'no-store',
    signal: AbortSignal.timeout(TIMEOUT),
  });
  if (!response.ok) throw new Error(`The feedback service answered ${response.status}`);
};
