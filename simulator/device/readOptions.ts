/*
 * Turns command-line arguments into the simulator's options and builds the stored state of a new
 * device. The device's own arguments are checked not while parsing but in createDevice, which
 * readOptions wraps in a function for the caller to run when it needs a new device.
 */
import { parseArgs } from 'node:util';
import { validateMnemonic } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { emptyDevice, type Model, newestFirmware, type Stored, type Version } from './storage.ts';

export interface Options {
  port: number;
  /** Where the device is kept; without it, it ends with the program. */
  state: string | undefined;
  /** The device presses its own buttons. */
  auto: boolean;
  fingerprint: boolean;
  terse: boolean;
  uploadTime: number | undefined;
  /** The device as it is when the folder holds none. */
  create(): Stored;
}

/** What is told of a new device. */
export interface Description {
  model?: string;
  firmware?: string | undefined;
  seed?: string | undefined;
  pin?: string;
  passphrase?: boolean;
  /** Its seed was never written down. */
  needsBackup?: boolean;
  label?: string | undefined;
}

export function readOptions(args: string[]): Options {
  // parseArgs is strict by default, so an unknown option throws here.
  const { values } = parseArgs({
    args,
    options: {
      port: { type: 'string', default: '21324' },
      state: { type: 'string' },
      auto: { type: 'boolean', default: false },
      fingerprint: { type: 'boolean', default: false },
      terse: { type: 'boolean', default: false },
      uploadTime: { type: 'string' },
      model: { type: 'string' },
      firmware: { type: 'string' },
      seed: { type: 'string' },
      pin: { type: 'string' },
      passphrase: { type: 'boolean' },
      needsBackup: { type: 'boolean' },
      label: { type: 'string' },
    },
  });
  return {
    port: Number(values.port),
    state: values.state,
    auto: values.auto,
    fingerprint: values.fingerprint,
    terse: values.terse,
    uploadTime: values.uploadTime === undefined ? undefined : Number(values.uploadTime),
    // Wrong values for model, seed, PIN or firmware therefore throw only when create is called.
    create: () => createDevice(values),
  };
}

export function createDevice({
  model = 'sorn',
  firmware,
  seed,
  pin = '',
  passphrase = false,
  needsBackup = false,
  label,
}: Description): Stored {
  // Also narrows the text to the two known models, which the calls below rely on.
  if (model !== 'ilvar' && model !== 'sorn') throw new Error('--model is ilvar or sorn');
  if (seed && !validateMnemonic(seed, wordlist)) throw new Error('--seed needs the words of a valid seed');
  // A PIN has at most 50 digits, and ilvar takes no 0. The empty default passes.
  if (!(model === 'ilvar' ? /^[1-9]{0,50}$/ : /^\d{0,50}$/).test(pin)) throw new Error('--pin takes digits');
  return {
    ...emptyDevice(model, readFirmware(model, firmware)),
    words: seed ?? null,
    pin,
    passphrase_protection: passphrase,
    needs_backup: needsBackup,
    label: label ?? null,
  };
}

function readFirmware(model: Model, text: string | undefined): Version | null {
  // No text means the newest firmware of the model, while 'none' gives null, a device without
  // firmware.
  if (text === undefined) return newestFirmware[model];
  if (text === 'none') return null;
  const version = text.split('.').map(Number);
  const major = model === 'ilvar' ? 1 : 2;
  // '1.8.3' becomes [1, 8, 3] and fits ilvar only. '2.2' fails by its length, and '2.x.0' because
  // x turns into NaN.
  if (version.length !== 3 || version[0] !== major || !version.every(Number.isSafeInteger)) {
    throw new Error(`--firmware of this model is ${major}.MINOR.PATCH or none`);
  }
  return version as Version;
}
