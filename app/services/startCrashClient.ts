import {
  type Breadcrumb,
  breadcrumbsIntegration,
  captureConsoleIntegration,
  captureException,
  dedupeIntegration,
  type ErrorEvent,
  globalHandlersIntegration,
  init,
} from '@sentry/browser';
import type { CrashReportConfig } from '../tables/CRASH_REPORT_CONFIG.ts';
import { APP_VERSION } from '../tables/RENDERER_CONSTANTS.ts';
import { redactText } from '../utils/log/redact.ts';

/** Who reports, as it stands when a report is about to leave. */
export interface Reporter {
  isAllowed: boolean;
  id?: string;
}

export interface CrashClient {
  report(error: unknown, orvelState: Record<string, unknown>): void;
}

const isNoise = ({ category, data }: Breadcrumb, logUploadUrl: string) => {
  const url = String(data?.url ?? '');
  if (category === 'fetch') return !!logUploadUrl && url.includes(logUploadUrl);
  return category === 'xhr' && url.includes('/assets/');
};

const redactTexts = <Value>(value: Value): Value =>
  value &&
  JSON.parse(JSON.stringify(value), (_, text) => (typeof text === 'string' ? redactText(text) : text));

/** Errors and requests may quote an address or a key; `extra` holds whatever was handed to the console. */
const redactEvent = ({ extra: _, ...event }: ErrorEvent): ErrorEvent => ({
  ...event,
  message: redactTexts(event.message),
  exception: redactTexts(event.exception),
  breadcrumbs: redactTexts(event.breadcrumbs),
});

export const startCrashClient = (
  { logUploadUrl, ...options }: CrashReportConfig,
  reporter: Reporter,
): CrashClient => {
  init({
    ...options,
    // No sessions and no statistics: reports are all that leaves.
    defaultIntegrations: false,
    sendClientReports: false,
    dataCollection: { userInfo: false },
    integrations: [
      captureConsoleIntegration({ levels: ['error'] }),
      globalHandlersIntegration(),
      dedupeIntegration(),
      // What was clicked is described by its texts, which may be the user's labels.
      breadcrumbsIntegration({ dom: false }),
    ],
    initialScope: { tags: { version: APP_VERSION, allowReport: true } },
    beforeSend: (event) => (reporter.isAllowed ? { ...redactEvent(event), user: { id: reporter.id } } : null),
    beforeBreadcrumb: (crumb) => (reporter.isAllowed && !isNoise(crumb, logUploadUrl) ? crumb : null),
  });
  return { report: (error, orvelState) => void captureException(error, { contexts: { orvelState } }) };
};
