import { spawn } from 'node:child_process';

/** Addresses that may leave for another program; "file:" and its like would let a page start anything. */
const SCHEMES = ['http:', 'https:', 'mailto:'];

export const isExternalAddress = (address: string): boolean =>
  URL.canParse(address) && SCHEMES.includes(new URL(address).protocol);

/** Opens an address in the system's program for it. */
export const openExternal = (address: string): void => {
  if (!isExternalAddress(address)) return;
  const child = spawn('xdg-open', [new URL(address).href], { stdio: 'ignore', detached: true });
  child.on('error', () => {});
  child.unref();
};
