/**
 * Maps an operating system and architecture to a system name: win32 with x64 gives "win-x64" and
 * ".exe", while linux keeps its own name.
 */
export interface PlatformInfo {
  platform: string;
  arch: string;
  system: string;
  /** What program files end with. */
  ext: string;
}

const PLATFORMS: Readonly<Record<string, string>> = { darwin: 'mac', win32: 'win' };

export const getPlatformInfo = (operatingSystem: string, arch: string): PlatformInfo => {
  const platform = PLATFORMS[operatingSystem] ?? operatingSystem;
  return { platform, arch, system: `${platform}-${arch}`, ext: platform === 'win' ? '.exe' : '' };
};
