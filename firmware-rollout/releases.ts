import { isNewerOrEqual, type Version } from './versions.ts';

/** One entry of a release list; lists begin with the newest. */
export interface FirmwareRelease {
  required: boolean;
  version: Version;
  /** The oldest firmware and bootloader from which it may be installed. */
  min_firmware_version: Version;
  min_bootloader_version: Version;
  /** The bootloader that comes with it. */
  bootloader_version?: Version;
  min_bridge_version: Version;
  /** Relative to the data's base address. */
  url: string;
  url_bitcoinonly?: string;
  fingerprint: string;
  fingerprint_bitcoinonly?: string;
  changelog: string;
  notes?: string;
  /** Staged release: only devices whose score isn't above it are offered the release. */
  rollout?: number;
  channel?: string;
  tags?: string[];
  /** The images that an update installs, one after the other, and their SHA-256 digests in the same order. */
  urls?: string[] | Record<string, string>;
  sha256?: string[] | Record<string, string>;
}

export const parseReleases = (list: FirmwareRelease[]): FirmwareRelease[] => list;

export const filterSafeListByFirmware = (list: FirmwareRelease[], firmware: Version) =>
  list.filter((release) => isNewerOrEqual(firmware, release.min_firmware_version));

export const filterSafeListByBootloader = (list: FirmwareRelease[], bootloader: Version) =>
  list.filter((release) => isNewerOrEqual(bootloader, release.min_bootloader_version));
