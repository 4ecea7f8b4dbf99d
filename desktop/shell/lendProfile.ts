import { execFile } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  readFileSync,
  readlinkSync,
  renameSync,
  rmSync,
  symlinkSync,
  unlinkSync,
} from 'node:fs';
import { homedir, hostname } from 'node:os';
import { dirname, join, relative, resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { promisify } from 'node:util';

/** A browser that has lost its program is ended before that. */
const BROWSER_TIMEOUT = 15_000;
const POLL = 100;

const run = promisify(execFile);

const remove = (path: string) => rmSync(path, { recursive: true, force: true, maxRetries: 10 });

const readLink = (path: string) => {
  try {
    return readlinkSync(path);
  } catch {
    return undefined;
  }
};

/** Some versions of Node.js look behind a link that `rmSync` is to remove. */
const removeLink = (path: string) => {
  if (readLink(path)) unlinkSync(path);
};

/** Beside the profile; leads to where it is lent, from before it leaves until after it has come back. */
const getLink = (profile: string) => `${profile}.lent`;

/** Where a snap may write, and keeps what it has written when it is updated. */
export const getSnapFolder = (snap: string): string => join(homedir(), 'snap', snap, 'common', 'orvel');

const isInUse = (profile: string): boolean => {
  const lock = join(profile, 'SingletonLock');
  const [, host, id] = /^(.*)-(\d+)$/.exec(readLink(lock) ?? '') ?? [];
  if (!id) return false;
  if (host !== hostname())
    throw new Error(
      `The computer ${host} is using ${profile}. End the program there; if it has crashed, delete ${lock}.`,
    );
  try {
    // By now the number may be another program's.
    return readFileSync(`/proc/${id}/cmdline`, 'utf8').includes(profile);
  } catch {
    return false;
  }
};

const waitForBrowser = async (profile: string) => {
  for (const end = Date.now() + BROWSER_TIMEOUT; isInUse(profile); await wait(POLL))
    if (Date.now() > end) throw new Error(`A browser is still using ${profile}. End it and start again.`);
};

/** At every moment, one of the two places has all of the profile. */
const move = async (from: string, to: string) => {
  await waitForBrowser(from);
  try {
    renameSync(from, to);
    return;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EXDEV') throw error;
  }
  // They lie on different file systems.
  const draft = `${to}.new`;
  remove(draft);
  try {
    await run('cp', ['-a', from, draft]);
    await run('sync', ['-f', draft]);
  } catch (error) {
    remove(draft);
    throw error;
  }
  renameSync(draft, to);
  await run('sync', ['-f', to]);
  // A folder that is half deleted must not have the profile's name.
  const old = `${from}.old`;
  remove(old);
  renameSync(from, old);
  remove(old);
};

/**
 * A snap may not touch the home's hidden folders, and what it may touch is deleted when it is removed. So it has the
 * profile only while it runs; meanwhile a link stands in the profile's place. Gives the folder that the snap can use.
 */
export const lendProfile = async (profile: string, snap: string): Promise<string> => {
  const current = readLink(profile);
  // The profile couldn't be taken back.
  if (current) return current;
  const folder = getSnapFolder(snap);
  const lent = join(folder, createHash('sha256').update(profile).digest('hex').slice(0, 16));
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  // Nothing leads to it any more: the user has deleted the data folder after a crash.
  remove(lent);
  removeLink(getLink(profile));
  // The home may be copied meanwhile, and have another name then.
  symlinkSync(relative(dirname(profile), lent), getLink(profile));
  await move(profile, lent);
  symlinkSync(lent, profile);
  return lent;
};

/**
 * Brings a lent profile back once its browser has ended, at the latest at the next start. Where it can't, for want of
 * space, the profile stays in use through the link.
 */
export const takeProfileBack = async (profile: string): Promise<void> => {
  const link = getLink(profile);
  const target = readLink(link);
  if (!target) return;
  const lent = resolve(dirname(profile), target);
  removeLink(profile);
  // A folder in the profile's own place has not left yet, or is back already.
  if (!existsSync(profile) && existsSync(lent))
    try {
      await move(lent, profile);
    } catch {
      if (!existsSync(profile)) symlinkSync(lent, profile);
      return;
    }
  for (const place of [lent, profile]) for (const rest of ['.new', '.old']) remove(place + rest);
  remove(lent);
  removeLink(link);
};
