import { readFileSync } from 'node:fs';
import type { Bounds } from '../shell/index.ts';
import { writeWhole } from '../writeWhole.ts';

export interface TorSettings {
  running: boolean;
  /** Host, a colon and port of the SOCKS5 proxy. */
  address: string;
}

export interface UpdateSettings {
  allowPrerelease: boolean;
  savedCurrentVersion?: string;
  /** At the last quit, when nobody could be told any more. */
  installationFailed?: true;
}

export type ThemeSettings = 'system' | 'light' | 'dark';

/** When each was announced, in milliseconds, under the digest of its address. */
export type ExpectedReturns = Record<string, number>;

type WinBounds = Pick<Bounds, 'width' | 'height'> & Partial<Bounds>;

interface Settings {
  winBounds: WinBounds;
  updateSettings: UpdateSettings;
  themeSettings: ThemeSettings;
  /** Null when they were lost, until the user has decided anew. */
  torSettings: TorSettings | null;
  expectedReturns: ExpectedReturns;
}

export interface Store {
  /** Nothing while the window has its default size. */
  getWinBounds(): WinBounds | undefined;
  setWinBounds(bounds: WinBounds): void;
  getUpdateSettings(): UpdateSettings;
  setUpdateSettings(value: UpdateSettings): void;
  getThemeSettings(): ThemeSettings;
  setThemeSettings(value: ThemeSettings): void;
  /** Lost ones count as running: nobody may think that nothing has to be hidden. */
  getTorSettings(): TorSettings;
  hasLostTorSettings(): boolean;
  /** They hold for this run even when they can't be written. */
  setTorSettings(value: TorSettings): void;
  getExpectedReturns(): ExpectedReturns;
  setExpectedReturns(value: ExpectedReturns): void;
  clear(): void;
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

const areTorSettings = (value: unknown): value is TorSettings =>
  isRecord(value) && typeof value.running === 'boolean' && typeof value.address === 'string';

/** A missing or damaged file means the defaults, and the next change writes a whole one. */
const read = (file: string): Partial<Settings> => {
  try {
    const settings: unknown = JSON.parse(readFileSync(file, 'utf8'));
    if (!isRecord(settings)) return { torSettings: null };
    const { torSettings } = settings;
    return torSettings === undefined || areTorSettings(torSettings)
      ? settings
      : { ...settings, torSettings: null };
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'ENOENT' ? {} : { torSettings: null };
  }
};

/** The settings that outlive the program, in one file. */
export const createStore = (file: string): Store => {
  let settings = read(file);
  const set = <K extends keyof Settings>(key: K, value: Settings[K]) => {
    const changed = { ...settings, [key]: value };
    // Written first: nobody may be told of a setting that neither holds nor was stored.
    writeWhole(file, JSON.stringify(changed, null, 2));
    settings = changed;
  };
  return {
    getWinBounds: () => settings.winBounds,
    setWinBounds: (bounds) => {
      if (bounds.width > 0 && bounds.height > 0) set('winBounds', bounds);
    },
    getUpdateSettings: () => settings.updateSettings ?? { allowPrerelease: false },
    setUpdateSettings: (value) => set('updateSettings', value),
    getThemeSettings: () => settings.themeSettings ?? 'system',
    setThemeSettings: (value) => set('themeSettings', value),
    getTorSettings: () =>
      settings.torSettings ?? { running: settings.torSettings === null, address: '127.0.0.1:9050' },
    hasLostTorSettings: () => settings.torSettings === null,
    setTorSettings: (value) => {
      // The next setting that can be written takes them along.
      settings = { ...settings, torSettings: value };
      set('torSettings', value);
    },
    getExpectedReturns: () => settings.expectedReturns ?? {},
    setExpectedReturns: (value) => set('expectedReturns', value),
    clear: () => {
      writeWhole(file, '{}');
      settings = {};
    },
  };
};
