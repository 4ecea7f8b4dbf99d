import { readFileSync, readlinkSync, unlinkSync } from 'node:fs';
import { hostname } from 'node:os';
import { join } from 'node:path';
import { writeWhole } from '../writeWhole.ts';

const read = (file: string) => {
  try {
    return readFileSync(file, 'utf8').trim();
  } catch {
    return '';
  }
};

/** Stays the same when the computer gets another name. */
const readMachineId = () => read('/etc/machine-id');

const readLockHost = (lock: string) => {
  try {
    return readlinkSync(lock).replace(/-\d+$/, '');
  } catch {
    return undefined;
  }
};

/**
 * Removes the lock that the browser has left behind in a crash under this computer's former name: it would take it for
 * another computer's, and ask. One that really is another's stays, since the folder may lie on a network.
 */
export const releaseProfile = (profile: string, machine = readMachineId(), host = hostname()): void => {
  const lock = join(profile, 'SingletonLock');
  /** Names the computer that used the profile last, as the lock does. */
  const note = `${profile}.machine`;
  const lastUser = read(note);
  const lockHost = readLockHost(lock);
  if (lockHost !== undefined && lockHost !== host) {
    if (!machine || lastUser !== `${machine} ${lockHost}`) return;
    // Not `rmSync`: some versions of Node.js leave a link that leads nowhere.
    unlinkSync(lock);
  }
  const user = `${machine} ${host}`;
  if (!machine || lastUser === user) return;
  try {
    writeWhole(note, user);
  } catch {
    // On a full disk the next start may have to ask.
  }
};
