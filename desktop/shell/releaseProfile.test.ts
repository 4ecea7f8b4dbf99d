/*
 * Checks when a lock that a browser left in a profile is removed and when it must stay. Each case
 * lets the owner start once, puts a lock under the owner's name into the profile, and then runs
 * the later starts against it. The id and name of the computer are passed in, so nothing depends
 * on the machine that runs the tests.
 */
import type * as fs from 'node:fs';
import { lstatSync, mkdirSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { removeAsNode24 } from '../testing/removeAsNode24.ts';
import { releaseProfile } from './releaseProfile.ts';

// Replaces `rmSync` alone; links and folders are otherwise handled by the real file system.
vi.mock('node:fs', async (importOriginal) => {
  const real = await importOriginal<typeof fs>();
  return {
    ...real,
    rmSync: (path: string, options?: fs.RmOptions) => removeAsNode24(real.rmSync, path, options),
  };
});

/** A computer's id and name. */
type Computer = [machine: string, host: string];

/**
 * `here` and `renamed` share the id 1 and differ only in name, which is what tells a renamed
 * computer from another one.
 */
const here: Computer = ['1', 'here'];
const renamed: Computer = ['1', 'new-name'];
const other: Computer = ['2', 'other'];

test.each<[string, owner: Computer, starts: Computer[], stays: boolean]>([
  ['of a computer that was renamed since', here, [renamed], false],
  ['of one that was renamed after another had tried the profile', here, [other, renamed], false],
  ['of another computer', other, [here], true],
  ['of another computer, at the second start', other, [here, here], true],
  ['of a computer without an id', ['', 'here'], [['', 'new-name']], true],
  ['under the present name, which the browser knows', here, [here], true],
])('a lock %s', (_, owner, starts, stays) => {
  const folder = mkdtempSync(join(tmpdir(), 'orvel-lock-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const profile = join(folder, 'profile');
  mkdirSync(profile);
  releaseProfile(profile, ...owner);
  // The link leads nowhere: its target is just text such as `here-7`, from which the host is read
  // by cutting off the number.
  symlinkSync(`${owner[1]}-7`, join(profile, 'SingletonLock'));
  // A start that finds a foreign lock returns before it writes its own note. So after `other` has
  // tried, the note still says `1 here`, and `renamed` can recognise the lock as its own.
  for (const computer of starts) releaseProfile(profile, ...computer);
  // `lstatSync` looks at the link itself; `statSync` would follow it to the missing target and
  // report no lock even where one stays.
  expect(lstatSync(join(profile, 'SingletonLock'), { throwIfNoEntry: false }) !== undefined).toBe(stays);
});

test('a full disk does not keep a renamed computer from starting', () => {
  const folder = mkdtempSync(join(tmpdir(), 'orvel-lock-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const profile = join(folder, 'profile');
  releaseProfile(profile, ...here);
  // Where the new note would be written, nothing can be.
  mkdirSync(`${profile}.machine.new`);
  releaseProfile(profile, ...renamed);
});
