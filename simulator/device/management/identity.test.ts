/*
 * Checks value ciphering, random numbers and identity logins by sending requests through one host,
 * started once with fixed words, so the tests share its state. The login signature is verified
 * with node:crypto and a curve library, independently of the code that made it.
 */
import { createHash, createPublicKey, verify } from 'node:crypto';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startHost, words } from '../testHost.ts';

let host: Awaited<ReturnType<typeof startHost>>;
beforeAll(async () => {
  host = await startHost({ seed: words });
});
afterAll(() => host.stop());

test('ciphers a value with a key of the wallet, the name and what it asks', async () => {
  const request = {
    address_n: [0x80000000 + 10015, 0x80000000],
    key: 'Enable labeling?',
    ask_on_encrypt: true,
  };
  // These 32 bytes are two AES blocks and pass the length check; the last expectation drops one
  // byte, and 31 must fail.
  const value = Buffer.from('a message of exactly 32 letters.');
  // The fields are spread last, so a test can override the value, the direction or a flag.
  const cipher = async (fields: object) =>
    (await host.run('CipherKeyValue', { ...request, value, encrypt: true, ...fields }, { press: true }))
      .message.value;

  const secret = await cipher({});
  expect(await cipher({ value: secret, encrypt: false })).toEqual(value);
  expect(await cipher({ key: 'Enable labelling?' })).not.toEqual(secret);
  // Nothing is asked for decrypting here, yet the flag turns D0 into D1 in the derivation and so
  // changes the key.
  expect(await cipher({ ask_on_decrypt: true })).not.toEqual(secret);
  expect((await host.call('CipherKeyValue', { ...request, value: value.subarray(1) })).type).toBe('Failure');
});

test('gives random numbers to a host that its person trusts', async () => {
  const ask = () => host.run('GetEntropy', { size: 16 }, { press: true });
  const { entropy } = (await ask()).message;
  expect(entropy).toHaveLength(16);
  expect((await ask()).message.entropy).not.toEqual(entropy);
});

test('signs a login with a key of its own for each identity', async () => {
  const sha256 = (data: Uint8Array) => createHash('sha256').update(data).digest();
  const login = async (identity: object) =>
    (
      await host.run(
        'SignIdentity',
        { identity, challenge_hidden: Buffer.from('hidden'), challenge_visual: 'visual' },
        { press: true },
      )
    ).message;

  // The example of SLIP-0013, https://satoshi@bitcoin.org/login, and the path that it gives.
  const path = [2147483661, 2637750992, 2845082444, 3761103859, 4005495825];
  const identity = { proto: 'https', user: 'satoshi', host: 'bitcoin.org', path: '/login' };
  const { public_key, signature } = await login(identity);
  // Reading the key at the documented path must give the login's key, which proves how the
  // identity was turned into a path.
  expect((await host.call('GetPublicKey', { address_n: path })).message.node.public_key).toEqual(public_key);

  // Two SHA-256 digests make 64 bytes, which is the length byte \x40 in the signed text below.
  const challenge = Buffer.concat([sha256(Buffer.from('hidden')), sha256(Buffer.from('visual'))]);
  const signed = Buffer.concat([Buffer.from('\x18Bitcoin Signed Message:\n\x40'), challenge]);
  // The uncompressed form is one prefix byte, then 32 bytes of x and 32 of y, which the JWK needs
  // separately.
  const point = secp256k1.Point.fromBytes(public_key).toBytes(false);
  const [x, y] = [point.subarray(1, 33), point.subarray(33)].map((part) =>
    Buffer.from(part).toString('base64url'),
  );
  const key = createPublicKey({ key: { kty: 'EC', crv: 'secp256k1', x: x!, y: y! }, format: 'jwk' });
  // verify hashes its input once more, so passing a digest checks a double SHA-256. The
  // signature's first byte is dropped because ieee-p1363 takes only r and s.
  expect(
    verify('sha256', sha256(signed), { key, dsaEncoding: 'ieee-p1363' }, Buffer.from(signature).subarray(1)),
  ).toBe(true);
  expect((await login({ ...identity, user: 'hal' })).public_key).not.toEqual(public_key);
});
