/*
 * Checks the digest that signatureHash makes for a version 4 Zcash transaction against a real
 * signature. The transaction and the output it spends are written out by hand, hashed, and the
 * public key must accept the signature over the result. One wrong byte in the layout gives another
 * digest, and verification fails.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { hexToBytes } from '@noble/hashes/utils.js';
import { expect, it } from 'vitest';
import { testDevice } from '../testDevice.ts';
import { findCoin } from './coins.ts';
import { payToKeyHash } from './script.ts';
import { signatureHash } from './signatureHash.ts';

// A signed transaction published with ZIP243, of the time when the branch id was 0x76b809bb.
it('hashes a Zcash transaction as its signature wants it', () => {
  const publicKey = hexToBytes('0365ffea3efa3908918a8b8627724af852fc9b86d7375b103ab0543cf418bcaa7f');
  const signature = hexToBytes(
    '3045022100a61e5d557568c2ddc1d9b03a7173c6ce7c996c4daecab007ac8f34bee01e6b9702204d38fdc0bcf2728a69fde78462a10fb45a9baa27873e6a5fc45fb5c76764202a',
  );
  const pay = (hash: string, amount: bigint) => ({ amount, script: payToKeyHash(hexToBytes(hash)) });
  // The digest doesn't read extraData: zcashHash writes the empty shielded parts itself, so these
  // bytes only complete the type.
  const tx = {
    version: 4,
    versionGroupId: 0x892f2085,
    branchId: 0x76b809bb,
    lockTime: 0x0004b029,
    expiry: 0x0004b048,
    inputs: [
      {
        hash: hexToBytes('a8c685478265f4c14dada651969c45a65e1aeb8cd6791f2f5bb6a1d9952104d9'),
        index: 1,
        script: new Uint8Array(),
        sequence: 0xfffffffe,
      },
    ],
    outputs: [
      pay('8132712c3ff19f3a151234616777420a6d7ef226', 40_000_000n),
      pay('5453e4698f02a38abdaa521cd1ff2dee6fac1871', 9_999_755n),
    ],
    extraData: new Uint8Array(11),
  };
  const spent = pay('507173527b4c3318a2aecd793bf1cfed705950cf', 50_000_000n);
  const zcash = findCoin(testDevice().device, 'Zcash');
  const hash = signatureHash(zcash, {
    tx,
    spent: [spent],
    index: 0,
    kind: 'legacy',
    scriptCode: spent.script,
  });
  // The hash is already the digest to be signed, so prehash is off; otherwise the library would
  // hash it again with SHA-256.
  expect(secp256k1.verify(signature, hash, publicKey, { prehash: false, format: 'der' })).toBe(true);
});
