/*
 * Runs `loadModules` with four made-up modules, one for each way that loading or starting can go,
 * and reads the outcome from the entries that ran and the lines that were logged.
 */
import { expect, test, vi } from 'vitest';
import type { ModuleContext } from '../modules/ModuleContext.ts';
import { loadModules } from './loadModules.ts';

/**
 * Has to be hoisted, since `vi.mock` is moved above the imports and its factory uses this array.
 */
const lines = vi.hoisted((): string[] => []);

vi.mock('../environment.ts', () => {
  const log = (_: string, text: string) => lines.push(text);
  return { isDev: false, logger: { debug: log, info: log, error: log } };
});

test('a module that fails to load or to start is left out, and nobody waits for one', async () => {
  const entered: string[] = [];
  await loadModules({} as ModuleContext, {
    slow: async () => ({
      default: () => {
        entered.push('slow');
        // This promise never settles, so the test would time out if the entries were awaited.
        return new Promise(() => {});
      },
    }),
    missing: () => Promise.reject(new Error('not there')),
    broken: async () => ({
      default: () => {
        throw new Error('broken');
      },
    }),
    last: async () => ({ default: () => void entered.push('last') }),
  });
  expect(entered).toEqual(['slow', 'last']);
  expect(lines.filter((line) => line.startsWith("Couldn't"))).toEqual([
    "Couldn't load missing (not there)",
    "Couldn't load broken (broken)",
  ]);
  expect([lines[0], lines.at(-1)]).toEqual(['Loading 4 modules', 'All modules loaded']);
});
