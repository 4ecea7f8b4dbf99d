/*
 * Derives an AES key and a default IV from a wallet key, the name and the two ask flags, then runs
 * the value through AES-256-CBC.
 */
import { createCipheriv, createDecipheriv, createHmac } from 'node:crypto';
import type { Method } from '../conversation.ts';
import { openWallet } from '../signing/wallet.ts';

const BLOCK = 16;

/** Encrypts or decrypts a value with a key that only this wallet has, as SLIP-0011 says. */
export const cipherKeyValue: Method = async (exchange, request) => {
  const { address_n, key, value, encrypt, ask_on_encrypt, ask_on_decrypt, iv } = request;
  if (value.length % BLOCK !== 0) {
    exchange.fail('Failure_DataError', 'Value length must be a multiple of 16');
  }
  const wallet = await openWallet(exchange);
  if (encrypt ? ask_on_encrypt : ask_on_decrypt) {
    await exchange.confirm('ButtonRequest_Other', encrypt ? 'Encrypt a value?' : 'Decrypt a value?', key);
  }
  // Both flags count in both directions, so decrypting needs the same name and flags as
  // encrypting: name "a" with only ask_on_encrypt gives "aE1D0".
  const purpose = `${key}E${ask_on_encrypt ? 1 : 0}D${ask_on_decrypt ? 1 : 0}`;
  const secret = createHmac('sha512', wallet(address_n).privateKey!).update(purpose).digest();
  // Of the 64 HMAC bytes, 0 to 31 are the key and 32 to 47 the IV, unless the request brings its
  // own.
  const start = iv?.length ? iv : secret.subarray(32, 48);
  const create = encrypt ? createCipheriv : createDecipheriv;
  const cipher = create('aes-256-cbc', secret.subarray(0, 32), start).setAutoPadding(false);
  return {
    type: 'CipheredKeyValue',
    message: { value: Buffer.concat([cipher.update(value), cipher.final()]) },
  };
};
