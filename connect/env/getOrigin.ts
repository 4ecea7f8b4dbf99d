/** Scheme, host and port of an address; "unknown" for a text that is none. */
export const getOrigin = (address: string): string =>
  address.startsWith('file://') ? 'file://' : (/^.+?:\/\/[^/]+/.exec(address)?.[0] ?? 'unknown');
