import { existsSync, mkdirSync, renameSync, rmSync } from 'node:fs';
import { resolve } from 'node:path';
import { build } from 'vite';

/** Builds the pages aside and swaps them in whole, so that a running program never sees half a page. */
const target = resolve('build');
const aside = resolve(`build-${process.pid}`);

const pages = [
  { root: 'app', folder: '.' },
  { root: 'connect', folder: 'static/connect' },
];

try {
  mkdirSync(aside);
  for (const { root, folder } of pages)
    await build({
      root: resolve(root),
      configFile: resolve(root, 'vite.config.ts'),
      logLevel: 'warn',
      build: { outDir: resolve(aside, folder) },
    });
  if (existsSync(target)) renameSync(target, `${aside}-old`);
  renameSync(aside, target);
} finally {
  rmSync(aside, { recursive: true, force: true });
  rmSync(`${aside}-old`, { recursive: true, force: true });
}
