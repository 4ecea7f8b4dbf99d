/*
 * Checks which lines the logger lets through, how it formats them, and when it writes a file.
 * Console output is caught in `printed`, files go to a fresh folder for each test, and the clock
 * stands still, so that whole lines can be compared.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Logger } from './Logger.ts';

let folder: string;
let printed: string[];

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'orvel-log-'));
  printed = [];
  vi.spyOn(console, 'log').mockImplementation((line) => printed.push(line));
  // The fixed time appears in every line and, as 1640109600000 milliseconds, in the name of the
  // log file.
  vi.useFakeTimers({ now: new Date('2021-12-21T18:00:00Z') });
});

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  rmSync(folder, { recursive: true });
});

// An unknown level such as `loud` silences the logger just as `mute` does.
test.each([
  ['mute', 0],
  ['error', 1],
  ['info', 3],
  ['debug', 4],
  ['loud', 0],
])('the level "%s" lets %i of four lines through', (level, count) => {
  const logger = new Logger(level, { colors: false });
  for (const write of ['error', 'warn', 'info', 'debug'] as const) logger[write]('main', 'x');
  expect(printed).toHaveLength(count);
});

test('each text of a list is a line, whatever it contains', () => {
  // `%d` is special to `console.log` and `$&` to `String.replace`; both have to come out
  // unchanged.
  new Logger('info', { colors: false }).info('main', ['Info:', '%dt $& %msg']);
  expect(printed).toEqual([
    '2021-12-21T18:00:00.000Z - INFO(main): Info:',
    '2021-12-21T18:00:00.000Z - INFO(main): %dt $& %msg',
  ]);
});

test('the file gets the lines without colours until it is closed', () => {
  const logger = new Logger('error', { writeToDisk: true, outputPath: folder });
  logger.error('main', 'one');
  logger.exit();
  logger.error('main', 'two');
  const [name = ''] = readdirSync(folder);
  expect(name).toBe('brenik-orvel-log-1640109600000.txt');
  expect(readFileSync(join(folder, name), 'utf8')).toBe('2021-12-21T18:00:00.000Z - ERROR(main): one\n');
  // `exit` ends only the file: the second line is still printed.
  expect(printed).toHaveLength(2);
  expect(printed[0]).toContain('\x1b[31m');
});

test.each([
  { level: 'mute', outputFile: 'log.txt', outputPath: '' },
  { level: 'error', outputFile: '', outputPath: '' },
  { level: 'error', outputFile: 'log.txt', outputPath: '/no/such/folder' },
])('goes on without a file: $level "$outputFile" "$outputPath"', ({ level, ...options }) => {
  const logger = new Logger(level, { writeToDisk: true, ...options });
  expect(logger.stream).toBeUndefined();
  // A missing file is reported in one line, except at `mute`, where nothing is printed.
  expect(printed).toHaveLength(level === 'mute' ? 0 : 1);
});
