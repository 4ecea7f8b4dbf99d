import { readFileSync, rmSync } from 'node:fs';
import { writeWhole } from '../writeWhole.ts';
import { findChromium, findSnap, isProgram } from './findChromium.ts';

/** Lies beside the profile. */
const getNote = (profile: string) => `${profile}.browser`;

const readNote = (profile: string) => {
  try {
    return readFileSync(getNote(profile), 'utf8');
  } catch {
    return '';
  }
};

/**
 * The browser that has used the profile before, for as long as it is installed: another one, or an older one, may not
 * read all that is in it. Only a snap gives way to any other.
 */
export const findProfileBrowser = (profile: string, path?: string): string | undefined => {
  const last = readNote(profile);
  return isProgram(last) && !findSnap(last) ? last : findChromium(path);
};

export const rememberProfileBrowser = (profile: string, program: string): void => {
  if (readNote(profile) === program) return;
  try {
    writeWhole(getNote(profile), program);
  } catch {
    // On a full disk the next start chooses anew, as this one did.
  }
};

export const forgetProfileBrowser = (profile: string): void => rmSync(getNote(profile), { force: true });
