/*
 * Checks that the program finds a browser by its PATH and that the data in the profile follows the
 * user when that browser changes. Before each test a temporary folder is filled with links to the
 * machine's programs, browsers left out, and `path` is made from it. A test then adds a browser,
 * as a snap or as a plain link, and calls `start`, handing over an earlier run's folder to go on
 * with its data.
 */
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readlinkSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test } from 'vitest';
import { findChromium } from '../shell/findChromium.ts';
import { findPrograms } from '../testing/findPrograms.ts';
import { type Desktop, startDesktop, until } from '../testing/startDesktop.ts';
import { type Display, startDisplay } from '../testing/startDisplay.ts';

const BROWSERS = /^(chromium|chromium-browser|google-chrome)$/;

/**
 * Stands for the program that starts snaps. What runs in one sees neither the home's hidden folders nor the system's
 * /tmp, and isn't told when the program that has started it is gone.
 */
const SNAP = `#!/bin/sh
[ "$1" = inside ] || exec setpriv --pdeathsig clear "$0" inside "$@"
shift
for arg; do
  case "$arg" in
    --*="$HOME"/[!.]*) ;;
    --*=/*) echo "Failed to create \${arg#*=}/SingletonLock: Permission denied (13)" >&2; exit 21 ;;
  esac
done
'${findChromium()}' "$@"
`;

let display: Display;
/** The system's programs without its browsers. */
let system: string;
let path: string;

beforeAll(async () => {
  display = await startDisplay();
});

beforeEach(() => {
  system = mkdtempSync(join(tmpdir(), 'orvel-system-'));
  onTestFinished(() => rmSync(system, { recursive: true }));
  const [bin = '', snaps = ''] = ['bin', 'snap/bin'].map((folder) => join(system, folder));
  for (const folder of [bin, snaps]) mkdirSync(folder, { recursive: true });
  // The reversed order lets the folder that comes first in PATH win, as in a shell: with /a:/b and
  // `sh` in both, /a/sh is set last and stays. The map also keeps names unique, since linking one
  // twice would throw.
  const programs = new Map(
    (process.env.PATH ?? '')
      .split(':')
      .reverse()
      .flatMap((folder) => {
        try {
          return readdirSync(folder).map((name) => [name, join(folder, name)] as const);
        } catch {
          return [];
        }
      }),
  );
  // `installSnap` writes to the name `snap`; were that a link, the write would go through it into
  // the machine's own program.
  for (const [name, file] of programs)
    if (!BROWSERS.test(name) && name !== 'snap') symlinkSync(file, join(bin, name));
  path = `${bin}:${snaps}`;
});

afterAll(() => display.stop());

/**
 * The link must be gone before a second call, or `symlinkSync` throws, which is why `removeSnap`
 * comes first. The script is simply written again.
 */
const installSnap = () => {
  writeFileSync(join(system, 'bin/snap'), SNAP, { mode: 0o755 });
  symlinkSync(join(system, 'bin/snap'), join(system, 'snap/bin/chromium'));
};

/** With the data in a hidden folder, as people have it. */
const start = (folder?: string, screen = display.name) =>
  startDesktop({ display: { ...display, name: screen }, path, env: { XDG_CONFIG_HOME: '' }, folder });

/** Stores a label as the wallet does, and gives all that are there. */
const addLabel = (desktop: Desktop, label: string) =>
  desktop.run(
    (added) =>
      new Promise((resolve, reject) => {
        const opening = indexedDB.open('labels', 1);
        opening.onupgradeneeded = () => opening.result.createObjectStore('labels');
        opening.onerror = reject;
        opening.onsuccess = () => {
          // `strict` asks the browser to flush to disk before it reports the transaction as
          // complete, because the program is killed soon after.
          const step = opening.result.transaction('labels', 'readwrite', { durability: 'strict' });
          step.objectStore('labels').put(1, added);
          const all = step.objectStore('labels').getAllKeys();
          step.oncomplete = () => resolve(all.result);
        };
      }),
    label,
  );

/** What lies in a snap's folder is deleted with it. */
const removeSnap = (home: string) => {
  for (const folder of [join(home, 'snap'), join(system, 'snap/bin/chromium')])
    rmSync(folder, { recursive: true });
};

test('the data goes with the user from a snap to another browser and back, also after a crash', async () => {
  installSnap();
  const chrome = join(system, 'bin/google-chrome');
  const first = await start();
  onTestFinished(() => first.stop());
  expect(await addLabel(first, 'a')).toEqual(['a']);
  first.process.kill();
  await first.ended();
  removeSnap(first.folder);

  symlinkSync(findChromium()!, chrome);
  const second = await start(first.folder);
  expect(await addLabel(second, 'b')).toEqual(['a', 'b']);
  await second.stop();

  rmSync(chrome);
  installSnap();
  // This start can't succeed, as there is no such screen. The snap's folder is deleted right
  // afterwards, so `a` and `b` last only if the failed start leaves them outside it.
  const failed = await start(first.folder, ':9999');
  await failed.ended();
  await failed.stop();
  expect(failed.lines.join()).toContain('Chromium showed no window');
  removeSnap(first.folder);

  installSnap();
  const third = await start(first.folder);
  expect(await addLabel(third, 'c')).toEqual(['a', 'b', 'c']);
  // A process can't react to SIGKILL, so the next start has to find `c` without any tidying at the
  // end of this one.
  await third.stop('SIGKILL');

  symlinkSync(findChromium()!, chrome);
  const fourth = await start(first.folder);
  expect(await addLabel(fourth, 'd')).toEqual(['a', 'b', 'c', 'd']);
  await fourth.stop();
  expect(readdirSync(join(first.folder, 'snap/chromium/common/orvel'))).toEqual([]);
});

test('no snap is left over when the program is killed, not even one that hangs', async () => {
  installSnap();
  const desktop = await start();
  onTestFinished(() => desktop.stop());
  await desktop.run(() => 1);
  // Chromium's lock is a link whose target is the host's name, a dash and the process id:
  // `my-host-4711` gives 4711, even with a dash in the name.
  const lock = readlinkSync(join(desktop.folder, '.config/orvel/profile/SingletonLock'));
  // A stopped process acts on no polite request to end, which makes it the browser that hangs.
  process.kill(Number(lock.split('-').at(-1)), 'SIGSTOP');
  desktop.process.kill('SIGKILL');
  await until('the end of all programs', () => findPrograms(desktop.folder).length === 0, 30_000);
});

test('without a browser it says what to install', async () => {
  const desktop = await start();
  onTestFinished(() => desktop.stop());
  await desktop.ended();
  expect(desktop.lines.join()).toContain('snap install chromium');
});
