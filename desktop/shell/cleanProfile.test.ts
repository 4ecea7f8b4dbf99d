import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { cleanProfile, deleteAtNextStart } from './cleanProfile.ts';

const TYPED = ['Default/Sessions/Session_1', 'Default/Sessions_Encrypted/Session_1'];
const OTHERS = ['Default/IndexedDB/000003.log', 'Local State'];
const FILES = [...TYPED, ...OTHERS];

let folder: string;
let profile: string;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'orvel-profile-'));
  profile = join(folder, 'profile');
  for (const file of FILES) {
    mkdirSync(dirname(join(profile, file)), { recursive: true });
    writeFileSync(join(profile, file), 'x');
  }
});
afterEach(() => rmSync(folder, { recursive: true }));

const findFiles = () => FILES.filter((file) => existsSync(join(profile, file)));

test('every start forgets what was typed, and nothing else', () => {
  cleanProfile(profile);
  expect(findFiles()).toEqual(OTHERS);
});

test('a noted folder is gone at the next start, and the one after that keeps the new one', () => {
  for (const folder of ['Default/IndexedDB', '']) {
    deleteAtNextStart(profile, folder);
    expect(existsSync(join(profile, folder))).toBe(true);
    cleanProfile(profile);
    expect(existsSync(join(profile, folder))).toBe(false);

    mkdirSync(join(profile, folder), { recursive: true });
    cleanProfile(profile);
    expect(existsSync(join(profile, folder))).toBe(true);
  }
});
