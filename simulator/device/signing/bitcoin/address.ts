/*
 * Translates between output scripts and address texts, in both directions and for every coin of
 * the table. The coin decides the form: cash address, base58 with version bytes, or bech32 for
 * witness programs. Decoding tries these forms in turn and gives undefined when none fits.
 */
import { concatBytes } from '@noble/hashes/utils.js';
import { bech32, bech32m } from '@scure/base';
import { equal } from '../bytes.ts';
import { decodeCashAddress, encodeCashAddress } from './cashAddress.ts';
import { base58check, type Coin } from './coins.ts';
import { payToKeyHash, payToScriptHash, payToWitness } from './script.ts';

/**
 * 0x1cb8 becomes the bytes 1c b8, and 5 becomes 05.
 */
const versionBytes = (version: number): Uint8Array =>
  version > 0xff ? Uint8Array.of(version >> 8, version & 0xff) : Uint8Array.of(version);

/** The address of an output script, for the forms that have one. */
export const encodeAddress = (coin: Coin, script: Uint8Array): string => {
  // 0x76 opens a script that pays to a key's hash, with the hash in bytes 3 to 22; 0xa9 opens one
  // that pays to a script's hash, one byte earlier.
  const toKey = script[0] === 0x76;
  if (toKey || script[0] === 0xa9) {
    const hash = toKey ? script.slice(3, 23) : script.slice(2, 22);
    return coin.cashAddress
      ? encodeCashAddress(coin.cashAddress, toKey ? 0 : 1, hash)
      : base58check(coin).encode(concatBytes(versionBytes(toKey ? coin.pubKeyHash : coin.scriptHash), hash));
  }
  // Witness version 1 is stored as 0x51, so 0x50 is taken off; version 0 is a plain 0 and stays.
  const version = script[0] && script[0] - 0x50;
  const words = [version ?? 0, ...bech32.toWords(script.slice(2))];
  return (version ? bech32m : bech32).encode(coin.bech32!, words);
};

const decodeWitness = (coin: Coin, address: string): Uint8Array | undefined => {
  for (const codec of [bech32, bech32m]) {
    const { prefix, words } = codec.decodeUnsafe(address) ?? {};
    if (!words || prefix !== coin.bech32) continue;
    const [version = 0, ...program] = words;
    // Version 0 belongs to bech32 and later versions to bech32m; a mismatched pair is passed over.
    if ((version === 0) === (codec === bech32)) return payToWitness(version, codec.fromWords(program));
  }
  return undefined;
};

const decodeBase58 = (coin: Coin, address: string): Uint8Array | undefined => {
  const bytes = base58check(coin).decode(address);
  // Whatever precedes the last 20 bytes must equal the version, so a payload of another length
  // fails too.
  const isVersion = (version: number) => equal(bytes.slice(0, -20), versionBytes(version));
  if (isVersion(coin.pubKeyHash)) return payToKeyHash(bytes.slice(-20));
  return isVersion(coin.scriptHash) ? payToScriptHash(bytes.slice(-20)) : undefined;
};

/** The output script that pays to an address; none for a text that is no address of the coin. */
export const decodeAddress = (coin: Coin, address: string): Uint8Array | undefined => {
  try {
    const cash = coin.cashAddress ? decodeCashAddress(coin.cashAddress, address) : undefined;
    if (cash) return cash.type === 0 ? payToKeyHash(cash.hash) : payToScriptHash(cash.hash);
    // Reached by cash address coins as well, so their base58 addresses are still accepted. Base58
    // decoding throws on a bad checksum, which the catch turns into undefined.
    return decodeWitness(coin, address) ?? decodeBase58(coin, address);
  } catch {
    return undefined;
  }
};
