/*
 * Checks the checksum case of address letters and the network name put into a label. Each case
 * gives just the coin fields it needs, and a cast makes that partial record pass for a full one.
 */
import { expect, it } from 'vitest';
import type { CoinInfo } from '../data/index.ts';
import { getNetworkLabel, toChecksumAddress } from './ethereumUtils.ts';

const coin = (fields: object) => fields as CoinInfo.EthereumCoinInfo;

// The third address already has its prefix, so it must come back in lower case although its digits
// equal the first one's.
it.each([
  ['5aaeb6053f3e94c9b9a09f33669435e7ef1beaed', {}, '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed'],
  // From RSKIP-60, which mixes the chain's id in.
  [
    '5aaeb6053f3e94c9b9a09f33669435e7ef1beaed',
    { rskip60: true, chainId: 30 },
    '0x5aaEB6053f3e94c9b9a09f33669435E7ef1bEAeD',
  ],
  ['0x5aaeb6053f3e94c9b9a09f33669435e7ef1beaed', {}, '0x5aaeb6053f3e94c9b9a09f33669435e7ef1beaed'],
])('writes the checksum of %s %o', (address, fields, expected) => {
  expect(toChecksumAddress(address, coin(fields))).toBe(expected);
});

// Without a coin the marker turns into empty text, which leaves two spaces.
it.each([
  [coin({ name: 'Ethereum Classic' }), 'Export Ethereum Classic address'],
  [coin({ name: 'Ethereum Testnet Ropsten' }), 'Export Testnet address'],
  [undefined, 'Export  address'],
])('names the network', (network, text) => {
  expect(getNetworkLabel('Export #NETWORK address', network)).toBe(text);
});
