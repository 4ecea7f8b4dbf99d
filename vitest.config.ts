import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { findChromium } from './desktop/shell/findChromium.ts';

const built = ['**/node_modules/**', 'build*/**', 'desktop/dist*/**'];

// Only a failing test waits this long. The usual second is too short for a busy machine.
const expect = { poll: { timeout: 15_000 } };

export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'node',
          environment: 'node',
          include: ['**/*.test.ts'],
          exclude: [...built, '**/*.browser.test.ts', '**/*.e2e.test.ts'],
          expect,
          testTimeout: 90_000,
          hookTimeout: 90_000,
        },
      },
      {
        // Found only once a test runs, a package makes the page load anew and fails that test.
        publicDir: 'app/public',
        optimizeDeps: {
          include: [
            'react',
            'react-dom',
            'react-dom/client',
            'react/jsx-dev-runtime',
            'vitest-browser-react',
            'date-fns',
            'd3-scale',
            'react-day-picker',
            'react-intl',
            '@bufbuild/protobuf/wire',
            'axe-core',
            'lottie-web/build/player/lottie_light',
            'bignumber.js',
            'bowser',
            'uqr',
            'marked',
            '@scure/bip39/wordlists/english.js',
            '@zxcvbn-ts/core',
            '@zxcvbn-ts/language-common',
            '@ethereumjs/rlp',
            'qr/decode.js',
            'idb',
            'pako',
            'oauth4webapi',
            '@sentry/browser',
            'semver/functions/coerce.js',
            'semver/functions/satisfies.js',
            'react-hook-form',
            'react-redux',
            'redux',
            'redux-thunk',
            'reselect',
            'ripple-address-codec',
          ],
        },
        test: {
          name: 'browser',
          env: { SCREENS_FOLDER: `${import.meta.dirname}/test-results/screens` },
          include: ['**/*.browser.test.{ts,tsx}'],
          exclude: built,
          // Each project takes all cores: beside the one above, a page waits seconds for a frame or a module.
          sequence: { groupOrder: 1 },
          expect,
          testTimeout: 60_000,
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              launchOptions: { executablePath: findChromium() },
              contextOptions: { viewport: { width: 1600, height: 1400 } },
              // Without it, a failing assertion on an element waits for the end of its test.
              actionTimeout: 30_000,
            }),
            locators: { testIdAttribute: 'data-test' },
            instances: [{ browser: 'chromium' }],
          },
        },
      },
      {
        // Started programs on their fixed ports: one file after the other.
        test: {
          name: 'e2e',
          environment: 'node',
          include: ['**/*.e2e.test.ts'],
          exclude: built,
          fileParallelism: false,
          sequence: { groupOrder: 2 },
          expect,
          testTimeout: 120_000,
          hookTimeout: 120_000,
        },
      },
    ],
  },
});
