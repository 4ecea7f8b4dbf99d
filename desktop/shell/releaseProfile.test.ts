import { lstatSync, mkdirSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { hostname, tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { releaseProfile } from './releaseProfile.ts';

test.each([
  ['of a computer that was renamed since', 'old-name-7', 'here', false],
  ['of another computer', 'their-name-7', 'there', true],
  ['of a computer without an id', 'old-name-7', '', true],
  ['under the present name, which the browser knows', `${hostname()}-7`, 'here', true],
])('a lock %s', (_, target, lastMachine, stays) => {
  const folder = mkdtempSync(join(tmpdir(), 'orvel-lock-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const profile = join(folder, 'profile');
  mkdirSync(profile);
  releaseProfile(profile, lastMachine);
  symlinkSync(target, join(profile, 'SingletonLock'));
  releaseProfile(profile, lastMachine && 'here');
  expect(lstatSync(join(profile, 'SingletonLock'), { throwIfNoEntry: false }) !== undefined).toBe(stays);
});
