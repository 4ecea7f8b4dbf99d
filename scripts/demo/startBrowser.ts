import { execFileSync } from 'node:child_process';
import { constants, mkdirSync, openSync, rmSync, writeFileSync } from 'node:fs';
import { Socket } from 'node:net';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { SERVICE_HOSTS } from '@orvel/simulator';
import { findChromium, findSnap } from '../../desktop/shell/findChromium.ts';
import { getSnapFolder } from '../../desktop/shell/lendProfile.ts';
import { spawnBound } from '../../desktop/shell/spawnBound.ts';
import { DEMO } from './DEMO.ts';

/** A page of a pretend service is the local server's; any other address stays as it is. */
const toLocalAddress = (address: string): string => {
  const { hostname, pathname, search, hash } = new URL(address);
  return SERVICE_HOSTS.includes(hostname) ? DEMO.services + pathname + search + hash : address;
};

/**
 * The demo's "system browser": a Chromium with a profile of its own, which finds the pretend services and ends
 * with this program. Gives the folder whose `xdg-open` leads to it, to stand first in the demo's PATH.
 */
export const startBrowser = (folder: string, getArguments: () => Promise<string[]>) => {
  const bin = join(folder, 'bin');
  const pipe = join(bin, 'addresses');
  mkdirSync(bin, { recursive: true });
  execFileSync('mkfifo', [pipe]);
  writeFileSync(join(bin, 'xdg-open'), `#!/bin/sh\nprintf '%s\\n' "$1" >"\${0%/*}/addresses"\n`, {
    mode: 0o755,
  });

  const browser = findChromium();
  const snap = browser && findSnap(browser);
  const profile = snap ? join(getSnapFolder(snap), 'demo-browser') : join(folder, 'profile');
  rmSync(profile, { recursive: true, force: true });

  const open = async (address: string) => {
    const args = [
      `--user-data-dir=${profile}`,
      ...['--no-first-run', '--no-default-browser-check', '--password-store=basic'],
      // Without it, a bar warns of the switch for the shop's certificate.
      '--test-type',
      ...(process.getuid?.() === 0 ? ['--no-sandbox'] : []),
      ...(await getArguments()),
      toLocalAddress(address),
    ];
    // A second start hands its address to the first.
    spawnBound(browser ?? 'chromium', args, { stdio: 'ignore' });
  };

  // Open for writing too, or it would end with the first address.
  const fd = openSync(pipe, constants.O_RDWR | constants.O_NONBLOCK);
  createInterface(new Socket({ fd, writable: false })).on('line', (address) => {
    open(address).catch((error: Error) => console.error(`${address} can't be opened: ${error.message}`));
  });
  return { bin };
};
