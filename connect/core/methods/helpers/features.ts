import { ERRORS } from '../../../constants/index.ts';
import type { Device } from '../../../device/index.ts';

/** The first firmware of each hardware model that has a feature; "0" where none is asked for. */
export type FeatureTable<Name extends string> = Readonly<
  Record<Name, readonly [ilvar: string, sorn: string]>
>;

export const isFeatureSupported = <Name extends string>(
  device: Device,
  table: FeatureTable<Name>,
  name: Name,
) => device.atLeast([...table[name]]);

export const ensureFeatureIsSupported = <Name extends string>(
  device: Device,
  table: FeatureTable<Name>,
  name: Name,
) => {
  if (isFeatureSupported(device, table, name)) return;
  throw ERRORS.invalidParameter(`Feature ${name} not supported by device firmware`);
};
