/*
 * Fetches the firmware image that a caller asked for by version, provided it is the one `getInfo`
 * would install on this device. An old first-model device can get the intermediary firmware
 * instead, without regard to the list. Both ways pass the image through `modifyFirmware`, so the
 * caller gets it in the form for this device's bootloader.
 */
import { fetchFirmware } from './fetchFirmware.ts';
import { type FirmwareReleaseInfo, getInfo } from './getInfo.ts';
import { modifyFirmware } from './modifyFirmware.ts';
import { type Features, parseFeatures } from './parseFeatures.ts';
import { type FirmwareRelease, parseReleases } from './releases.ts';
import { isEqual, type Version } from './versions.ts';

export interface BinaryRequest {
  features: Features;
  releases: FirmwareRelease[];
  baseUrl: string;
  version: Version;
  btcOnly?: boolean;
  /** Fetch the firmware that leads an old first-model device over to the current bootloader. */
  intermediary?: boolean;
}

export const getBinary = async ({
  features,
  releases,
  baseUrl,
  version,
  btcOnly,
  intermediary = false,
}: BinaryRequest): Promise<{ binary: Uint8Array } & Partial<FirmwareReleaseInfo>> => {
  const fetchFor = async (path: string) =>
    modifyFirmware({ fw: await fetchFirmware(`${baseUrl}/${path}`), features });

  // Called for its error alone: the intermediary path below never reaches `getInfo`, which would
  // otherwise refuse malformed features.
  parseFeatures(features);
  if (intermediary && features.major_version !== 2) {
    return { binary: await fetchFor('firmware/1/brenik-inter-1.10.0.bin') };
  }

  const info = getInfo({ features, releases });
  const chosen = parseReleases(releases).find((release) => isEqual(release.version, version));
  if (!info || !chosen) throw new Error('no firmware found for this device');
  if (btcOnly && !chosen.url_bitcoinonly) {
    throw new Error(`firmware version ${version} does not exist in btc only variant`);
  }
  // Being in the list isn't enough: with 2.3.0 installed and 2.4.3 on offer, a request for 2.3.1
  // fails here.
  if (!isEqual(chosen.version, info.release.version)) {
    throw new Error(
      'version provided as param does not match firmware version found by features in bootloader',
    );
  }
  return { ...info, binary: await fetchFor((btcOnly && chosen.url_bitcoinonly) || chosen.url) };
};
