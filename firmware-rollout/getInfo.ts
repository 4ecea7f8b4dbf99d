/*
 * Works out which release a device should install and how it relates to the newest one. The list
 * is narrowed in steps: by the device's share in staged releases, then by what the installed
 * firmware and, in bootloader mode, the bootloader can take. The first entry left is the release
 * to install, and the first before the last two filters is the latest.
 */
import { getScore } from './getScore.ts';
import { type Features, parseFeatures } from './parseFeatures.ts';
import {
  type FirmwareRelease,
  filterSafeListByBootloader,
  filterSafeListByFirmware,
  parseReleases,
} from './releases.ts';
import { isEqual, isNewer, type Version } from './versions.ts';

export interface FirmwareReleaseInfo {
  /** The release to install. */
  release: FirmwareRelease;
  /** The newest one, which may need another before it. */
  latest: FirmwareRelease;
  isLatest: boolean;
  /** The safe releases newer than the installed firmware; absent when that isn't known. */
  changelog?: FirmwareRelease[];
  isRequired?: boolean;
  isNewer?: boolean;
}

/**
 * A score or share of 0 means that staging doesn't apply. Otherwise a score of 0.73 needs a share
 * of at least 0.73.
 */
const isOffered = (score: number) => (release: FirmwareRelease) =>
  !score || !release.rollout || release.rollout >= score;

export const getInfo = (request: {
  features: Features;
  releases: FirmwareRelease[];
}): FirmwareReleaseInfo | undefined => {
  const features = parseFeatures(request.features);
  const { major_version, minor_version, patch_version, fw_major, fw_minor, fw_patch } = features;
  const reported: Version = [major_version, minor_version, patch_version];
  const isIlvarBootloader = Boolean(features.bootloader_mode) && major_version === 1;

  // The firmware's version, as far as the device tells it: a first-model bootloader only tells its own.
  let installed: Version | undefined;
  if (!features.bootloader_mode) installed = reported;
  else if (!isIlvarBootloader && fw_major != null && fw_minor != null && fw_patch != null)
    installed = [fw_major, fw_minor, fw_patch];

  const score = features.device_id ? getScore(features.device_id) : 0;
  const offered = parseReleases(request.releases).filter(isOffered(score));
  let safe = installed ? filterSafeListByFirmware(offered, installed) : offered;
  // In bootloader mode the reported version is the bootloader's own, whatever firmware is
  // installed.
  if (features.bootloader_mode) safe = filterSafeListByBootloader(safe, reported);

  // Taking the first as the newest relies on the list being sorted from new to old, an order that
  // `filter` keeps.
  const [latest] = offered;
  const [release] = safe;
  if (!latest || !release) return undefined;

  let changelog: FirmwareRelease[] | undefined;
  // A blank device has no version to compare with, so every safe release is news to it.
  if (features.bootloader_mode && !features.firmware_present) changelog = safe;
  else if (installed) changelog = safe.filter(({ version }) => isNewer(version, installed));

  return {
    release,
    latest,
    isLatest: isEqual(release.version, latest.version),
    changelog,
    isRequired: changelog?.length ? changelog.some(({ required }) => required) : undefined,
    isNewer: isIlvarBootloader ? undefined : isNewer(release.version, reported),
  };
};
