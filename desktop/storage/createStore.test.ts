/*
 * Checks that settings survive a restart, a damaged file and a failed write, and which window size
 * suits a display. Creating another store on the same file plays the restart, since a store reads
 * its file only once, when it is created. The cases about Tor matter most: lost settings must
 * count as running until the user has set them anew.
 */
import { mkdirSync, mkdtempSync, rmdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createStore } from './createStore.ts';
import { getDefaultWinBounds } from './getDefaultWinBounds.ts';

let folder: string;
let file: string;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'orvel-store-'));
  // The folder `deeper` doesn't exist yet, so the first write has to create it.
  file = join(folder, 'deeper', 'settings.json');
});

afterEach(() => rmSync(folder, { recursive: true }));

test('settings outlive the program until they are cleared', () => {
  const tor = { running: true, address: 'localhost:9' };
  createStore(file).setTorSettings(tor);
  createStore(file).setThemeSettings('dark');
  const store = createStore(file);
  expect([store.getTorSettings(), store.getThemeSettings()]).toEqual([tor, 'dark']);
  store.clear();
  // Clearing writes an empty object, in which the Tor settings are absent and not lost, so they
  // fall back to not running.
  expect(createStore(file).getTorSettings()).toEqual({ running: false, address: '127.0.0.1:9050' });
  expect(createStore(file).getThemeSettings()).toBe('system');
});

test('a window without a size is not remembered', () => {
  const store = createStore(file);
  store.setWinBounds({ x: 1, y: 2, width: 800, height: 700 });
  // A width of 0 is enough for the whole call to be ignored, so the earlier bounds stay.
  store.setWinBounds({ x: 0, y: 0, width: 0, height: 700 });
  expect(store.getWinBounds()).toEqual({ x: 1, y: 2, width: 800, height: 700 });
});

// In turn: no JSON at all, JSON that isn't an object, a file cut off in the middle, and a value of
// the wrong type.
test.each(['', 'null', '{"torSettings": {"runn', '{"torSettings": {"running": "yes"}}'])(
  'after the damaged file %s, Tor counts as wanted until the user has decided',
  (content) => {
    const path = join(folder, 'settings.json');
    writeFileSync(path, content);
    const store = createStore(path);
    expect(store.getUpdateSettings()).toEqual({ allowPrerelease: false });
    // Saving another setting makes the file whole again, but writes the Tor settings as null, so
    // the next store still knows that they were lost.
    store.setThemeSettings('light');
    const next = createStore(path);
    expect([next.getThemeSettings(), next.getTorSettings().running, next.hasLostTorSettings()]).toEqual([
      'light',
      true,
      true,
    ]);
    next.setTorSettings({ running: false, address: 'localhost:9' });
    expect(createStore(path).hasLostTorSettings()).toBe(false);
  },
);

test('on a full disk the decision about Tor holds for this run, and is stored with the next setting', () => {
  const path = join(folder, 'settings.json');
  // An empty file counts as damaged, so the store starts with its Tor settings lost.
  writeFileSync(path, '');
  const store = createStore(path);
  // Where the new file would be written, nothing can be.
  mkdirSync(`${path}.new`);
  // The error reaches the caller, yet the value was put into memory before the write and stays
  // there.
  expect(() => store.setTorSettings({ running: false, address: 'localhost:9' })).toThrow();
  expect([store.hasLostTorSettings(), store.getTorSettings().running]).toEqual([false, false]);
  rmdirSync(`${path}.new`);
  // Each write stores all settings held in memory, so this one carries the Tor decision to the
  // disk.
  store.setThemeSettings('dark');
  expect(createStore(path).getTorSettings()).toEqual({ running: false, address: 'localhost:9' });
});

test.each([
  [1280, 800, 1024, 700],
  [3840, 2160, 1920, 1080],
  [960, 600, 770, 700],
])('a display of %i × %i gives a window of %i × %i', (width, height, ...expected) => {
  // Comparing the bare values requires that the result has width before height and no other keys.
  // The last case expects a window 700 high even on a display of 600.
  expect(Object.values(getDefaultWinBounds({ width, height }))).toEqual(expected);
});
