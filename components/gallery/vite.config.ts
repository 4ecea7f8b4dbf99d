import { defineConfig } from 'vite';

/** The gallery is always seen as built and under the policy of the real page, by people and by tests. */
const policy = "default-src 'self';connect-src *;img-src 'self' data:";

export default defineConfig({
  root: import.meta.dirname,
  publicDir: false,
  build: {
    outDir: '../../build-gallery',
    emptyOutDir: true,
    assetsInlineLimit: 0,
    modulePreload: { polyfill: false },
    target: 'es2023',
    chunkSizeWarningLimit: 2000,
  },
  preview: { headers: { 'Content-Security-Policy': policy } },
});
