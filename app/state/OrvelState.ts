import type { TransportSummary } from '@orvel/connect';
import type { Locale, MessageCatalogue } from '@orvel/content';
import type { LockId } from '../tables/LOCKS.ts';
import type { AppDevice } from './AppDevice.ts';

export interface OrvelFlags {
  initialRun: boolean;
  discreetModeCompleted: boolean;
  bech32BannerClosed: boolean;
  taprootBannerClosed: boolean;
  securityStepsHidden: boolean;
  dashboardGraphHidden: boolean;
  dashboardAssetsGridMode: boolean;
}

export interface DebugSettings {
  swapryAPIUrl?: string;
  showDebugMenu: boolean;
  bridgeDevMode: boolean;
}

export interface OrvelSettings {
  theme: { variant: 'light' | 'dark' | 'custom'; colors?: Record<string, string> };
  language: Locale;
  torOnionLinks: boolean;
  debug: DebugSettings;
  autodetect: { language: boolean; theme: boolean };
}

export interface InstallerPackage {
  name: string;
  /** Below the makers' data folder. */
  url: string;
  /** The package suits this system. */
  preferred?: boolean;
}

/** Without a type while no transport runs. */
export interface TransportState extends Partial<TransportSummary> {
  bridge?: { version: number[]; packages: InstallerPackage[] };
  udev?: { packages: InstallerPackage[] };
}

export interface OrvelState {
  online: boolean;
  /** The Tor process runs and is used. */
  tor: boolean;
  loading: boolean;
  loaded: boolean;
  storageLoaded: boolean;
  error?: string;
  /** Another window holds the local database. */
  dbError?: 'blocked' | 'blocking' | 'unreadable';
  transport?: TransportState;
  /** A copy of the selected device's record. */
  device?: AppDevice;
  /** The device that was unplugged during the open set-up, backup or seed check. Another may take its place. */
  lostDevice?: AppDevice;
  /** The id of a device that was told to erase itself and hasn't answered. Erased, it has another one. */
  unconfirmedWipe?: AppDevice['id'];
  messages: MessageCatalogue;
  /** One entry for each holder, in the order taken. */
  locks: LockId[];
  flags: OrvelFlags;
  settings: OrvelSettings;
}

export interface AnalyticsState {
  sessionId?: string;
  instanceId?: string;
  enabled?: boolean;
  /** In milliseconds. */
  sessionStart?: number;
  /** The user has answered the question. */
  confirmed: boolean;
}

export type LayoutSize = 'UNAVAILABLE' | 'TINY' | 'SMALL' | 'NORMAL' | 'LARGE' | 'XLARGE';

export interface ResizeState {
  size: LayoutSize;
  screenWidth: number | null;
  screenHeight: number | null;
}

/** What keeps the pages from being shown until the device or the way to it is usable. */
export type Prerequisite =
  | 'transport-bridge'
  | 'device-disconnected'
  | 'device-unacquired'
  | 'device-unreadable'
  | 'device-unknown'
  | 'device-seedless'
  | 'device-recovery-mode'
  | 'device-initialize'
  | 'device-bootloader'
  | 'firmware-missing'
  | 'firmware-required';
