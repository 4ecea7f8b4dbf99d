import { expect, test } from 'vitest';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { isDerivedAddress } from './isDerivedAddress.ts';

// The accounts of "abandon abandon … about", with their first addresses.
test.each<[string, NetworkSymbol, string, string, string]>([
  [
    'legacy',
    'btc',
    "m/44'/0'/0'",
    'xpub6BosfCnifzxcFwrSzQiqu2DBVTshkCXacvNsWGYJVVhhawA7d4R5WSWGFNbi8Aw6ZRc1brxMyWMzG3DSSSSoekkudhUd9yLb6qx39T9nMdj',
    '1LqBGSKuX5yYUonjxT5qGfpUsXKYYWeabA',
  ],
  [
    'nested segwit',
    'btc',
    "m/49'/0'/0'",
    'ypub6Ww3ibxVfGzLrAH1PNcjyAWenMTbbAosGNB6VvmSEgytSER9azLDWCxoJwW7Ke7icmizBMXrzBx9979FfaHxHcrArf3zbeJJJUZPf663zsP',
    '37VucYSaXLCAsxYyAPfbSi9eh4iEcbShgf',
  ],
  [
    'segwit',
    'btc',
    "m/84'/0'/0'",
    'zpub6rFR7y4Q2AijBEqTUquhVz398htDFrtymD9xYYfG1m4wAcvPhXNfE3EfH1r1ADqtfSdVCToUG868RvUUkgDKf31mGDtKsAYz2oz2AGutZYs',
    'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu',
  ],
  [
    'taproot',
    'btc',
    "m/86'/0'/0'",
    "tr([5c9e228d/86'/0'/0']xpub6BgBgsespWvERF3LHQu6CnqdvfEvtMcQjYrcRzx53QJjSxarj2afYWcLteoGVky7D3UKDP9QyrLprQ3VCECoY49yfdDEHGCtMMj92pReUsQ/<0;1>/*)",
    'bc1p5cyxnuxmeuwuvkwfem96lqzszd02n6xdcjrs20cac6yqjjwudpxqkedrcr',
  ],
  [
    'Bitcoin Cash',
    'bch',
    "m/44'/145'/0'",
    'xpub6ByHsPNSQXTWZ7PLESMY2FufyYWtLXagSUpMQq7Un96SiThZH2iJB1X7pwviH1WtKVeDP6K8d6xxFzzoaFzF3s8BKCZx8oEDdDkNnp4owAZ',
    'bitcoincash:qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6',
  ],
])('a %s address is known by its path alone', (_, symbol, path, descriptor, address) => {
  const account = { symbol, path, descriptor };
  const isOwn = (steps: string, claimed = address) =>
    isDerivedAddress(account, { address: claimed, path: steps });
  expect(isOwn(`${path}/0/0`)).toBe(true);
  expect([`${path}/0/1`, `${path}/1/0`, "m/84'/0'/7'/0/0", ''].map((other) => isOwn(other))).toEqual(
    Array(4).fill(false),
  );
  expect(isOwn(`${path}/0/0`, 'nonsense')).toBe(false);
});
