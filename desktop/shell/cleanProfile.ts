import { appendFileSync, existsSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';

/**
 * Here the browser keeps what was typed into a page, to fill it in again after a crash. Without the system's keyring
 * the second is encrypted with a password that everybody knows.
 */
const SESSIONS = ['Default/Sessions', 'Default/Sessions_Encrypted'];

/** Lies beside the profile, so that a deletion that was cut short is taken up again. */
const getList = (profile: string) => `${profile}.delete`;

/** Notes a folder of the profile, or all of it. A running browser would go on writing there. */
export const deleteAtNextStart = (profile: string, folder: string): void => {
  if (existsSync(join(profile, folder))) appendFileSync(getList(profile), `${folder}\n`);
};

/** Removes what the browser may no longer know. It must not be running. */
export const cleanProfile = (profile: string): void => {
  const list = getList(profile);
  const noted = existsSync(list) ? readFileSync(list, 'utf8').split('\n').slice(0, -1) : [];
  for (const folder of [...SESSIONS, ...noted])
    rmSync(join(profile, folder), { recursive: true, force: true, maxRetries: 10 });
  rmSync(list, { force: true });
};
