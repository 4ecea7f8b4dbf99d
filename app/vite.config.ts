import { defineConfig } from 'vite';

/** The renderer's page: `/index.html` with its files in `/js/`. */
export default defineConfig({
  root: import.meta.dirname,
  publicDir: false,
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
