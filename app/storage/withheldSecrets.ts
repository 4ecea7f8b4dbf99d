import type { DeviceMetadata } from '../state/AppDevice.ts';
import type { Change, ValueOf } from './DatabaseSchema.ts';

/** The stored secrets that a locked keyring has kept from this run. What is written meanwhile leaves them as they are. */
export interface WithheldSecrets {
  /** By the device state. */
  devices: Map<string, DeviceMetadata>;
  /** By the account's key. */
  accounts: Map<string, string>;
  provider?: ValueOf<'metadata'>['provider'];
}

const withheld = new WeakMap<object, WithheldSecrets>();

export const getWithheldSecrets = (keyring: object): WithheldSecrets => {
  const known = withheld.get(keyring) ?? { devices: new Map(), accounts: new Map() };
  withheld.set(keyring, known);
  return known;
};

/**
 * What the user decides about labels holds.
 *
 * @param forgotten the device state of a wallet that begins anew if it is ever remembered again
 */
export const dropWithheldSecrets = (keyring: object, action: { type: string }, forgotten?: string): void => {
  const known = getWithheldSecrets(keyring);
  if (forgotten) {
    known.devices.delete(forgotten);
    for (const key of known.accounts.keys()) if (key.endsWith(`-${forgotten}`)) known.accounts.delete(key);
  }
  if (action.type === '@metadata/set-provider') known.provider = undefined;
  if (action.type !== '@metadata/disable') return;
  known.devices.clear();
  known.accounts.clear();
};

/** A record as it is to be written, with the stored secret that the state doesn't know. */
export const addWithheldSecrets = (change: Change, keyring: object): Change => {
  if (!('value' in change)) return change;
  const { devices, accounts, provider } = getWithheldSecrets(keyring);
  switch (change.store) {
    case 'devices': {
      const { state = '', metadata } = change.value;
      const kept = metadata.status === 'disabled' ? devices.get(state) : undefined;
      return { ...change, value: { ...change.value, metadata: kept ?? metadata } };
    }
    case 'accounts': {
      const { key, metadata } = change.value;
      const aesKey = metadata.aesKey || accounts.get(key) || '';
      return { ...change, value: { ...change.value, metadata: { ...metadata, aesKey } } };
    }
    case 'metadata':
      return { ...change, value: { ...change.value, provider: change.value.provider ?? provider } };
    default:
      return change;
  }
};
