import { type FirmwareRelease, type FirmwareReleaseInfo, getInfo } from '@orvel/firmware-rollout';

type Features = Parameters<typeof getInfo>[0]['features'];

export type FirmwareStatus = 'none' | 'unknown' | 'required' | 'outdated' | 'valid';

const releases = new Map<number, FirmwareRelease[]>();

const isVersion = (value: unknown) =>
  Array.isArray(value) && value.length === 3 && value.every(Number.isInteger);

/** What the choice of a release reads: without it every device of the model would fail to be read. */
const isRelease = (release: FirmwareRelease | null | undefined) =>
  isVersion(release?.version) &&
  isVersion(release?.min_firmware_version) &&
  isVersion(release?.min_bootloader_version);

/** Keeps a model's release list. A list of another model is refused: its images would be offered to the device. */
export const parseFirmware = (list: unknown, model: 1 | 2): void => {
  if (!Array.isArray(list)) throw new Error('the firmware releases are not a list');
  list.forEach((release, index) => {
    if (!isRelease(release)) throw new Error(`firmware release ${index} lacks a version`);
    if (release.version[0] !== model) throw new Error(`firmware release ${index} is none of model ${model}`);
  });
  releases.set(model, list);
};

export const getRelease = (features: Features): FirmwareReleaseInfo | undefined => {
  const list = releases.get(features.major_version);
  return list && getInfo({ features, releases: list });
};

export const getFirmwareStatus = (features: Features): FirmwareStatus => {
  if (features.firmware_present === false) return 'none';
  const info = getRelease(features);
  if (info?.isNewer === undefined) return 'unknown';
  if (info.isRequired) return 'required';
  return info.isNewer ? 'outdated' : 'valid';
};
