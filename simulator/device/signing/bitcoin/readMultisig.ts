/*
 * Turns the multisig record of a message into the threshold and the derived public keys from which
 * scripts are built. The keys keep the host's order, because the script and its hash depend on it.
 */
import { HDKey } from '@scure/bip32';
import type { Conversation, DeviceMessage } from '../../conversation.ts';
import { equal } from '../bytes.ts';
import type { Multisig } from './script.ts';

type Fields = DeviceMessage['message'];

const publicNode = (node: Fields, path: number[]): Uint8Array => {
  const start = new HDKey({
    publicKey: node.public_key,
    chainCode: node.chain_code,
    depth: node.depth,
    index: node.child_num,
    parentFingerprint: node.fingerprint,
  });
  // Only public keys are known here, so each level must be unhardened; HDKey throws on a hardened
  // one. An empty path yields the key of the node itself.
  return path.reduce((parent, level) => parent.deriveChild(level), start).publicKey!;
};

/** The keys of a multisig record, which must hold our own. */
export const readMultisig = (
  device: Conversation,
  record: Fields | null | undefined,
  ownKey: Uint8Array,
): Multisig | undefined => {
  if (!record) return undefined;
  // A record comes in one of two shapes: nodes that share a single path, or pubkeys that each
  // bring their own.
  const publicKeys: Uint8Array[] = record.nodes?.length
    ? record.nodes.map((node: Fields) => publicNode(node, record.address_n ?? []))
    : (record.pubkeys ?? []).map((key: Fields) => publicNode(key.node, key.address_n ?? []));
  // 2 of 3 passes, while 3 of 2 fails. An empty list fails for every number m, which is then
  // either below 1 or above 0.
  if (publicKeys.length > 15 || record.m < 1 || record.m > publicKeys.length) {
    return device.fail('Failure_DataError', 'Invalid multisig parameters');
  }
  if (!publicKeys.some((key) => equal(key, ownKey))) {
    return device.fail('Failure_DataError', 'Pubkey not found in multisig script');
  }
  return { m: record.m, publicKeys };
};
