import { execFileSync } from 'node:child_process';
import { defineConfig, type Plugin } from 'vite';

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

const demoEntry: Plugin = {
  name: 'demo-entry',
  transformIndexHtml: { order: 'pre', handler: (html) => html.replace('/main.tsx', '/demo/main.ts') },
};

/** The renderer's page: `/index.html` with its code in `/js/`, and what `public/` holds as it is. */
export default defineConfig(({ mode }) => ({
  root: import.meta.dirname,
  plugins: mode === 'demo' ? [demoEntry] : [],
  define: {
    __COMMIT__: JSON.stringify(readCommit()),
    __DRIVE_CLIENTS__: JSON.stringify(
      mode === 'demo'
        ? { dropbox: 'demo', google: 'demo', googleSecret: 'demo' }
        : {
            dropbox: process.env.ORVEL_DROPBOX_APP_KEY ?? '',
            google: process.env.ORVEL_GOOGLE_CLIENT_ID ?? '',
            googleSecret: process.env.ORVEL_GOOGLE_CLIENT_SECRET ?? '',
          },
    ),
    __CRASH_REPORTS__: JSON.stringify({
      dsn: (mode !== 'demo' && process.env.ORVEL_CRASH_REPORT_DSN) || '',
      logUploadUrl: process.env.ORVEL_LOG_UPLOAD_URL ?? '',
    }),
  },
  build: {
    outDir: '../build',
    emptyOutDir: false,
    assetsDir: 'js',
    assetsInlineLimit: 0,
    modulePreload: { polyfill: false },
    target: 'es2023',
    // For older browsers `light-dark()` would be rewritten into something that doesn't follow our palettes.
    cssTarget: 'chrome130',
    chunkSizeWarningLimit: 2000,
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            { name: 'react', test: /\/createAppRoot\.ts$/ },
            // The rest of the first load, which would otherwise come in dozens of files.
            { name: 'app', tags: ['$initial'] },
          ],
        },
      },
      // "use client" in a library speaks to servers, and the page has none.
      checks: { moduleLevelDirective: false },
    },
  },
  worker: { format: 'es' },
}));
