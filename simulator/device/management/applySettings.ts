/*
 * Changes the settings that a request names, each after its own question to the person. A table
 * gives the stored field, the question and, for some, a check of the value. The handler walks the
 * table, gathers the confirmed values and stores them together at the end.
 */
import type { DeviceMethod } from '../Exchange.ts';
import type { Model, Stored } from '../storage.ts';
import { isHomescreen } from './isHomescreen.ts';
import { requireOpen, success } from './replies.ts';

/**
 * `keep` names the field in the storage, which may differ from the request's: `use_passphrase` is
 * kept as `passphrase_protection`. Without `accepts`, the value is taken as it comes.
 */
interface Setting {
  keep: keyof Stored;
  question(value: unknown): string;
  accepts?(value: unknown, model: Model): boolean;
}

const LABEL_BYTES = 32;

const onOff = (on: unknown) => (on ? 'Enable' : 'Disable');

const settings: Record<string, Setting> = {
  language: { keep: 'language', question: (language) => `Change the language to ${language}?` },
  label: {
    keep: 'label',
    question: (label) => `Name this device "${label}"?`,
    // The limit counts bytes, not letters, so a label with accents holds fewer of them.
    accepts: (label) => Buffer.byteLength(label as string) <= LABEL_BYTES,
  },
  use_passphrase: { keep: 'passphrase_protection', question: (on) => `${onOff(on)} passphrase protection?` },
  homescreen: {
    keep: 'homescreen',
    question: () => 'Change the home screen?',
    accepts: (bytes, model) => isHomescreen(bytes as Uint8Array, model),
  },
  auto_lock_delay_ms: {
    keep: 'auto_lock_delay_ms',
    question: (delay) => `Lock after ${Number(delay) / 1000} seconds?`,
  },
  display_rotation: {
    keep: 'display_rotation',
    question: (angle) => `Turn the screen to ${angle} degrees?`,
    accepts: (angle) => [0, 90, 180, 270].includes(angle as number),
  },
  passphrase_always_on_device: {
    keep: 'passphrase_always_on_device',
    question: (on) => `${onOff(on)} passphrase entry on the device only?`,
  },
  safety_checks: { keep: 'safety_checks', question: (level) => `Change the safety checks to ${level}?` },
  experimental_features: {
    keep: 'experimental_features',
    question: (on) => `${onOff(on)} experimental features?`,
  },
};

export const applySettings: DeviceMethod = async (exchange, request) => {
  const { device } = exchange;
  await requireOpen(exchange);
  // Just undefined counts as missing, so false, 0 and an empty label are changes too. Questions
  // come in the order of the table, not of the request.
  const wanted = Object.entries(settings).filter(([name]) => request[name] !== undefined);
  if (wanted.length === 0) exchange.fail('Failure_DataError', 'No setting provided');
  const changes: Partial<Stored> = {};
  for (const [name, { keep, question, accepts }] of wanted) {
    const value = request[name];
    if (accepts && !accepts(value, exchange.model))
      exchange.fail('Failure_DataError', `Invalid value of ${name}`);
    await exchange.confirm('ButtonRequest_ProtectCall', question(value));
    Object.assign(changes, {
      [keep]: value instanceof Uint8Array ? Buffer.from(value).toString('hex') : value,
    });
  }
  // An open wallet belongs to the passphrase setting that it was opened under.
  if (request.use_passphrase !== undefined) device.sessions.clear();
  // Stored in one go after the last question, so a refusal or an invalid value midway leaves the
  // settings as they were.
  device.keep(changes);
  return success('Settings applied');
};
