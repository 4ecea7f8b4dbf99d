/*
 * Reads what a signing request says about how coins are locked. scriptKind turns the name of a
 * script type into one of the kinds that the rest of the signing code uses, and readMultisig
 * derives the public keys of a multisig record. Both answer bad input through device.fail.
 */
import { HDKey } from '@scure/bip32';
import type { Conversation, DeviceMessage } from '../../conversation.ts';
import { isAtLeast } from '../../isAtLeast.ts';
import { equal } from '../bytes.ts';
import type { Coin } from './coins.ts';
import type { Multisig, ScriptKind } from './script.ts';

type Fields = DeviceMessage['message'];

/**
 * Multisig on its own counts as legacy; the record with the keys comes separately.
 */
const inputKinds: Record<string, ScriptKind> = {
  SPENDADDRESS: 'legacy',
  SPENDMULTISIG: 'legacy',
  SPENDWITNESS: 'native',
  SPENDP2SHWITNESS: 'nested',
  SPENDTAPROOT: 'taproot',
};

const outputKinds: Record<string, ScriptKind> = {
  PAYTOADDRESS: 'legacy',
  PAYTOMULTISIG: 'legacy',
  PAYTOWITNESS: 'native',
  PAYTOP2SHWITNESS: 'nested',
  PAYTOTAPROOT: 'taproot',
};

/** How coins under an input or output script type are locked; the device refuses what the coin doesn't have. */
export const scriptKind = (device: Conversation, coin: Coin, scriptType?: string | null): ScriptKind => {
  // Inputs and outputs share one lookup, so a name from either table is accepted for both. A
  // missing type means legacy.
  const type = scriptType ?? 'SPENDADDRESS';
  const kind = inputKinds[type] ?? outputKinds[type];
  // Legacy is open to every coin, native and nested need xpubNative, and taproot needs both the
  // coin's support and recent firmware. An unknown name has no kind and is refused.
  const known =
    kind === 'taproot'
      ? coin.taproot && isAtLeast(device.firmware, [1, 10, 4], [2, 4, 3])
      : kind === 'legacy' || (kind && coin.xpubNative);
  return known ? kind! : device.fail('Failure_DataError', `Invalid script type: ${type}`);
};

/**
 * Derives from the public key and chain code alone, so the path can't hold hardened levels: the
 * library throws on them. An empty path gives the node's own key.
 */
const publicNode = (node: Fields, path: number[]): Uint8Array => {
  const start = new HDKey({
    publicKey: node.public_key,
    chainCode: node.chain_code,
    depth: node.depth,
    index: node.child_num,
    parentFingerprint: node.fingerprint,
  });
  return path.reduce((parent, level) => parent.deriveChild(level), start).publicKey!;
};

/** The keys of a multisig record, which must hold our own. */
export const readMultisig = (
  device: Conversation,
  record: Fields | null | undefined,
  ownKey: Uint8Array,
): Multisig | undefined => {
  if (!record) return undefined;
  // Nodes share the record's single path, while each entry of pubkeys brings its own. Nodes win if
  // both are given, and the order of the keys is kept.
  const publicKeys: Uint8Array[] = record.nodes?.length
    ? record.nodes.map((node: Fields) => publicNode(node, record.address_n ?? []))
    : (record.pubkeys ?? []).map((key: Fields) => publicNode(key.node, key.address_n ?? []));
  // At most 15 keys, and 1 <= m <= their number. An empty list is refused as well, since no m fits
  // it.
  if (publicKeys.length > 15 || record.m < 1 || record.m > publicKeys.length) {
    return device.fail('Failure_DataError', 'Invalid multisig parameters');
  }
  if (!publicKeys.some((key) => equal(key, ownKey))) {
    return device.fail('Failure_DataError', 'Pubkey not found in multisig script');
  }
  return { m: record.m, publicKeys };
};
