import { APP_VERSION, COMMIT_HASH } from './RENDERER_CONSTANTS.ts';

/** Written in by the build; tests run without one. */
declare const __CRASH_REPORTS__: { dsn: string; logUploadUrl: string } | undefined;

export const CRASH_REPORT_CONFIG = {
  /** Without the project's address at the service, nothing is reported. */
  ...(typeof __CRASH_REPORTS__ === 'undefined' ? { dsn: '', logUploadUrl: '' } : __CRASH_REPORTS__),
  release: `${APP_VERSION}.desktop.${COMMIT_HASH}`,
  environment: 'desktop',
  normalizeDepth: 4,
  maxBreadcrumbs: 30,
};

export type CrashReportConfig = typeof CRASH_REPORT_CONFIG;
