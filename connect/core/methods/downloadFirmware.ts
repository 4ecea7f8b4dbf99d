import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { type FirmwareRelease, versions } from '@orvel/firmware-rollout';
import { ERRORS } from '../../constants/index.ts';
import { DataManager } from '../../data/index.ts';
import { debug, networkUtils } from '../../utils/index.ts';

/** How long the makers' server may take to say what is new, when an earlier list can stand in and when not. */
const LIST_LIMIT = { known: 5000, unknown: 60_000 };
/** Enough for the largest image over Tor. */
const IMAGE_LIMIT = 180_000;

const log = debug.initLog('FirmwareUpdate');

/** The model's releases as the makers list them now, or as they did before. */
const loadReleases = async (model: number): Promise<FirmwareRelease[]> => {
  const name = `firmware-k${model}`;
  const asset = DataManager.getConfig().assets.find((entry) => entry.name === name);
  const known = DataManager.assets[name] as FirmwareRelease[] | undefined;
  try {
    if (!asset) throw new Error(`There are no releases for model ${model}`);
    return await networkUtils.httpRequest(`${asset.url}?r=${Date.now()}`, 'json', {
      signal: AbortSignal.timeout(known?.length ? LIST_LIMIT.known : LIST_LIMIT.unknown),
    });
  } catch (error) {
    log.warn('The release list from before is used', error);
    return known ?? [];
  }
};

const download = async (url: string, digest: string | undefined) => {
  const image = await networkUtils.httpRequest(url, 'binary', { signal: AbortSignal.timeout(IMAGE_LIMIT) });
  const actual = bytesToHex(sha256(image));
  // A device runs only what its makers have signed; a digest also finds a download that broke off.
  if (digest && actual !== digest.toLowerCase())
    throw new Error(`${url} has the SHA-256 digest ${actual}, not ${digest}`);
  return image;
};

/** The images of a release, the latest unless a version is given, each of them the one that the release names. */
export const downloadFirmware = async (model: number, version?: number[]): Promise<Uint8Array[]> => {
  try {
    const releases = await loadReleases(model);
    const release = releases.find((entry) => !version || versions.isEqual(entry.version, version));
    if (release?.version[0] !== model) throw new Error(`The list has no such release for model ${model}`);
    const urls = Object.values(release.urls ?? []);
    const digests = Object.values(release.sha256 ?? []);
    if (!urls.length) throw new Error('The release names no images');

    const images: Uint8Array[] = [];
    for (const [index, url] of urls.entries()) images.push(await download(url, digests[index]));
    return images;
  } catch (error) {
    log.error('Download failed', error);
    throw ERRORS.TypedError('Method_FirmwareUpdate_DownloadFailed');
  }
};
