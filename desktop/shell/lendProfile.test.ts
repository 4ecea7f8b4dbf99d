/*
 * Runs the lending and taking back of a profile on real files in a temporary home, with a file
 * named `wallet` standing for all of the profile's data. The calls that change the disk go through
 * a mock of `node:fs`, which counts them down in the shared `disk` object and can fail at a chosen
 * step or act as two file systems. Each test then looks at where the wallet ended up and what else
 * was left behind.
 */
import { spawn } from 'node:child_process';
import type * as fs from 'node:fs';
import {
  lstatSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { hostname, tmpdir } from 'node:os';
import { dirname, join, relative } from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { removeAsNode24 } from '../testing/removeAsNode24.ts';
import { lendProfile, takeProfileBack } from './lendProfile.ts';

/** What the disk does: the steps that it still takes before the power fails, and whether a snap's folder lies on it. */
const disk = vi.hoisted(() => ({ stepsLeft: Number.POSITIVE_INFINITY, isOne: true }));

vi.mock('node:fs', async (importOriginal) => {
  const real = await importOriginal<typeof fs>();
  // With `stepsLeft` at 2, two changes succeed and the third throws, as does every later one until
  // the count is reset.
  const step = () => {
    disk.stepsLeft -= 1;
    if (disk.stepsLeft < 0) throw new Error('The power has failed');
  };
  return {
    ...real,
    symlinkSync(...args: Parameters<typeof fs.symlinkSync>) {
      step();
      real.symlinkSync(...args);
    },
    renameSync(from: string, to: string) {
      step();
      // Just a move into or out of the snap's folder crosses disks, so the renames to and from
      // `.new` and `.old` still work, as the copying path needs.
      if (!disk.isOne && from.includes('/snap/') !== to.includes('/snap/'))
        throw Object.assign(new Error(), { code: 'EXDEV' });
      real.renameSync(from, to);
    },
    // When the power fails at this very step, the wallet is already gone but the folder remains,
    // which is why a half-deleted folder must not be taken for the profile.
    rmSync(path: string, options?: fs.RmOptions) {
      // A folder goes file by file.
      if (disk.stepsLeft === 0 && real.lstatSync(path, { throwIfNoEntry: false })?.isDirectory())
        real.rmSync(`${path}/wallet`, { force: true });
      step();
      removeAsNode24(real.rmSync, path, options);
    },
    unlinkSync(path: string) {
      step();
      real.unlinkSync(path);
    },
  };
});

const POWER = { stepsLeft: Number.POSITIVE_INFINITY, isOne: true };

let home: string;
let profile: string;

beforeEach(() => {
  Object.assign(disk, POWER);
  home = mkdtempSync(join(tmpdir(), 'orvel-lent-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  // `homedir()` follows HOME, so the snap's folder lies in the temporary home too.
  vi.stubEnv('HOME', home);
  // The real one waits for all that a busy machine writes.
  writeFileSync(join(home, 'sync'), '#!/bin/sh\n', { mode: 0o755 });
  vi.stubEnv('PATH', `${home}:${process.env.PATH}`);
  profile = join(home, '.config/orvel/profile');
});

const write = (folder: string, content: string) => writeFileSync(join(folder, 'wallet'), content);
const makeProfile = () => {
  mkdirSync(profile, { recursive: true, mode: 0o700 });
  write(profile, 'old');
};
/**
 * Links are resolved first, so a wallet seen both directly and through the profile's link counts
 * once, and two results mean two real copies.
 */
const findWallets = () => {
  const files = readdirSync(home, { recursive: true, encoding: 'utf8' }).filter((file) =>
    file.endsWith('wallet'),
  );
  return [...new Set(files.map((file) => relative(home, realpathSync(join(home, file)))))];
};

test('a snap gets the profile where it may write, closed to others, and leaves nothing there', async () => {
  makeProfile();
  const lent = await lendProfile(profile, 'chromium');
  expect(lent).toMatch(`${home}/snap/chromium/common/orvel/`);
  expect(findWallets()).toEqual([relative(home, join(lent, 'wallet'))]);
  expect(statSync(dirname(lent)).mode & 0o777).toBe(0o700);
  // What names the profile finds it all the same.
  expect(readFileSync(join(profile, 'wallet'), 'utf8')).toBe('old');
  await takeProfileBack(profile);
  expect(findWallets()).toEqual(['.config/orvel/profile/wallet']);
  // Neither the `.lent` link nor a `.new` or `.old` folder may remain beside the profile.
  expect(readdirSync(dirname(profile))).toEqual(['profile']);
  expect(lstatSync(profile).isDirectory()).toBe(true);
});

test.each([
  { disks: 'one disk', isOne: true },
  { disks: 'two disks', isOne: false },
])(
  'whenever the power fails, the next start has the newest data and no other copy: $disks',
  async (example) => {
    // Each round allows one more step than the last, so the failure falls on every step in turn,
    // until a whole round trip gets through.
    for (let steps = 0, isDone = false; !isDone; steps++) {
      rmSync(join(home, '.config'), { recursive: true, force: true });
      makeProfile();
      let newest = 'old';
      Object.assign(disk, { stepsLeft: steps, isOne: example.isOne });
      try {
        write(await lendProfile(profile, 'chromium'), 'new');
        newest = 'new';
        await takeProfileBack(profile);
        // Returning isn't proof of success: `takeProfileBack` swallows a failed move once the
        // profile is in place again. A count below zero shows that a step did fail.
        isDone = disk.stepsLeft >= 0;
      } catch {
        // The program is gone.
      }
      disk.stepsLeft = POWER.stepsLeft;
      await takeProfileBack(profile);
      // The step count is compared with itself so that a failed expectation shows at which step
      // the power went.
      expect([steps, readFileSync(join(profile, 'wallet'), 'utf8'), findWallets().length]).toEqual([
        steps,
        newest,
        1,
      ]);
      expect(readdirSync(dirname(profile))).toEqual(['profile']);
    }
  },
);

test('a profile whose browser runs on another computer is left there, and used through its link', async () => {
  makeProfile();
  const lent = await lendProfile(profile, 'chromium');
  // The lock names its host before the last hyphen. A foreign host makes the move throw, whereupon
  // the profile's link is put back.
  symlinkSync('other-7', join(lent, 'SingletonLock'));
  await takeProfileBack(profile);
  expect(findWallets()).toEqual([relative(home, join(lent, 'wallet'))]);
  expect(readFileSync(join(profile, 'wallet'), 'utf8')).toBe('old');
  expect(await lendProfile(profile, 'chromium')).toBe(lent);
});

test('a profile comes back only once its browser has ended', async () => {
  makeProfile();
  const lent = await lendProfile(profile, 'chromium');
  // The extra argument puts the lent path on the shell's command line, where the check for a
  // running browser looks for it. The shell waits in `read` until its input is closed.
  const browser = spawn('sh', ['-c', 'read -r _', `--user-data-dir=${lent}`]);
  symlinkSync(`${hostname()}-${browser.pid}`, join(lent, 'SingletonLock'));
  let hasEnded = false;
  browser.on('exit', () => {
    hasEnded = true;
  });
  const back = takeProfileBack(profile).then(() => hasEnded);
  browser.stdin.end();
  expect(await back).toBe(true);
  expect(findWallets()).toEqual(['.config/orvel/profile/wallet']);
});

test('a home that was copied while the program ran has all its data under another name, too', async () => {
  makeProfile();
  write(await lendProfile(profile, 'chromium'), 'new');
  const copy = join(home, 'copy');
  mkdirSync(copy);
  // The profile's own link is absolute and now leads nowhere, while the `.lent` link is relative
  // and still finds the data inside the copy.
  for (const folder of ['.config', 'snap']) renameSync(join(home, folder), join(copy, folder));
  const moved = join(copy, relative(home, profile));
  await takeProfileBack(moved);
  expect(readFileSync(join(moved, 'wallet'), 'utf8')).toBe('new');
});
