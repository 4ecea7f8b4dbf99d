/** What the selection reads of a device's features; a field that the device left out is null or missing. */
export interface Features {
  /** In bootloader mode the three numbers are the bootloader's version. */
  major_version: number;
  minor_version: number;
  patch_version: number;
  bootloader_mode?: boolean | null;
  firmware_present?: boolean | null;
  /** The second model's firmware version in bootloader mode. */
  fw_major?: number | null;
  fw_minor?: number | null;
  fw_patch?: number | null;
  device_id?: string | null;
}

/** Passes on the features of a model that has releases. */
export const parseFeatures = <Given extends Features>(features: Given): Given => {
  if ([1, 2].includes(features?.major_version)) return features;
  throw new Error('Features of unexpected shape provided to rollout');
};
