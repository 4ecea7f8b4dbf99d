import type { AppDevice } from '../../state/AppDevice.ts';

/** A device that fits comes before one that doesn't. Two that fit are equal, or compared by the next criterion. */
const CRITERIA: { fits(device: AppDevice): boolean; areEqual?: true }[] = [
  { fits: ({ features }) => !features, areEqual: true },
  { fits: ({ forceRemember }) => !!forceRemember },
  { fits: ({ mode }) => mode !== 'normal', areEqual: true },
  // Without the makers' list nothing is known to be wrong.
  { fits: ({ firmware }) => firmware !== 'valid' && firmware !== 'unknown', areEqual: true },
];

/** Devices that need something come first, then those used last. For the sort of a list. */
export const sortDevices = (a: AppDevice, b: AppDevice): number => {
  for (const { fits, areEqual } of CRITERIA) {
    const difference = Number(fits(b)) - Number(fits(a));
    if (difference) return difference;
    if (areEqual && fits(a)) return 0;
  }
  return compareTimestamps(a, b);
};

/** The newer first, and those without a time last. */
export const compareTimestamps = (a: AppDevice, b: AppDevice): number => (b.ts ?? 0) - (a.ts ?? 0);

/** Later than that of any device, also when the clock was ahead once. */
export const getNextTimestamp = (devices: readonly AppDevice[]): number =>
  Math.max(Date.now(), ...devices.map(({ ts }) => (ts ?? 0) + 1));

/** Sorts in place, the devices that were used last first. */
export const sortByTimestamp = (devices: AppDevice[]): AppDevice[] => devices.sort(compareTimestamps);
