import { defineConfig, type Plugin } from 'vite';

const BASE = '/static/connect/';

/** The page greets its host before it imports the core, whose code can be on its way by then. */
const preloadCore: Plugin = {
  name: 'preload-core',
  transformIndexHtml: (_, { chunk }) =>
    chunk?.dynamicImports.map((file) => ({
      tag: 'link',
      attrs: { rel: 'modulepreload', crossorigin: true, href: BASE + file },
      injectTo: 'head',
    })),
};

/** The core's page: `/static/connect/iframe.html` with its scripts, its data files and the backends' workers. */
export default defineConfig({
  root: import.meta.dirname,
  base: BASE,
  plugins: [preloadCore],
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
