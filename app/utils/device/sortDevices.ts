import type { AppDevice } from '../../state/AppDevice.ts';

/** Each row tells of a device whether it comes before those without the trait. Where both have it, "ends" stops. */
const TRAITS: { has(device: AppDevice): boolean; ends?: true }[] = [
  { has: ({ features }) => !features, ends: true },
  { has: ({ forceRemember }) => !!forceRemember },
  { has: ({ mode }) => mode !== 'normal', ends: true },
  // Without the makers' list nothing is known to be wrong.
  { has: ({ firmware }) => firmware !== 'valid' && firmware !== 'unknown', ends: true },
];

/** Devices that need something come first, then those used last. For the sort of a list. */
export const sortDevices = (a: AppDevice, b: AppDevice): number => {
  for (const { has, ends } of TRAITS) {
    const difference = Number(has(b)) - Number(has(a));
    if (difference) return difference;
    if (ends && has(a)) return 0;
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
