import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { isAtLeast } from './isAtLeast.ts';

export type Model = 'ilvar' | 'sorn';
export type Version = [major: number, minor: number, patch: number];

/** All that a device keeps without power. */
export interface Stored {
  model: Model;
  /** null: only the bootloader is there. */
  firmware: Version | null;
  bootloader: Version;
  device_id: string;
  words: string | null;
  pin: string;
  passphrase_protection: boolean;
  passphrase_always_on_device: boolean;
  label: string | null;
  language: string;
  homescreen: string | null;
  flags: number;
  imported: boolean;
  needs_backup: boolean;
  unfinished_backup: boolean;
  no_backup: boolean;
  recovery_mode: boolean;
  safety_checks: string;
  auto_lock_delay_ms: number;
  display_rotation: number;
  experimental_features: boolean;
}

export const newestFirmware: Record<Model, Version> = { ilvar: [1, 10, 4], sorn: [2, 4, 3] };

/** The bootloader that a firmware brings along, and puts in place when it first starts. */
export function bootloaderOf(model: Model, firmware: Version | null): Version {
  if (model === 'sorn') return [2, 0, 4];
  const versions: Version[] = [
    [1, 10, 0],
    [1, 8, 0],
  ];
  return versions.find((version) => !firmware || isAtLeast(firmware, version, version)) ?? [1, 6, 1];
}

/** A device as it leaves the factory, or a wiped one. */
export const emptyDevice = (model: Model, firmware: Version | null): Stored => ({
  model,
  firmware,
  bootloader: bootloaderOf(model, firmware),
  device_id: randomBytes(12).toString('hex').toUpperCase(),
  words: null,
  pin: '',
  passphrase_protection: false,
  passphrase_always_on_device: false,
  label: null,
  language: 'en-US',
  homescreen: null,
  flags: 0,
  imported: false,
  needs_backup: false,
  unfinished_backup: false,
  no_backup: false,
  recovery_mode: false,
  safety_checks: 'Strict',
  auto_lock_delay_ms: 600_000,
  display_rotation: 0,
  experimental_features: false,
});

export interface Storage {
  stored: Stored;
  save(): void;
}

/** The device in the folder, or a new one there; without a folder it lives in memory only. */
export function openStorage(folder: string | undefined, create: () => Stored): Storage {
  if (!folder) return { stored: create(), save: () => {} };
  const file = join(folder, 'device.json');
  const found = existsSync(file);
  const storage: Storage = {
    stored: found ? JSON.parse(readFileSync(file, 'utf8')) : create(),
    save: () => {
      mkdirSync(folder, { recursive: true });
      // Never half a file, whenever the program ends.
      writeFileSync(`${file}.new`, JSON.stringify(storage.stored, null, 2), { mode: 0o600 });
      renameSync(`${file}.new`, file);
    },
  };
  if (!found) storage.save();
  return storage;
}
