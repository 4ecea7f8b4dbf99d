/*
 * Picks the feedback category from the route's path, and failing that from the app. An app that
 * isn't listed gives undefined.
 */
import type { AppState } from '../../state/AppState.ts';
import type { FeedbackCategory } from '../../tables/FEEDBACK.ts';

/**
 * These are tried before the app, in this order, and match as prefixes.
 */
const BY_PATH: [start: string, FeedbackCategory][] = [
  ['/accounts/coinmarket', 'trade'],
  ['/accounts/send', 'send'],
  ['/accounts/receive', 'receive'],
];

const BY_APP: Record<string, FeedbackCategory> = {
  dashboard: 'dashboard',
  wallet: 'account',
  settings: 'settings',
};

/** A bug most likely lies where the user is. */
export const getInitialFeedbackCategory = ({
  route,
  app,
}: AppState['router']): FeedbackCategory | undefined =>
  BY_PATH.find(([start]) => route?.pattern.startsWith(start))?.[1] ?? BY_APP[app];
