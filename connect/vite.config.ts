import { defineConfig } from 'vite';

/** The core's page: `/static/connect/iframe.html` with its scripts, its data files and the backends' workers. */
export default defineConfig({
  root: import.meta.dirname,
  base: '/static/connect/',
  build: {
    outDir: '../build/static/connect',
    emptyOutDir: false,
    assetsDir: 'js',
    assetsInlineLimit: 0,
    modulePreload: { polyfill: false },
    target: 'es2023',
    chunkSizeWarningLimit: 2000,
    rollupOptions: { input: 'iframe.html' },
  },
  worker: {
    format: 'es',
    rollupOptions: { output: { entryFileNames: 'workers/[name]-[hash].js' } },
  },
});
