import type { CrashReportConfig } from '../tables/CRASH_REPORT_CONFIG.ts';
import type { CrashClient, Reporter } from './startCrashClient.ts';

export interface CrashReporter {
  init(config: CrashReportConfig): void;
  setAllowed(isAllowed: boolean): void;
  setUser(id: string): void;
  /** The state must have been redacted. */
  report(error: unknown, orvelState: Record<string, unknown>): void;
}

/** Its client isn't even loaded before the user is known to allow reports. */
export const createCrashReporter = (): CrashReporter => {
  const reporter: Reporter = { isAllowed: false };
  let config: CrashReportConfig | undefined;
  let client: Promise<CrashClient | undefined> | undefined;

  const start = () => {
    if (client || !config?.dsn || !reporter.isAllowed) return;
    const settings = config;
    client = import('./startCrashClient.ts')
      .then(({ startCrashClient }) => startCrashClient(settings, reporter))
      .catch(() => undefined); // There is nowhere to report this.
  };

  return {
    init: (settings) => {
      config = settings;
      start();
    },
    setAllowed: (isAllowed) => {
      reporter.isAllowed = isAllowed;
      start();
    },
    setUser: (id) => {
      reporter.id = id;
    },
    report: (error, orvelState) => {
      if (reporter.isAllowed) void client?.then((started) => started?.report(error, orvelState));
    },
  };
};
