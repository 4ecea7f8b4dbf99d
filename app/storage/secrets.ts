import type { AppDevice } from '../state/AppDevice.ts';
import type { Account } from '../state/wallet/Account.ts';
import type { Change, ValueOf } from './DatabaseSchema.ts';
import { addWithheldSecrets, getWithheldSecrets } from './withheldSecrets.ts';

// Labeling secrets are stored only sealed by the system's keyring. One that can't be sealed isn't stored, and one that
// can't be unsealed stays in the database for another run.

/** Seals or unseals a secret; gives nothing when it can't. */
type Convert = (text: string) => Promise<string | undefined>;

export type Keyring = Record<
  'sealText' | 'unsealText',
  (text: string) => Promise<{ success: true; payload: string } | { success: false; error: string }>
>;

/** The keyring may ask for its password, but the start doesn't wait for ever. */
const TIMEOUT = 75_000;

/** By keyring and text, what that has sealed or unsealed in this run, and what it is being asked for. */
const sealed = new WeakMap<Keyring, Map<string, string | 'waiting'>>();

const getSealed = (keyring: Keyring) => {
  const known = sealed.get(keyring) ?? new Map<string, string>();
  sealed.set(keyring, known);
  return known;
};

const ask = (keyring: Keyring, operation: keyof Keyring, text: string): Promise<string | undefined> =>
  new Promise((resolve) => {
    const timer = setTimeout(resolve, TIMEOUT, undefined);
    keyring[operation](text)
      .then(
        (answer) => resolve(answer.success ? answer.payload : undefined),
        () => resolve(undefined),
      )
      .finally(() => clearTimeout(timer));
  });

const unsealWith =
  (keyring?: Keyring): Convert =>
  async (text) => {
    const secret = keyring && (await ask(keyring, 'unsealText', text));
    if (secret) getSealed(keyring).set(secret, text);
    return secret;
  };

const convertDevice = async (device: AppDevice, convert: Convert): Promise<AppDevice> => {
  const { metadata } = device;
  if (metadata.status !== 'enabled') return device;
  const [key, aesKey] = await Promise.all([convert(metadata.key), convert(metadata.aesKey)]);
  return { ...device, metadata: key && aesKey ? { ...metadata, key, aesKey } : { status: 'disabled' } };
};

const convertAccount = async (account: Account, convert: Convert): Promise<Account> => {
  const { metadata } = account;
  if (!metadata.aesKey) return account;
  return { ...account, metadata: { ...metadata, aesKey: (await convert(metadata.aesKey)) ?? '' } };
};

const convertLabeling = async (
  labeling: ValueOf<'metadata'>,
  convert: Convert,
): Promise<ValueOf<'metadata'>> => {
  const { provider, enabled } = labeling;
  // The local folder has no token, and so needs no keyring.
  if (!provider?.token) return labeling;
  const token = await convert(provider.token);
  return token ? { enabled, provider: { ...provider, token } } : { enabled };
};

const convertChanges = (changes: Change[], seal: Convert): Promise<Change[]> =>
  Promise.all(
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

/** Of any other record the database may still have a secret that couldn't be unsealed for this run. */
export const holdsSecret = (change: Change): boolean => {
  if (!('value' in change)) return false;
  switch (change.store) {
    case 'devices':
      return change.value.metadata.status === 'enabled';
    case 'accounts':
      return !!change.value.metadata.aesKey;
    case 'metadata':
      return !!change.value.provider?.token;
    default:
      return false;
  }
};

export const unsealDevice = async (stored: AppDevice, keyring?: Keyring): Promise<AppDevice> => {
  const device = await convertDevice(stored, unsealWith(keyring));
  if (keyring && stored.metadata.status !== device.metadata.status)
    getWithheldSecrets(keyring).devices.set(stored.state!, stored.metadata);
  return device;
};

export const unsealAccount = async (stored: Account, keyring?: Keyring): Promise<Account> => {
  const account = await convertAccount(stored, unsealWith(keyring));
  if (keyring && stored.metadata.aesKey && !account.metadata.aesKey)
    getWithheldSecrets(keyring).accounts.set(stored.key, stored.metadata.aesKey);
  return account;
};

export const unsealLabeling = async (stored: ValueOf<'metadata'>, keyring?: Keyring) => {
  const labeling = await convertLabeling(stored, unsealWith(keyring));
  if (keyring && !labeling.provider) getWithheldSecrets(keyring).provider = stored.provider;
  return labeling;
};

/** The same changes with the secrets that the keyring has sealed before: no write waits for its password. */
export const sealChanges = async (changes: Change[], keyring?: Keyring): Promise<Change[]> => {
  const sealed = await convertChanges(changes, async (text) => {
    const known = keyring && getSealed(keyring).get(text);
    return known === 'waiting' ? undefined : known;
  });
  return keyring ? sealed.map((change) => addWithheldSecrets(change, keyring)) : sealed;
};

/** Has the keyring seal the other secrets. Gives whether any can be written now. */
export const sealSecrets = async (changes: Change[], keyring?: Keyring): Promise<boolean> => {
  if (!keyring) return false;
  const known = getSealed(keyring);
  let isNews = false;
  await convertChanges(changes, async (text) => {
    if (known.has(text)) return undefined;
    known.set(text, 'waiting');
    const answer = await ask(keyring, 'sealText', text);
    if (answer) known.set(text, answer);
    else known.delete(text);
    isNews ||= !!answer;
    return answer;
  });
  return isNews;
};
