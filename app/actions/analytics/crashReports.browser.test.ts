/*
 * Runs the crash reporter in a browser with a transport that keeps each envelope in an array, so
 * the tests can read what would have left. The first test is one session in order: no choice read,
 * no choice made, allowed, refused. Its count of envelopes carries over from step to step. The
 * second test checks which stored choices allow reports.
 */
import { flush } from '@sentry/browser';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createCrashReporter } from '../../services/createCrashReporter.ts';
import { CRASH_REPORT_CONFIG } from '../../tables/CRASH_REPORT_CONFIG.ts';
import { createTestStore } from '../../testing/createTestStore.ts';
import { disposeAnalytics, enableAnalytics, initAnalytics } from './analyticsActions.ts';
import { initCrashReporting, reportToCrashService } from './crashReportActions.ts';

const OFFERS = '/coinmarket-redirect#offers/btc/normal/0-1a2b3c4d/qf/CZ/EUR/4321.09/BTC';

test('reports leave only while the user allows it, and quote neither an address nor its parameters', async () => {
  const sent: string[] = [];
  const transport = () => ({
    send: async (envelope: unknown) => {
      sent.push(JSON.stringify(envelope));
      return {};
    },
    flush: async () => true,
  });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const { dispatch, getState } = createTestStore({}, { services: { crashReporter: createCrashReporter() } });
  const crash = (message: string) => dispatch(reportToCrashService(new Error(message)));
  // The given transport takes the envelopes in place of the network, so nothing has to listen at
  // this DSN.
  const config = { ...CRASH_REPORT_CONFIG, dsn: `http://${'a'.repeat(32)}@127.0.0.1:1/1`, transport };

  dispatch(initCrashReporting(config));
  crash('before the choice is read');
  dispatch(initAnalytics());
  expect(getState().analytics).toMatchObject({ enabled: true, confirmed: false });
  crash('before the choice is made');

  dispatch(enableAnalytics());
  crash('Cannot show bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4');
  await expect.poll(() => sent).toHaveLength(1);
  // The first envelope is the third crash: the two before the choice were dropped, not kept for
  // later.
  expect(sent[0]).toContain('Cannot show [redacted]');
  expect(sent[0]).toContain('"enabledCoins":["btc"]');
  expect(sent[0]).toContain(`"user":{"id":"${getState().analytics.instanceId}"}`);

  console.error('From the console', { balance: 'a fortune' });
  await expect.poll(() => sent).toHaveLength(2);
  expect(sent[1]).toContain('From the console');
  expect(sent[1]).not.toMatch(/fortune|orvelState|bc1q/);

  const page = location.href;
  history.pushState({}, '', OFFERS);
  // Puts the page's address back however the test ends.
  onTestFinished(() => history.replaceState({}, '', page));
  await fetch('/?amount=4321.09');
  crash(`No answer from https://rates.example${OFFERS}`);
  await expect.poll(() => sent).toHaveLength(3);
  // The trail must still show that a navigation and a request took place. Of the address in the
  // message, the part up to `#` stays, while the account and the amount 4321.09 behind it go.
  for (const part of ['navigation', 'fetch', 'No answer from https://rates.example/coinmarket-redirect'])
    expect(sent[2]).toContain(part);
  expect(sent[2]).not.toMatch(/1a2b3c4d|4321/);

  dispatch(disposeAnalytics());
  crash('after the refusal');
  console.error('After the refusal');
  // Waits for reports still on their way, so that a late fourth one can't slip past the count.
  await flush();
  expect(sent).toHaveLength(3);
});

test.each([
  [{ confirmed: true, enabled: true }, true],
  [{ confirmed: true, enabled: false }, false],
  [{ confirmed: false, enabled: true }, false],
])('the stored choice %j allows reports: %s', (stored, isAllowed) => {
  const crashReporter = { ...createCrashReporter(), setAllowed: vi.fn() };
  createTestStore({}, { services: { crashReporter } }).dispatch(initAnalytics(stored));
  // Exactly one call is expected. In the last case the switch shows as on, yet `confirmed &&
  // enabled` gives false.
  expect(crashReporter.setAllowed.mock.calls).toEqual([[isAllowed]]);
});
