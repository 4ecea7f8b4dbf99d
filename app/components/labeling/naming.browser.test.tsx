/*
 * Checks the whole chain from an address to the name on screen, with two wallets on one device and
 * a third on another. The first device is the selected one in each case.
 */
import { expect, test } from 'vitest';
import { createAccount, createDevice } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { AddressLabeling } from './AddressLabeling.tsx';

/**
 * The first two share a device and differ by wallet, so a name from the second carries no device
 * label. The third has a different id and brings its label "Spare" along.
 */
const devices = [
  createDevice({ state: 'wallet@A:1' }),
  createDevice({ state: 'hidden@A:2', instance: 2, useEmptyPassphrase: false, walletNumber: 1 }),
  createDevice({ state: 'wallet@B:1', id: 'B', path: '2', label: 'Spare' }),
];
/**
 * A change address must be found as well as the descriptors.
 */
const change = [{ address: 'change', path: '', transfers: 0, balance: '0', sent: '0', received: '0' }];
const accounts = [
  createAccount({ index: 1, addresses: { used: [], unused: [], change } }),
  createAccount({ descriptor: 'named', metadata: { ...createAccount().metadata, accountLabel: 'Savings' } }),
  createAccount({ descriptor: 'hidden', deviceState: 'hidden@A:2' }),
  createAccount({ descriptor: 'spare', deviceState: 'wallet@B:1', symbol: 'ltc' }),
];

// Index 1 reads as "#2", since names count from 1. The address "foreign" belongs to no account: it
// is shown as it is, or as nothing when only known ones are wanted.
test.each([
  ['change', true, 'Bitcoin #2'],
  ['named', true, 'Savings'],
  ['hidden', true, 'Hidden wallet #1 Bitcoin #1'],
  ['spare', true, 'Spare Standard wallet Litecoin #1'],
  ['foreign', true, ''],
  ['foreign', false, 'foreign'],
])('the address "%s", known only: %s, is named "%s"', async (address, knownOnly, name) => {
  const { container } = await renderScreen(<AddressLabeling address={address} knownOnly={knownOnly} />, {
    devices,
    orvel: { device: devices[0] },
    wallet: { accounts },
  });
  expect(container.textContent).toBe(name);
});
