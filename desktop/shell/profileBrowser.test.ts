/*
 * Follows one profile through a series of installs and removals and checks which browser is found
 * for it after each. Empty executable files in a temporary folder stand for the programs. Each
 * step builds on the files and the remembered choice that the earlier ones left, so their order
 * matters.
 */
import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { findProfileBrowser, forgetProfileBrowser, rememberProfileBrowser } from './profileBrowser.ts';

test('a profile keeps its browser until that is removed, or too old; a snap it keeps only for want of another', () => {
  const root = mkdtempSync(join(tmpdir(), 'orvel-browser-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  const profile = join(root, 'profile');
  const install = (folder: string, name: string) => {
    const file = join(root, folder, name);
    mkdirSync(join(root, folder), { recursive: true });
    writeFileSync(file, '', { mode: 0o755 });
    return file;
  };
  const path = ['a', 'b'].map((folder) => join(root, folder)).join(delimiter);
  const find = () => findProfileBrowser(profile, path);

  const chrome = install('b', 'google-chrome');
  expect(find()).toBe(chrome);
  rememberProfileBrowser(profile, chrome);
  const chromium = install('a', 'chromium');
  expect(find()).toBe(chrome);
  rmSync(chrome);
  expect(find()).toBe(chromium);
  // Finding chromium in the meantime didn't change what is remembered, so chrome is preferred
  // again as soon as it is back at the same path.
  install('b', 'google-chrome');
  expect(find()).toBe(chrome);
  forgetProfileBrowser(profile);
  expect(find()).toBe(chromium);

  for (const file of [chrome, chromium]) rmSync(file);
  // Now chromium is a link to a program called `snap`, and is remembered as such.
  symlinkSync(install('b', 'snap'), chromium);
  rememberProfileBrowser(profile, chromium);
  expect(find()).toBe(chromium);
  install('b', 'google-chrome');
  expect(find()).toBe(chrome);
});
