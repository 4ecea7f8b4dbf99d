/*
 * Completes state records for tests from the few fields a test cares about. The caller's fields
 * are spread last, so they win over the defaults, and the merge is shallow: a nested object that
 * is passed replaces the default one whole. A device is a report with connection fields on top,
 * and a report takes its features from the features builder.
 */
import type { Features } from '@orvel/connect';
import type { AppDevice, DeviceReport } from '../state/AppDevice.ts';
import type { Account } from '../state/wallet/Account.ts';
import type { WalletTransaction } from '../state/wallet/WalletTransaction.ts';
import { getAccountKey } from '../utils/account/accountIdentity.ts';

export const createFeatures = (features: Partial<Features> = {}): Features =>
  ({
    major_version: 2,
    minor_version: 5,
    patch_version: 1,
    initialized: true,
    unlocked: true,
    passphrase_protection: false,
    capabilities: ['Capability_Bitcoin', 'Capability_Bitcoin_like'],
    ...features,
  }) as Features;

/** What the core reports of a device that is ready. */
export const createReport = ({
  features,
  ...report
}: Omit<Partial<DeviceReport>, 'features'> & { features?: Partial<Features> } = {}): DeviceReport => ({
  type: 'acquired',
  id: 'A',
  path: '1',
  label: 'Mine',
  mode: 'normal',
  firmware: 'valid',
  status: 'available',
  unavailableCapabilities: {},
  features: createFeatures(features),
  ...report,
});

/**
 * Features passed here replace the defaults whole, while createReport merges them field by field.
 */
export const createDevice = (device: Partial<AppDevice> = {}): AppDevice => ({
  ...createReport(),
  connected: true,
  available: true,
  remember: false,
  useEmptyPassphrase: true,
  buttonRequests: [],
  metadata: { status: 'disabled' },
  ...device,
});

export const createAccount = (account: Partial<Account> = {}): Account => {
  // The key is computed from these three: with only symbol 'eth' given it comes from 'xpub', 'eth'
  // and 'wallet@A:1'. Path and networkType don't follow the symbol, so other coins have to pass
  // their own.
  const { descriptor = 'xpub', symbol = 'btc', deviceState = 'wallet@A:1' } = account;
  return {
    networkType: 'bitcoin',
    deviceState,
    index: 0,
    path: "m/84'/0'/0'",
    descriptor,
    key: getAccountKey(descriptor, symbol, deviceState),
    accountType: 'normal',
    symbol,
    empty: false,
    visible: true,
    balance: '0',
    availableBalance: '0',
    formattedBalance: '0',
    tokens: [],
    history: { total: 0 },
    metadata: { key: descriptor, fileName: '', aesKey: '', outputLabels: {}, addressLabels: {} },
    ...account,
  } as Account;
};

/**
 * Shares descriptor, wallet and symbol with the default account.
 */
export const createTransaction = (transaction: Partial<WalletTransaction> = {}): WalletTransaction => ({
  type: 'recv',
  txid: 'tx',
  descriptor: 'xpub',
  deviceState: 'wallet@A:1',
  symbol: 'btc',
  blockHeight: 700_000,
  blockTime: 1_600_000_000,
  amount: '1',
  fee: '0.0001',
  totalSpent: '1',
  targets: [],
  tokens: [],
  details: { vin: [], vout: [], size: 141, totalInput: '0', totalOutput: '0' },
  ...transaction,
});
