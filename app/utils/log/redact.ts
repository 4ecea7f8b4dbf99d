import type { AppDevice, DeviceReport } from '../../state/AppDevice.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';

export const REDACTED = '[redacted]';

/** What the core reports of a device, or the record of one of its wallets. */
export type LoggedDevice = DeviceReport & Partial<AppDevice>;

const redactIfSet = (value: unknown) => (value ? REDACTED : undefined);

/** Without what nobody who helps the user needs: keys, the wallet's label, the session, confirmed addresses. */
export const redactDeviceSecrets = (device?: LoggedDevice) =>
  device && {
    ...device,
    beforeBootloader: undefined,
    features: device.features && { ...device.features, session_id: redactIfSet(device.features.session_id) },
    buttonRequests: device.buttonRequests?.map(({ code, data }) => ({ code, data: redactIfSet(data) })),
    metadata:
      device.metadata?.status === 'enabled'
        ? {
            status: device.metadata.status,
            key: REDACTED,
            aesKey: REDACTED,
            fileName: REDACTED,
            walletLabel: redactIfSet(device.metadata.walletLabel),
          }
        : device.metadata,
  };

export const redactDevice = (device?: LoggedDevice) => {
  const safe = redactDeviceSecrets(device);
  return (
    safe && {
      ...safe,
      id: REDACTED,
      state: REDACTED,
      firmwareRelease: REDACTED,
      label: redactIfSet(safe.label),
      features: safe.features && {
        ...safe.features,
        device_id: REDACTED,
        label: redactIfSet(safe.features.label),
      },
    }
  );
};

export const redactAccount = (account?: Partial<Account>) =>
  account && {
    ...account,
    descriptor: REDACTED,
    deviceState: REDACTED,
    addresses: REDACTED,
    balance: REDACTED,
    availableBalance: REDACTED,
    formattedBalance: REDACTED,
    history: REDACTED,
    utxo: REDACTED,
    metadata: REDACTED,
    key: REDACTED,
    tokens: account.tokens?.map((token) => ({ ...token, address: REDACTED, balance: REDACTED })),
  };

/** What follows the path of a page's or a server's address: amounts, accounts, tokens. */
const PARAMETERS = /[?#](?<=[:/][^\s?#]*.)\S*/g;

/** Addresses, keys, transaction ids and device ids are long runs of letters and digits, unlike words. */
export const redactText = (text: string): string =>
  text.replace(PARAMETERS, '').replace(/[a-z\d]{24,}/gi, (run) => (/\d/.test(run) ? REDACTED : run));

export const redactDiscovery = (record?: Partial<DiscoveryRecord>) =>
  record && {
    ...record,
    deviceState: REDACTED,
    running: undefined,
    // A backend's complaint may quote the account that it was asked for.
    error: record.error && redactText(record.error),
    failed: record.failed?.map((account) => ({ ...account, error: redactText(account.error) })),
  };
