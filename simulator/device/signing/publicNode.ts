import type { HDKey } from '@scure/bip32';

/** A node as the protocol carries it, without its private key. */
export const publicNode = (node: HDKey) => ({
  depth: node.depth,
  fingerprint: node.parentFingerprint,
  child_num: node.index,
  chain_code: node.chainCode!,
  public_key: node.publicKey!,
});
