import { type FirmwareRelease, type FirmwareReleaseInfo, getInfo } from '@orvel/firmware-rollout';

type Features = Parameters<typeof getInfo>[0]['features'];

export type FirmwareStatus = 'none' | 'unknown' | 'required' | 'outdated' | 'valid';

const releases = new Map<number, FirmwareRelease[]>();

/** Keeps a model's release list. A list of another model is refused: its images would be offered to the device. */
export const parseFirmware = (list: unknown, model: 1 | 2): void => {
  if (!Array.isArray(list)) throw new Error('the firmware releases are not a list');
  const foreign = list.findIndex((release) => release?.version?.[0] !== model);
  if (foreign !== -1) throw new Error(`firmware release ${foreign} is none of model ${model}`);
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
