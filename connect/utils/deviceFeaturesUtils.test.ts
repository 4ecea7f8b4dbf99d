/*
 * Checks which capabilities a device is credited with, why a coin or capability is unavailable on
 * it, and how its firmware revision is read. The tables build small device and coin records by
 * hand, so each reason can be traced from the versions in its row.
 */
import { expect, test } from 'vitest';
import { getUnavailableCapabilities, parseCapabilities, parseRevision } from './deviceFeaturesUtils.ts';

// Numbers become names in the order given, and 99 is dropped because it has no name. An empty list
// counts as silence, just like a missing one, and gets the defaults of the model.
test.each([
  [
    'its own, without those that have no name',
    { major_version: 2, capabilities: [2, 1, 99] },
    'Bitcoin_like Bitcoin',
  ],
  ['none without firmware', { major_version: 2, firmware_present: false, capabilities: [1] }, ''],
  [
    'the first model says nothing',
    { major_version: 1 },
    'Bitcoin Bitcoin_like Crypto Ethereum NEM Stellar U2F',
  ],
  [
    'a later model says nothing',
    { major_version: 2, capabilities: [] },
    'Bitcoin Bitcoin_like Binance Cardano Crypto EOS Ethereum Monero NEM Ripple Stellar Tezos U2F',
  ],
])('capabilities: %s', (_, features, names) => {
  expect(
    parseCapabilities(features)
      .map((name) => name.replace('Capability_', ''))
      .join(' '),
  ).toBe(names);
});

test('capabilities of no device', () => {
  expect(parseCapabilities()).toEqual([]);
});

const coin = (type: string, name: string, shortcut: string, brenik2: string | false = '2.0.0') => ({
  type,
  name,
  shortcut,
  support: { brenik1: '1.5.2', brenik2 },
});

const features = (
  version: string,
  capabilities: string[] | null = ['Capability_Bitcoin', 'Capability_Ethereum'],
) => {
  const [major_version = 0, minor_version = 0, patch_version = 0] = version.split('.').map(Number);
  return { major_version, minor_version, patch_version, capabilities };
};

test('coins are unavailable for the first reason that applies', () => {
  const coins = [
    coin('bitcoin', 'Bitcoin', 'BTC'),
    coin('bitcoin', 'Litecoin', 'LTC'),
    coin('ethereum', 'Ethereum', 'ETH', '2.4.3'),
    coin('misc', 'Ripple', 'XRP'),
    coin('misc', 'Tezos', 'XTZ', false),
  ];
  // Litecoin needs Bitcoin_like, which the device lacks. Ethereum passes that check but asks for
  // 2.4.3 on a 2.4.2 device. Tezos has `false` for this model, which is reported before its
  // missing capability. Bitcoin passes all checks and is left out.
  expect(getUnavailableCapabilities(features('2.4.2'), coins, [])).toEqual({
    ltc: 'no-capability',
    eth: 'update-required',
    xrp: 'no-capability',
    xtz: 'no-support',
  });
  expect(getUnavailableCapabilities(features('1.5.0'), coins, [])).toMatchObject({ btc: 'update-required' });
  // The first firmware that knows the coin is itself enough, so 1.5.2 meets 1.5.2.
  expect(getUnavailableCapabilities(features('1.5.2'), coins, [])).not.toHaveProperty('btc');
  expect(getUnavailableCapabilities(features('2.4.2', null), coins, [])).toEqual({});
});

test.each([
  ['btc', coin('bitcoin', 'Testnet', 'TEST'), 'Capability_Bitcoin'],
  ['bnb', coin('misc', 'Binance Chain', 'BNB'), 'Capability_Binance'],
  ['txrp', coin('misc', 'Ripple Testnet', 'tXRP'), 'Capability_Ripple'],
  ['xem', coin('nem', 'NEM', 'XEM'), 'Capability_NEM'],
  ['ada', coin('misc', 'Cardano', 'ADA'), 'Capability_Cardano'],
])('%s needs its own capability', (_, needing, capability) => {
  expect(getUnavailableCapabilities(features('2.4.2', [capability]), [needing], [])).toEqual({});
  expect(Object.values(getUnavailableCapabilities(features('2.4.2', []), [needing], []))).toEqual([
    'no-capability',
  ]);
});

// The first element of a bound is for model 1 and the second for model 2. A minimum of "0" rules
// the model out, while a maximum of "0" leaves it unbounded.
test.each([
  ['2.4.2', { min: ['1.10.4', '2.4.3'] }, 'update-required'],
  ['2.4.3', { min: ['1.10.4', '2.4.3'] }, undefined],
  ['1.10.4', { min: ['0', '2.4.3'] }, 'no-support'],
  ['2.4.3', { max: ['0', '2.4.0'] }, 'brenik-connect-outdated'],
  ['1.10.4', { max: ['0', '2.4.0'] }, undefined],
])('firmware %s under the rule %o', (version, rule, reason) => {
  const rules = [
    { capabilities: ['taproot'], ...rule },
    { methods: ['getAddress'], min: ['0', '0'] },
  ];
  expect(getUnavailableCapabilities(features(version), [], rules).taproot).toBe(reason);
});

const commit = '4f2a8b10c3d5';
// The hash turned into hex of its characters has digits alone and is decoded back. "3031327a"
// contains a letter, so it is returned without decoding. "303" has an odd length, which makes
// decoding throw, and it comes back unchanged.
test.each([
  ['as bytes', commit, commit],
  ['as text', Buffer.from(commit).toString('hex'), commit],
  ['as digits that spell no hash', '3031327a', '3031327a'],
  ['as digits of half a byte', '303', '303'],
  ['not at all', '', undefined],
  ['as null', null, undefined],
])('a revision %s', (_, revision, result) => {
  expect(parseRevision({ revision })).toBe(result);
});
