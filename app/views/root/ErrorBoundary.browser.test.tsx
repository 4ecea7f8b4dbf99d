/*
 * Checks the path from a render error through the boundary to the crash reporter, with a transport
 * that collects reports in an array instead of sending them. Reporting is loaded asynchronously,
 * so the test first provokes reports until one arrives, then empties the array and renders the
 * broken page.
 */
import { expect, test, vi } from 'vitest';
import { enableAnalytics, initAnalytics } from '../../actions/analytics/analyticsActions.ts';
import { initCrashReporting } from '../../actions/analytics/crashReportActions.ts';
import { Providers } from '../../components/common/Providers.tsx';
import { createAppRoot } from '../../createAppRoot.ts';
import { createCrashReporter } from '../../services/createCrashReporter.ts';
import { CRASH_REPORT_CONFIG } from '../../tables/CRASH_REPORT_CONFIG.ts';
import { createTestStore } from '../../testing/createTestStore.ts';
import { ConnectedErrorBoundary } from './ErrorBoundary.tsx';

/**
 * Throws while rendering, which is what an error boundary catches.
 */
const Broken = () => {
  throw new Error('A piece is missing');
};

test('a page that fails to render is reported once, with what has led to it', async () => {
  const sent: string[] = [];
  const send = async (envelope: unknown) => {
    sent.push(JSON.stringify(envelope));
    return {};
  };
  const transport = () => ({ send, flush: async () => true });
  // Silenced because both the test and React write errors to the console here.
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  const store = createTestStore({}, { services: { crashReporter: createCrashReporter() } });
  // The address is only a well-formed placeholder, as `transport` takes the place of the network.
  const config = { ...CRASH_REPORT_CONFIG, dsn: `http://${'a'.repeat(32)}@127.0.0.1:1/1`, transport };
  store.dispatch(initCrashReporting(config));
  store.dispatch(initAnalytics());
  store.dispatch(enableAnalytics());
  // Until its client is loaded, the console isn't watched.
  await expect
    .poll(() => {
      console.error('Something else');
      return sent.length;
    })
    .toBeGreaterThan(0);
  // Drops the reports of the warm-up, so that `sent[0]` below is the first one after it.
  sent.length = 0;

  document.body.innerHTML = '<div id="app"></div>';
  createAppRoot().render(
    <Providers store={store}>
      <ConnectedErrorBoundary>
        <Broken />
      </ConnectedErrorBoundary>
    </Providers>,
  );
  await expect.poll(() => sent.filter((report) => report.includes('A piece is missing'))).toHaveLength(1);
  // The report has to carry the app's state along with the error.
  expect(sent[0]).toContain('"orvelState":{');
});
