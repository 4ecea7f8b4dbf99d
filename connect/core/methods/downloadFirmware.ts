import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { type FirmwareRelease, versions } from '@orvel/firmware-rollout';
import { ERRORS } from '../../constants/index.ts';
import { DataManager } from '../../data/index.ts';
import { debug, networkUtils } from '../../utils/index.ts';

/** How long the makers' server may take to say what is new. */
const LIST_LIMIT = 5000;
/** Enough for the largest image over Tor. */
const IMAGE_LIMIT = 180_000;

const log = debug.initLog('FirmwareUpdate');

/** The model's releases as the makers list them now, or as they were when the core started. */
const loadReleases = async (model: number): Promise<FirmwareRelease[]> => {
  const name = `firmware-k${model}`;
  const asset = DataManager.getConfig().assets.find((entry) => entry.name === name);
  try {
    if (!asset) throw new Error(`There are no releases for model ${model}`);
    return await networkUtils.httpRequest(`${asset.url}?r=${Date.now()}`, 'json', {
      signal: AbortSignal.timeout(LIST_LIMIT),
    });
  } catch (error) {
    log.warn('The release list of the start is used', error);
    return DataManager.assets[name] as FirmwareRelease[];
  }
};

const download = async (url: string, digest: string | undefined) => {
  const image = await networkUtils.httpRequest(url, 'binary', { signal: AbortSignal.timeout(IMAGE_LIMIT) });
  const actual = bytesToHex(sha256(image));
  if (actual !== digest?.toLowerCase())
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
