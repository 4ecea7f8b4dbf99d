/*
 * Looks a feature up in the default flags, overlaid with those of the environment; an unlisted
 * environment leaves the defaults.
 */
import {
  FEATURE_FLAG_DEFAULTS,
  FEATURE_FLAGS,
  type FeatureName,
} from '../../tables/FEATURE_FLAG_DEFAULTS.ts';

/** What isn't listed is off. */
export const isFeatureEnabled = (feature: FeatureName, environment = 'desktop'): boolean => {
  const flags = { ...FEATURE_FLAG_DEFAULTS, ...FEATURE_FLAGS[environment] };
  return Object.hasOwn(flags, feature) && flags[feature];
};
