/*
 * Keeps the program's settings in memory and in one JSON file. The file is read once, when the
 * store is created; getters answer from memory and fill in defaults, while each accepted change
 * replaces one entry and writes all settings out again. A second store on the same file would
 * therefore not see the changes of the first.
 */
import { readFileSync } from 'node:fs';
import type { Bounds } from './shell/index.ts';
import { writeWhole } from './writeWhole.ts';

export interface TorSettings {
  running: boolean;
  /** Host, a colon and port of the SOCKS5 proxy. */
  address: string;
}

export interface UpdateSettings {
  allowPrerelease: boolean;
  savedCurrentVersion?: string;
}

export type ThemeSettings = 'system' | 'light' | 'dark';

/**
 * Size is required, the rest of the bounds may be missing.
 */
type WinBounds = Pick<Bounds, 'width' | 'height'> & Partial<Bounds>;

interface Settings {
  winBounds: WinBounds;
  updateSettings: UpdateSettings;
  themeSettings: ThemeSettings;
  torSettings: TorSettings;
}

export interface Store {
  /** Nothing while the window has its default size. */
  getWinBounds(): WinBounds | undefined;
  setWinBounds(bounds: WinBounds): void;
  getUpdateSettings(): UpdateSettings;
  setUpdateSettings(value: UpdateSettings): void;
  getThemeSettings(): ThemeSettings;
  setThemeSettings(value: ThemeSettings): void;
  getTorSettings(): TorSettings;
  setTorSettings(value: TorSettings): void;
  clear(): void;
}

const read = (file: string): Partial<Settings> => {
  try {
    const settings: unknown = JSON.parse(readFileSync(file, 'utf8'));
    // JSON can also hold a bare number, a string or null, whose typeof is "object" too; these
    // count as no settings.
    return typeof settings === 'object' && settings !== null ? settings : {};
  } catch {
    // A missing or damaged file means the defaults; the next change writes a whole one.
    return {};
  }
};

/** The settings that outlive the program, in one file. */
export const createStore = (file: string): Store => {
  let settings = read(file);
  const set = <K extends keyof Settings>(key: K, value: Settings[K]) => {
    // Only the given key changes; entries of the file that this code doesn't know are kept and
    // written back.
    settings = { ...settings, [key]: value };
    writeWhole(file, JSON.stringify(settings, null, 2));
  };
  return {
    getWinBounds: () => settings.winBounds,
    setWinBounds: (bounds) => {
      // A size such as 0 by 600 is ignored, and the last good bounds stay.
      if (bounds.width > 0 && bounds.height > 0) set('winBounds', bounds);
    },
    // The default stands in for a missing entry as a whole and isn't merged into a saved one.
    // Likewise a setter replaces the entire value: leaving out savedCurrentVersion drops the saved
    // one.
    getUpdateSettings: () => settings.updateSettings ?? { allowPrerelease: false },
    setUpdateSettings: (value) => set('updateSettings', value),
    getThemeSettings: () => settings.themeSettings ?? 'system',
    setThemeSettings: (value) => set('themeSettings', value),
    getTorSettings: () => settings.torSettings ?? { running: false, address: '127.0.0.1:9050' },
    setTorSettings: (value) => set('torSettings', value),
    clear: () => {
      // Both copies must go: with the memory kept, the next change would write the old settings
      // back.
      settings = {};
      writeWhole(file, '{}');
    },
  };
};
