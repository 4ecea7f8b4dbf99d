import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { findChromium, findSnap } from './findChromium.ts';

const makeRoot = () => {
  const root = mkdtempSync(join(tmpdir(), 'orvel-path-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  return root;
};

test('Chromium comes before its kin wherever it lies, and a folder of its name is none', () => {
  const root = makeRoot();
  const [a = '', b = ''] = ['a', 'b'].map((name) => join(root, name));
  mkdirSync(join(a, 'chromium'), { recursive: true });
  mkdirSync(b);
  for (const file of [join(a, 'google-chrome'), join(b, 'chromium')])
    writeFileSync(file, '', { mode: 0o755 });
  expect(findChromium([a, b].join(delimiter))).toBe(join(b, 'chromium'));
  expect(findChromium(a)).toBe(join(a, 'google-chrome'));
  expect(findChromium(root)).toBeUndefined();
});

test('a snap comes last under each of its names, and its script is no browser without it', () => {
  const root = makeRoot();
  const [bin = '', snaps = ''] = ['bin', 'snap/bin'].map((name) => join(root, name));
  for (const folder of [bin, snaps]) mkdirSync(folder, { recursive: true });
  const install = (name: string, content = '') => writeFileSync(join(bin, name), content, { mode: 0o755 });
  const path = [snaps, bin].join(delimiter);

  install('snap');
  symlinkSync(join(bin, 'snap'), join(snaps, 'chromium'));
  const call = join(snaps, 'chromium');
  install('chromium-browser', `#!/bin/sh\nif ! [ -x ${call} ]; then\n  exit 1\nfi\n\nexec ${call} "$@"\n`);
  expect([path, bin].map((folders) => findChromium(folders))).toEqual([call, join(bin, 'chromium-browser')]);
  expect(findSnap(call)).toBe('chromium');
  expect(findSnap(join(bin, 'chromium-browser'))).toBe('chromium');

  install('google-chrome', '#!/bin/sh\nexec /opt/google/chrome/chrome "$@"\n');
  expect(findChromium(path)).toBe(join(bin, 'google-chrome'));
  expect(findSnap(join(bin, 'google-chrome'))).toBeUndefined();

  rmSync(join(bin, 'google-chrome'));
  rmSync(call);
  expect(findChromium(path)).toBeUndefined();
});
