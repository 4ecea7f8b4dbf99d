/*
 * Checks message signing from both sides: bitcore-lib verifies a legacy signature, and the
 * simulator verifies its own for several address kinds and turns down a changed message.
 */
import { base64 } from '@scure/base';
import bitcore from 'bitcore-lib';
import { expect, it } from 'vitest';
import { path, testDevice } from '../testDevice.ts';

/**
 * Not plain ASCII on purpose: five characters make seven bytes in UTF-8, so counting characters
 * for the length would break the hash.
 */
const message = new TextEncoder().encode('Grüße');

it('signs a message that another library verifies', async () => {
  const { address, signature } = await testDevice().call('SignMessage', {
    address_n: path("m/44'/0'/0'/0/0"),
    message,
  });
  expect(new bitcore.Message('Grüße').verify(address, base64.encode(signature))).toBe(true);
});

// The last two rows differ in no_script_type alone, and both signatures have to verify.
it.each([
  ["m/44'/0'/0'/0/0", 'SPENDADDRESS', false],
  ["m/49'/0'/0'/0/0", 'SPENDP2SHWITNESS', false],
  ["m/84'/0'/0'/0/0", 'SPENDWITNESS', false],
  ["m/84'/0'/0'/0/0", 'SPENDWITNESS', true],
])('verifies its own signature by %s, and no other', async (text, script_type, no_script_type) => {
  const { call } = testDevice();
  const request = { address_n: path(text), script_type, no_script_type, message };
  const signed = await call('SignMessage', request);
  expect(await call('VerifyMessage', { ...signed, message })).toEqual({ message: 'Message verified' });
  const other = { ...signed, message: new TextEncoder().encode('Grüsse') };
  await expect(call('VerifyMessage', other)).rejects.toThrow('Invalid signature');
});
