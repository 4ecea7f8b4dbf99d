import { cpSync, existsSync, renameSync, rmSync } from 'node:fs';
import { resolve } from 'node:path';
import { build } from 'vite';

/** Builds the pages aside and swaps them in whole, so that a running program never sees half a page. */
const aside = resolve(`build-${process.pid}`);

const buildPage = (root: string, folder: string, mode = 'production') =>
  build({
    root: resolve(root),
    configFile: resolve(root, 'vite.config.ts'),
    mode,
    logLevel: 'warn',
    build: { outDir: resolve(aside, folder) },
  });

try {
  await Promise.all([
    buildPage('app', 'build'),
    buildPage('app', 'build-demo', 'demo'),
    buildPage('connect', 'connect'),
  ]);
  for (const target of ['build', 'build-demo']) {
    cpSync(resolve(aside, 'connect'), resolve(aside, target, 'static/connect'), { recursive: true });
    if (existsSync(target)) renameSync(target, resolve(aside, `${target}-old`));
    renameSync(resolve(aside, target), target);
  }
} finally {
  rmSync(aside, { recursive: true, force: true });
}
