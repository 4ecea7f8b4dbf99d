import { execFileSync } from 'node:child_process';
import { defineConfig } from 'vite';

const readCommit = () => {
  try {
    return execFileSync('git', ['rev-parse', 'HEAD'], {
      cwd: import.meta.dirname,
      encoding: 'utf8',
      stdio: ['ignore', 'pipe', 'ignore'],
    }).trim();
  } catch {
    // Built from an archive.
    return '';
  }
};

/** The renderer's page: `/index.html` with its code in `/js/`, and what `public/` holds as it is. */
export default defineConfig({
  root: import.meta.dirname,
  define: { __COMMIT__: JSON.stringify(readCommit()) },
  build: {
    outDir: '../build',
    emptyOutDir: false,
    assetsDir: 'js',
    assetsInlineLimit: 0,
    modulePreload: { polyfill: false },
    target: 'es2023',
    chunkSizeWarningLimit: 2000,
  },
  worker: { format: 'es' },
});
