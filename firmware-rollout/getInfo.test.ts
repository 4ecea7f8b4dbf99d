/*
 * Checks `getInfo` against the simulator's release lists for both models: what it offers to
 * devices in different states, when it offers nothing, and how a staged release is held back. The
 * expected versions come from those lists and change with them.
 */
import { readFileSync } from 'node:fs';
import { describe, expect, it } from 'vitest';
import { type FirmwareRelease, getInfo, getScore } from './index.ts';

const readReleases = (file: string): FirmwareRelease[] =>
  JSON.parse(readFileSync(`${import.meta.dirname}/../simulator/services/firmware/${file}`, 'utf8'));

const sorn = readReleases('2/releases.json');
const ilvar = readReleases('releases.json');

const at = (major_version: number, minor_version: number, patch_version: number, more: object = {}) => ({
  major_version,
  minor_version,
  patch_version,
  ...more,
});

/**
 * With firmware present the device may still not tell its version; on the second model the `fw_`
 * fields do.
 */
const inBootloader = { bootloader_mode: true, firmware_present: true };
/**
 * Nothing is installed, so the whole safe list counts as changelog.
 */
const blank = { bootloader_mode: true, firmware_present: false };

describe('getInfo', () => {
  // An empty changelog and an absent one both leave `required` undefined: there is no release to
  // ask. At 2.0.5 the latest, 2.4.3, needs another before it, so 2.1.0 is the one to install.
  it.each([
    // Device, its releases, then: release, latest, changelog, required, newer.
    ['behind', at(2, 3, 0), sorn, '2.4.3', '2.4.3', ['2.4.3', '2.3.1'], false, true],
    ['up to date', at(2, 4, 3), sorn, '2.4.3', '2.4.3', [], undefined, false],
    ['too old for the latest', at(2, 0, 5), sorn, '2.1.0', '2.4.3', ['2.1.0'], false, true],
    [
      'says that it is in no bootloader',
      at(1, 9, 0, { bootloader_mode: false }),
      ilvar,
      '1.10.4',
      '1.10.4',
      ['1.10.4'],
      false,
      true,
    ],
    [
      'in bootloader, first model',
      at(1, 8, 0, inBootloader),
      ilvar,
      '1.10.4',
      '1.10.4',
      undefined,
      undefined,
      undefined,
    ],
    ['blank, first model', at(1, 8, 0, blank), ilvar, '1.10.4', '1.10.4', ['1.10.4'], false, undefined],
    [
      'in bootloader, second model',
      at(2, 0, 3, { ...inBootloader, fw_major: 2, fw_minor: 3, fw_patch: 1 }),
      sorn,
      '2.4.3',
      '2.4.3',
      ['2.4.3'],
      false,
      true,
    ],
    [
      'blank, second model',
      at(2, 0, 3, blank),
      sorn,
      '2.4.3',
      '2.4.3',
      ['2.4.3', '2.3.1', '2.1.0', '2.0.5'],
      true,
      true,
    ],
  ])('%s', (_, features, releases, release, latest, changelog, isRequired, isNewer) => {
    // The fields are picked and the versions joined, so that a failure shows "2.4.3" and not whole
    // release records.
    const info = getInfo({ features, releases })!;
    expect({
      release: info.release.version.join('.'),
      latest: info.latest.version.join('.'),
      changelog: info.changelog?.map(({ version }) => version.join('.')),
      isRequired: info.isRequired,
      isNewer: info.isNewer,
    }).toEqual({ release, latest, changelog, isRequired, isNewer });
    expect(info.isLatest).toBe(release === latest);
  });

  it('offers nothing that the firmware or the bootloader is too old for', () => {
    // Version 1.6.1 is running firmware, while 1.4.0 below is a bootloader without any: each is
    // refused by a different filter.
    expect(getInfo({ features: at(1, 6, 1), releases: ilvar })).toBeUndefined();
    expect(getInfo({ features: at(1, 4, 0, blank), releases: ilvar })).toBeUndefined();
    // An empty list has no latest release, so there is nothing to compare with.
    expect(getInfo({ features: at(2, 4, 3), releases: [] })).toBeUndefined();
  });

  it('refuses features of another device', () => {
    expect(() => getInfo({ features: at(3, 0, 0), releases: sorn })).toThrow(
      'Features of unexpected shape provided to rollout',
    );
  });

  it('offers a staged release to the devices that its share reaches', () => {
    // SHA-256 of "abc" begins with ba7816bf, which is 0.728 of the whole range.
    expect(getScore('abc')).toBe(0.73);
    // The share applies to the newest release alone, so a device it doesn't reach falls back to
    // 2.3.1.
    const offered = (rollout?: number, device_id?: string) =>
      getInfo({
        features: at(2, 3, 0, { device_id }),
        releases: [{ ...sorn[0]!, rollout }, ...sorn.slice(1)],
      })!.latest.version;
    // The score is 0.73, so a share of 0.72 just misses the device and 0.73 just includes it.
    expect(offered(0.72, 'abc')).toEqual([2, 3, 1]);
    expect(offered(0.73, 'abc')).toEqual([2, 4, 3]);
    // A share of 0 counts as no staging at all, not as a release for nobody.
    expect(offered(0, 'abc')).toEqual([2, 4, 3]);
    // Without an id there is no score, and the device gets staged releases too.
    expect(offered(0.01)).toEqual([2, 4, 3]);
  });
});
