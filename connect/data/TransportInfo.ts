/**
 * Keeps one shared record of the newest Bridge release, which parsing fills from the release list
 * and later callers read; until then its version and packages are empty.
 */
export interface InstallerPackage {
  name: string;
  /** "deb32", "deb64", "rpm32", "rpm64", "mac", "win32", "win64". */
  platform: string[];
  url: string;
  signature?: string;
  /** Fits the user's system. */
  preferred?: boolean;
}

export interface BridgeInfo {
  version: number[];
  directory: string;
  packages: InstallerPackage[];
  changelog: string;
}

interface BridgeRelease {
  version: number[];
  directory: string;
  packages: { platform: string[]; name: string; url: string; signature?: string }[];
}

const info: BridgeInfo = { version: [], directory: '', packages: [], changelog: '' };

/** Takes the newest release of the Bridge release list. */
export const parseBridgeJSON = (list: unknown): BridgeInfo => {
  // Versions aren't compared: the list must have its newest release first.
  const latest = Array.isArray(list) ? list[0] : undefined;
  if (
    !Array.isArray(latest?.version) ||
    typeof latest.directory !== 'string' ||
    !Array.isArray(latest.packages)
  )
    throw new Error('the list holds no Bridge release');

  const version = latest.version.join('.');
  // Fills the placeholder in the directory and the addresses alike, so [2, 0, 27] puts "2.0.27"
  // there. The round trip through text also leaves the caller's list unchanged.
  const release: BridgeRelease = JSON.parse(JSON.stringify(latest).replaceAll('{version}', version));
  // Written in place, so holders of the record see the new release.
  info.version = release.version;
  info.directory = release.directory;
  info.packages = release.packages.map(({ name, platform, url, signature }) => ({
    name,
    platform,
    url: release.directory + url,
    ...(signature === undefined ? {} : { signature: release.directory + signature }),
  }));
  return info;
};

export const getBridgeInfo = (): BridgeInfo => info;
