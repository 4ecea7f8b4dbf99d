/*
 * Compares account keys with published ones. The script type picks the prefix, zpub or xpub, while
 * the root fingerprint is the same for both paths because it depends on the seed alone.
 */
import { expect, it } from 'vitest';
import { path, testDevice } from '../testDevice.ts';

it.each([
  [
    "m/84'/0'/0'",
    'SPENDWITNESS',
    'zpub6rFR7y4Q2AijBEqTUquhVz398htDFrtymD9xYYfG1m4wAcvPhXNfE3EfH1r1ADqtfSdVCToUG868RvUUkgDKf31mGDtKsAYz2oz2AGutZYs',
  ],
  [
    "m/86'/0'/0'",
    'SPENDTAPROOT',
    'xpub6BgBgsespWvERF3LHQu6CnqdvfEvtMcQjYrcRzx53QJjSxarj2afYWcLteoGVky7D3UKDP9QyrLprQ3VCECoY49yfdDEHGCtMMj92pReUsQ',
  ],
])('gives the published extended key of %s', async (text, script_type, xpub) => {
  const message = await testDevice().call('GetPublicKey', { address_n: path(text), script_type });
  expect(message).toMatchObject({ xpub, root_fingerprint: 0x73c5da0a });
});
