import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findChromium } from './scripts/findChromium.ts';

const built = ['**/node_modules/**', 'build/**', 'desktop/dist*/**'];

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'node',
          environment: 'node',
          include: ['**/*.test.ts'],
          exclude: [...built, '**/*.browser.test.ts', '**/*.road.test.ts'],
          testTimeout: 20_000,
          hookTimeout: 30_000,
        },
      },
      {
        // Found only once a test runs, a package makes the page load anew and fails that test.
        optimizeDeps: {
          include: [
            'react',
            'react-dom',
            'react-dom/client',
            'react/jsx-dev-runtime',
            'vitest-browser-react',
            'date-fns',
            'react-day-picker',
            'react-intl',
            '@bufbuild/protobuf/wire',
            'axe-core',
            'bignumber.js',
          ],
        },
        test: {
          name: 'browser',
          include: ['**/*.browser.test.{ts,tsx}'],
          exclude: built,
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({ launchOptions: { executablePath: findChromium() } }),
            instances: [{ browser: 'chromium' }],
          },
        },
      },
      {
        // Started programs on their fixed ports: one file after the other.
        test: {
          name: 'road',
          environment: 'node',
          include: ['**/*.road.test.ts'],
          exclude: built,
          fileParallelism: false,
          testTimeout: 120_000,
          hookTimeout: 120_000,
        },
      },
    ],
  },
});
