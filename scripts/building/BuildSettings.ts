import { readFileSync } from 'node:fs';
import { join, resolve } from 'node:path';

export const ROOT = resolve(import.meta.dirname, '../..');

export interface BuildSettings {
  version: string;
  /** The repository's address in the release API. */
  feed: string;
  /** Armored. A program without it never updates itself. */
  publicKey?: string;
  /** Names the project of a crash-report service, to which the page sends its reports. */
  crashReportDsn?: string;
}

export const readBuildSettings = (env = process.env): BuildSettings => ({
  version: env.ORVEL_VERSION || JSON.parse(readFileSync(join(ROOT, 'package.json'), 'utf8')).version,
  feed: env.ORVEL_UPDATE_FEED || 'https://api.releases.example/repos/vexlon/orvel',
  publicKey: env.APP_PUBKEY || undefined,
  crashReportDsn: env.ORVEL_CRASH_REPORT_DSN,
});
