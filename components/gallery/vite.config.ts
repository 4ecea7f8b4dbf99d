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
    rolldownOptions: {
      output: {
        // The kit in a file of its own, so that each build prints what it weighs.
        codeSplitting: {
          groups: [
            { name: 'libraries', test: /node_modules\/(react|react-dom|scheduler)\// },
            {
              name: 'kit',
              test: /components\/(?!gallery|dates\/Range|dates\/Date|dates\/read|pictures\/flag)/,
            },
          ],
        },
      },
    },
  },
  preview: { headers: { 'Content-Security-Policy': policy } },
});
