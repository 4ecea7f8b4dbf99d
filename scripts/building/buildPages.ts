import { cpSync, existsSync, mkdtempSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { build } from 'vite';
import { ROOT } from './BuildSettings.ts';

/** Builds the page of each mode aside and swaps it in whole, so that a running program never sees half a page. */
export const buildPages = async (targets: { production: string; demo?: string }, version: string) => {
  // Whatever stands there would be taken over, and with it React's slow development version.
  process.env.NODE_ENV = 'production';
  const aside = mkdtempSync(`${targets.production}-`);
  const buildPage = (workspace: string, folder: string, mode = 'production') =>
    build({
      root: join(ROOT, workspace),
      configFile: join(ROOT, workspace, 'vite.config.ts'),
      mode,
      logLevel: 'warn',
      define: { __VERSION__: JSON.stringify(version) },
      // On a busy machine the bundler would advise whoever only wants to start the wallet.
      build: { outDir: join(aside, folder), rolldownOptions: { checks: { bundlerTimings: false } } },
    });
  try {
    await Promise.all([
      buildPage('connect', 'connect'),
      ...Object.keys(targets).map((mode) => buildPage('app', mode, mode)),
    ]);
    for (const [mode, target] of Object.entries(targets)) {
      cpSync(join(aside, 'connect'), join(aside, mode, 'static/connect'), { recursive: true });
      if (existsSync(target)) renameSync(target, join(aside, `${mode}-old`));
      renameSync(join(aside, mode), target);
    }
  } finally {
    rmSync(aside, { recursive: true, force: true });
  }
};
