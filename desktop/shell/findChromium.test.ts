import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { findChromium } from './findChromium.ts';

test('Chromium comes before its kin wherever it lies, and a folder of its name is none', () => {
  const root = mkdtempSync(join(tmpdir(), 'orvel-path-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  const [a = '', b = ''] = ['a', 'b'].map((name) => join(root, name));
  mkdirSync(join(a, 'chromium'), { recursive: true });
  mkdirSync(b);
  for (const file of [join(a, 'google-chrome'), join(b, 'chromium')])
    writeFileSync(file, '', { mode: 0o755 });
  expect(findChromium([a, b].join(delimiter))).toBe(join(b, 'chromium'));
  expect(findChromium(a)).toBe(join(a, 'google-chrome'));
  expect(findChromium(root)).toBeUndefined();
});
