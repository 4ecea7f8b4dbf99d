import { ripemd160 } from '@noble/hashes/legacy.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import { ERRORS } from '../../../constants/index.ts';

const failure = (text: string) => ERRORS.invalidParameter(`Eos serialization error${text}`);

const LETTERS = '.12345abcdefghijklmnopqrstuvwxyz';

/** A name as the chain's number: five bits a letter from the top, and four for the thirteenth. */
export const serializeName = (name: unknown): string => {
  if (typeof name !== 'string') throw failure(`, "${typeof name}" should be a string`);
  const bits = Array.from({ length: 13 }, (_, i) => {
    const value = Math.max(0, LETTERS.indexOf(name[i] ?? '.'));
    return i < 12 ? value.toString(2).padStart(5, '0') : (value & 15).toString(2).padStart(4, '0');
  });
  return BigInt(`0b${bits.join('')}`).toString();
};

/** An amount such as "1.0000 EOS", without its point, and the number of its symbol. */
export const serializeAsset = (asset: unknown) => {
  if (typeof asset !== 'string') {
    throw failure(`. Expected string containing asset, got: ${typeof asset}`);
  }
  const parts = /^(-?\d+)(?:\.(\d*))?(.*)$/s.exec(asset.trim());
  if (!parts) throw failure('. Asset must begin with a number');
  const [, whole = '', fraction = '', code = ''] = parts;
  const bytes = [fraction.length, ...utf8ToBytes(code.trim())].slice(0, 8);
  const symbol = bytes.reduceRight((number, byte) => number * 256n + BigInt(byte & 255), 0n);
  return { amount: whole + fraction, symbol: symbol.toString() };
};

const CHECKSUM = 4;

/** The key's bytes. An authority with a mistyped key would lock the account for good. */
export const serializeKey = (key: unknown): Uint8Array => {
  const [, prefix, digits] = (typeof key === 'string' && /^(EOS|PUB_K1_)(.+)$/.exec(key)) || [];
  if (!digits) throw failure(`. Expected a public key that begins with EOS or PUB_K1_, got: ${key}`);
  try {
    const bytes = base58.decode(digits);
    const publicKey = bytes.slice(0, -CHECKSUM);
    const suffix = utf8ToBytes(prefix === 'EOS' ? '' : 'K1');
    const checksum = ripemd160(concatBytes(publicKey, suffix));
    if (publicKey.length === 33 && bytes.slice(-CHECKSUM).every((byte, i) => byte === checksum[i])) {
      return publicKey;
    }
  } catch {
    // Not even base58.
  }
  throw failure(`. The public key ${key} is mistyped`);
};

/** Seconds since 1970; a time without zone is UTC. */
export const serializeExpiration = (expiration: unknown): number => {
  if (typeof expiration === 'number') return expiration;
  if (typeof expiration !== 'string') throw failure('. Header.expiration should be string or number');
  const time = Date.parse(expiration.endsWith('Z') ? expiration : `${expiration}Z`);
  if (Number.isNaN(time)) throw failure(`. Header.expiration is not a time: ${expiration}`);
  return Math.floor(time / 1000);
};

/** The data of an action that only its contract understands. */
export const serializeData = (data: string) => {
  if (!/^([0-9a-f]{2})*$/i.test(data)) throw failure('. Expected action data in hexadecimal');
  return { data_size: data.length / 2, data_chunk: data };
};
