/**
 * Maps country codes to flag addresses that Vite collects at build time. `exhaustive` lets the
 * glob search node_modules; a path ending in "/cz.svg" gives the key "cz".
 */
const files = import.meta.glob<string>(
  [
    '../../node_modules/flag-icons/flags/4x3/[a-z][a-z].svg',
    '../../node_modules/flag-icons/flags/4x3/gb-*.svg',
  ],
  { query: '?url', import: 'default', eager: true, exhaustive: true },
);

/**
 * Also stands under "unknown", which Flag falls back to.
 */
const worldwide = new URL('./assets/worldwide.svg', import.meta.url).href;

/** Addresses of the flags by lower-case country code. */
export const flagImages: Record<string, string> = {
  ...Object.fromEntries(
    Object.entries(files).map(([file, url]) => [file.slice(file.lastIndexOf('/') + 1, -'.svg'.length), url]),
  ),
  unknown: worldwide,
  worldwide,
};
