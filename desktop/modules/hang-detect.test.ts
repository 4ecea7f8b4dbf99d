/*
 * Runs the hang check against a fake clock, with the application and the logger replaced and the
 * message channel real. Before each test the module is started afresh, so its first deadline lies
 * 30 seconds ahead.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ipc } from '../shell/index.ts';
import hangDetect from './hang-detect.ts';
import type { ModuleContext } from './ModuleContext.ts';

/**
 * Hoisted, because vi.mock is moved above the imports and its factory needs these objects by then.
 */
const app = vi.hoisted(() => ({ showMessageBox: vi.fn(), quit: vi.fn(), restart: vi.fn() }));
const lines = vi.hoisted((): string[] => []);

vi.mock('../environment.ts', () => {
  const log = (_: string, text: string) => lines.push(text);
  return { app, logger: { debug: log, info: log, warn: log, error: log }, userDataPath: '/no/such/folder' };
});

beforeEach(() => {
  // The clock has to be faked before the module starts, since starting it sets the first timer.
  vi.useFakeTimers();
  vi.clearAllMocks();
  lines.length = 0;
  void hangDetect({} as ModuleContext);
});

afterEach(() => vi.useRealTimers());

test('says nothing of a page that reports in time', async () => {
  await vi.advanceTimersByTimeAsync(10_000);
  ipc.receive('client/ready', []);
  await vi.advanceTimersByTimeAsync(120_000);
  expect(app.showMessageBox).not.toHaveBeenCalled();
});

test('asks again after the user waited, until the page reports', async () => {
  app.showMessageBox.mockResolvedValue(0);
  await vi.advanceTimersByTimeAsync(60_000);
  // Asked at 30 seconds and answered with Wait, it asks again at 60.
  expect(app.showMessageBox).toHaveBeenCalledTimes(2);
  ipc.receive('client/ready', []);
  // The third check, due at 90 seconds, finds the page ready.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(app.showMessageBox).toHaveBeenCalledTimes(2);
});

test('quits when told to', async () => {
  app.showMessageBox.mockResolvedValue(1);
  await vi.advanceTimersByTimeAsync(30_000);
  expect(app.quit).toHaveBeenCalledOnce();
});

test('restarts though there is no cache to clear', async () => {
  app.showMessageBox.mockResolvedValue(2);
  await vi.advanceTimersByTimeAsync(30_000);
  const [clearCache] = app.restart.mock.calls[0] ?? [];
  // The mocked restart does not run the function it was given, so the test does; the folder
  // doesn't exist, hence ENOENT.
  await clearCache();
  expect(lines.at(-1)).toMatch(/^Couldn't clear cache: ENOENT/);
});
