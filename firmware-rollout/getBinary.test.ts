/*
 * Runs `getBinary` against a local server that hands out the simulator's firmware files, and
 * `modifyFirmware` directly on the same images. Results are compared byte for byte with the files
 * on disk, so these and the release lists must fit together.
 */
import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type FirmwareRelease, getBinary, modifyFirmware } from './index.ts';

/** As the makers' server has them. */
const files = `${import.meta.dirname}/../simulator/services`;
const read = (path: string) => new Uint8Array(readFileSync(`${files}/${path}`));
/**
 * The second model's list lies in a folder of its own, the first model's at the top.
 */
const releases = (model: number): FirmwareRelease[] =>
  JSON.parse(readFileSync(`${files}/firmware/${model === 2 ? '2/' : ''}releases.json`, 'utf8'));

/**
 * A first-model device in its bootloader, so 1.8.0 is the bootloader's version and not that of the
 * firmware.
 */
const ilvar = {
  major_version: 1,
  minor_version: 8,
  patch_version: 0,
  bootloader_mode: true,
  firmware_present: true,
};
/**
 * Not in bootloader mode, so 2.3.0 counts as the installed firmware.
 */
const sorn = { major_version: 2, minor_version: 3, patch_version: 0 };

let server: Server;
let baseUrl: string;

beforeAll(async () => {
  server = createServer((request, reply) => {
    try {
      reply.end(read(request.url!.replace('/data/', '/')));
    } catch {
      // A missing file makes `read` throw. The answer then has a body, as error pages do, which
      // must not pass for firmware.
      reply.writeHead(404).end('<html>');
    }
  });
  // Port 0 lets the system pick a free one, which `address()` tells afterwards.
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  baseUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});

afterAll(() => server.close());

it('fetches the image that fits the device', async () => {
  const request = { features: sorn, releases: releases(2), baseUrl, version: [2, 4, 3] };
  const { binary, release } = await getBinary(request);
  expect(binary).toEqual(read('firmware/2/brenik-2.4.3.bin'));
  expect(release?.version).toEqual([2, 4, 3]);
  const bitcoinOnly = await getBinary({ ...request, btcOnly: true });
  expect(bitcoinOnly.binary).toEqual(read('firmware/2/brenik-2.4.3-bitcoinonly.bin'));
  // The second model has no intermediary firmware: the flag changes nothing and the regular image
  // comes.
  expect((await getBinary({ ...request, intermediary: true })).binary).toEqual(binary);
});

it('fetches the intermediary firmware without the header that the bootloader refuses', async () => {
  // The list and the version can be empty because this path returns before either is looked at.
  const { binary } = await getBinary({
    features: ilvar,
    releases: [],
    baseUrl,
    version: [],
    intermediary: true,
  });
  expect(binary).toEqual(read('firmware/1/brenik-inter-1.10.0.bin').slice(256));
});

// In order: a version the list lacks; one it has, though 2.4.3 is what a device at 2.3.0 gets; one
// without a Bitcoin-only file, which is noticed before the mismatch of versions; and a folder the
// server doesn't have.
it.each<[{ version: number[]; btcOnly?: boolean; folder?: string }, string]>([
  [{ version: [2, 9, 9] }, 'no firmware found for this device'],
  [
    { version: [2, 3, 1] },
    'version provided as param does not match firmware version found by features in bootloader',
  ],
  [{ version: [2, 1, 0], btcOnly: true }, 'firmware version 2,1,0 does not exist in btc only variant'],
  [{ version: [2, 4, 3], folder: '/nowhere' }, '404'],
])('refuses %o', async ({ folder = '', ...change }, message) => {
  const request = { features: sorn, releases: releases(2), baseUrl: baseUrl + folder, ...change };
  await expect(getBinary(request)).rejects.toThrow(message);
});

it('leaves an image alone unless a new first-model bootloader gets one with the old header', () => {
  const wrapped = read('firmware/1/brenik-1.10.4.bin');
  const plain = wrapped.slice(256);
  const modify = (fw: Uint8Array, features: object = {}) =>
    modifyFirmware({ fw, features: { ...ilvar, ...features } });
  expect(modify(wrapped)).toEqual(plain);
  // `toBe` asks for the very same array, not just equal bytes: an image without the old header
  // isn't copied.
  expect(modify(plain)).toBe(plain);
  // Bootloader 1.7.9 is just below 1.8.0 and gets the image with its header.
  expect(modify(wrapped, { minor_version: 7, patch_version: 9 })).toBe(wrapped);
  expect(modify(wrapped, { major_version: 2, minor_version: 0 })).toBe(wrapped);
  // Cut to 259 bytes, the image has just three after the header, and it keeps its length.
  expect(modify(wrapped.slice(0, 259))).toHaveLength(259);
});

it('has test images that match the digests of the second model’s list; the first names none', () => {
  // `sha256` lists the digests in the order of the values in `urls`. The host in each address is
  // dropped, and its path is read below the simulator's folder.
  for (const { urls, sha256, version } of releases(2)) {
    expect(version[0]).toBe(2);
    expect(
      Object.values(urls!).map((url) =>
        createHash('sha256')
          .update(read(new URL(url).pathname))
          .digest('hex'),
      ),
    ).toEqual(sha256);
  }
});
