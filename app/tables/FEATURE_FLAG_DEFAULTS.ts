export const FEATURE_FLAG_DEFAULTS = {
  GOOGLE_DRIVE_SYNC: true,
  RBF: true,
  FILE_SYSTEM_SYNC: false,
  ONION_LOCATION_META: true,
  EXPORT_TRANSACTIONS: true,
  SEARCH_TRANSACTIONS: true,
  DESKTOP_AUTO_UPDATER: true,
};

export type FeatureName = keyof typeof FEATURE_FLAG_DEFAULTS;

/** What differs from the defaults where the page runs. */
export const FEATURE_FLAGS: Record<string, Partial<typeof FEATURE_FLAG_DEFAULTS>> = {
  desktop: { FILE_SYSTEM_SYNC: true },
};
