import type { AppDevice } from '../state/AppDevice.ts';
import type { Account } from '../state/wallet/Account.ts';
import type { Change, ValueOf } from './DatabaseSchema.ts';

// Labeling secrets are stored only sealed by the system's keyring. One that can't be sealed or unsealed is dropped.

/** Seals or unseals a secret; gives nothing when it can't. */
type Convert = (text: string) => Promise<string | undefined>;

export type Keyring = Record<
  'sealText' | 'unsealText',
  (text: string) => Promise<{ success: true; payload: string } | { success: false; error: string }>
>;

/** The keyring may ask for its password, but neither the start nor the writes behind a secret wait for ever. */
const TIMEOUT = 75_000;

const through =
  (keyring: Keyring | undefined, operation: keyof Keyring): Convert =>
  (text) =>
    new Promise((resolve) => {
      if (!keyring) return resolve(undefined);
      const timer = setTimeout(resolve, TIMEOUT, undefined);
      keyring[operation](text)
        .then(
          (answer) => resolve(answer.success ? answer.payload : undefined),
          () => resolve(undefined),
        )
        .finally(() => clearTimeout(timer));
    });

export const unsealWith = (keyring?: Keyring): Convert => through(keyring, 'unsealText');

export const convertDevice = async (device: AppDevice, convert: Convert): Promise<AppDevice> => {
  const { metadata } = device;
  if (metadata.status !== 'enabled') return device;
  const [key, aesKey] = await Promise.all([convert(metadata.key), convert(metadata.aesKey)]);
  return { ...device, metadata: key && aesKey ? { ...metadata, key, aesKey } : { status: 'disabled' } };
};

export const convertAccount = async (account: Account, convert: Convert): Promise<Account> => {
  const { metadata } = account;
  if (!metadata.aesKey) return account;
  return { ...account, metadata: { ...metadata, aesKey: (await convert(metadata.aesKey)) ?? '' } };
};

export const convertLabeling = async (
  labeling: ValueOf<'metadata'>,
  convert: Convert,
): Promise<ValueOf<'metadata'>> => {
  const { provider, enabled } = labeling;
  // The local folder has no token, and so needs no keyring.
  if (!provider?.token) return labeling;
  const token = await convert(provider.token);
  return token ? { enabled, provider: { ...provider, token } } : { enabled };
};

/** The same changes with every secret sealed. */
export const sealChanges = (changes: Change[], keyring?: Keyring): Promise<Change[]> => {
  const seal = through(keyring, 'sealText');
  return Promise.all(
    changes.map(async (change): Promise<Change> => {
      if (!('value' in change)) return change;
      switch (change.store) {
        case 'devices':
          return { ...change, value: await convertDevice(change.value, seal) };
        case 'accounts':
          return { ...change, value: await convertAccount(change.value, seal) };
        case 'metadata':
          return { ...change, value: await convertLabeling(change.value, seal) };
        default:
          return change;
      }
    }),
  );
};
