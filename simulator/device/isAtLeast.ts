type Version = readonly [number, number, number];

/** Whether the firmware is this one or newer, by the minimum of its model. */
export function isAtLeast(firmware: Version, ilvar: Version, sorn: Version): boolean {
  const minimum = firmware[0] === 1 ? ilvar : sorn;
  const place = firmware.findIndex((number, index) => number !== minimum[index]);
  return place < 0 || firmware[place]! > minimum[place]!;
}
