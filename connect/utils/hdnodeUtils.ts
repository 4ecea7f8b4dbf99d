import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { bip32, type Network, networks } from '@orvel/utxo';
import { ERRORS } from '../constants/index.ts';

export interface HDNodeType {
  depth: number;
  fingerprint: number;
  child_num: number;
  chain_code: string;
  public_key: string;
}

/** The device's reply to a request for a public key: the same key in two forms. */
export interface PublicKey {
  node: HDNodeType;
  xpub: string;
}

/** Reads an extended key of one network and writes it as one of the target. */
export const convertXpub = (xpub: string, network: Network, target?: Network): string => {
  const node = bip32.fromBase58(xpub, network);
  if (target) node.network = target;
  return node.toBase58();
};

export const convertBitcoinXpub = (xpub: string, network: Network): string =>
  network.bip32.public === networks.bitcoin.bip32.public
    ? xpub
    : convertXpub(xpub, networks.bitcoin, network);

/** Both forms of the key must say the same, else it was damaged or changed on its way. */
const pubKey2bjsNode = ({ node, xpub }: PublicKey, network: Network) => {
  const key = bip32.fromPublicKey(hexToBytes(node.public_key), hexToBytes(node.chain_code), network);
  key.depth = node.depth;
  key.index = node.child_num;
  key.parentFingerprint = node.fingerprint;

  const built = key.toBase58();
  const received = convertXpub(xpub, network);
  if (built !== received) {
    throw ERRORS.TypedError(
      'Runtime',
      `pubKey2bjsNode: Invalid public key transmission detected. Key: ${built}, Received: ${received}`,
    );
  }
  return key;
};

/** Checks that the second key is the child of the first, as derived here, and gives the first. */
export const xpubDerive = <Reply extends PublicKey>(
  parent: Reply,
  child: PublicKey,
  index: number,
  network: Network = networks.bitcoin,
): Reply => {
  const derived = pubKey2bjsNode(parent, network).derive(index).toBase58();
  const received = pubKey2bjsNode(child, network).toBase58();
  if (derived !== received) {
    throw ERRORS.TypedError(
      'Runtime',
      `checkDerivation: Invalid child cross-check public key. Derived: ${derived}, Received: ${received}`,
    );
  }
  return parent;
};

export const xpubToHDNodeType = (xpub: string, network: Network): HDNodeType => {
  const { depth, index, parentFingerprint, chainCode, publicKey } = bip32.fromBase58(xpub, network);
  return {
    depth,
    child_num: index,
    fingerprint: parentFingerprint,
    public_key: bytesToHex(publicKey),
    chain_code: bytesToHex(chainCode),
  };
};

/** Replaces extended keys in a multisig record by the nodes that the device expects. */
export const convertMultisigPubKey = <
  Record extends { multisig?: { pubkeys?: { node: unknown }[] | null } | null },
>(
  network: Network,
  record: Record,
): Record => {
  for (const entry of record.multisig?.pubkeys ?? []) {
    if (typeof entry.node === 'string') entry.node = xpubToHDNodeType(entry.node, network);
  }
  return record;
};
