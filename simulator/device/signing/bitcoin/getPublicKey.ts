/*
 * Answers a request for an extended public key, both as separate node fields and as one
 * base58check string. The script type chooses the version bytes, and with them the prefix a reader
 * sees, unless the request asks for the plain one.
 */
import { concatBytes } from '@noble/hashes/utils.js';
import type { Method } from '../../conversation.ts';
import { publicNode } from '../publicNode.ts';
import { openWallet, pathText } from '../wallet.ts';
import { base58check, type Coin, findCoin, keyHash } from './coins.ts';
import type { ScriptKind } from './script.ts';
import { scriptKind } from './scriptKind.ts';

/**
 * Each element keeps its lowest eight bits, so 0x0488b21e becomes 04, 88, b2, 1e.
 */
const bigEndian = (value: number) => Uint8Array.of(value >>> 24, value >>> 16, value >>> 8, value);

const keyVersion = (coin: Coin, kind: ScriptKind): number => {
  const versions = {
    legacy: coin.xpub,
    taproot: coin.xpub,
    nested: coin.xpubNested,
    native: coin.xpubNative,
  };
  // Covers a coin that defines no version of its own for nested or native keys.
  return versions[kind] ?? coin.xpub;
};

export const getPublicKey: Method = async (device, request) => {
  const coin = findCoin(device, request.coin_name);
  const kind = scriptKind(device, coin, request.script_type);
  const path: number[] = request.address_n ?? [];
  const wallet = await openWallet(device);
  // The first four bytes of the key's hash, read as a big-endian number; an empty path gives the
  // root's.
  const fingerprint = (of: readonly number[]) =>
    Buffer.from(keyHash(coin, wallet(of).publicKey!)).readUInt32BE(0);
  const node = {
    ...publicNode(wallet(path)),
    fingerprint: path.length ? fingerprint(path.slice(0, -1)) : 0,
  };
  // The order and widths are those of BIP 32: 4 + 1 + 4 + 4 + 32 + 33 = 78 bytes before the
  // checksum.
  const xpub = base58check(coin).encode(
    concatBytes(
      bigEndian(request.ignore_xpub_magic ? coin.xpub : keyVersion(coin, kind)),
      Uint8Array.of(node.depth),
      bigEndian(node.fingerprint),
      bigEndian(node.child_num),
      node.chain_code,
      node.public_key,
    ),
  );
  if (request.show_display) {
    await device.confirm('ButtonRequest_PublicKey', `${coin.name} public key`, xpub, pathText(path));
  }
  return { type: 'PublicKey', message: { node, xpub, root_fingerprint: fingerprint([]) } };
};
