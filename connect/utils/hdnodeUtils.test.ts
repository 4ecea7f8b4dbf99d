/*
 * Checks the conversions between extended keys and device nodes, and the cross-check of a derived
 * child. Published keys serve as fixed input, and replies are built from them so that a test can
 * spoil one part at a time.
 */
import { networks } from '@orvel/utxo';
import { expect, it } from 'vitest';
import {
  convertBitcoinXpub,
  convertMultisigPubKey,
  convertXpub,
  xpubDerive,
  xpubToHDNodeType,
} from './hdnodeUtils.ts';

// The second test vector of BIP32: its master key and that key's first child.
const PARENT =
  'xpub661MyMwAqRbcFW31YEwpkMuc5THy2PSt5bDMsktWQcFF8syAmRUapSCGu8ED9W6oDMSgv6Zz8idoc4a6mr8BDzTJY47LJhkJ8UB7WEGuduB';
const CHILD =
  'xpub69H7F5d8KSRgmmdJg2KhpAK8SR3DjMwAdkxj3ZuxV27CprR9LgpeyGmXUbC6wb7ERfvrnKZjXoUmmDznezpbZb7ap6r1D3tgFxHmwMkQTPH';

const { bitcoin, litecoin } = networks;
/**
 * Both forms come from one string, so they agree until a test changes one of them.
 */
const reply = (xpub: string) => ({ xpub, node: xpubToHDNodeType(xpub, bitcoin) });

// Success hands back the parent object itself, hence `toBe`. Index 1 derives a sibling of CHILD,
// so the comparison must fail.
it('accepts a key that the device derives as we do', () => {
  const parent = reply(PARENT);
  expect(xpubDerive(parent, reply(CHILD), 0)).toBe(parent);
  expect(() => xpubDerive(parent, reply(CHILD), 1)).toThrow(
    expect.objectContaining({ code: 'Runtime', message: expect.stringContaining(`Received: ${CHILD}`) }),
  );
});

// Only the chain code is altered, so the node serializes to another key than the `xpub` beside it,
// and the check fails before any child is derived.
it('refuses a key whose two forms differ', () => {
  const parent = reply(PARENT);
  const changed = { ...parent, node: { ...parent.node, chain_code: 'ab'.repeat(32) } };
  expect(() => xpubDerive(changed, reply(CHILD), 0)).toThrow(
    'pubKey2bjsNode: Invalid public key transmission',
  );
});

// The round trip shows that only the network's marking changes, not the key. A Bitcoin target gets
// its text back as it came.
it('writes a key as that of another network', () => {
  const converted = convertBitcoinXpub(PARENT, litecoin);
  expect(converted).toMatch(/^Ltub/);
  expect(convertXpub(converted, litecoin, bitcoin)).toBe(PARENT);
  expect(convertBitcoinXpub(PARENT, bitcoin)).toBe(PARENT);
});

// The fingerprint is that of the parent key. An entry that is a node already stays as it is, and a
// record without `multisig` passes through.
it('gives the device nodes in place of extended keys', () => {
  const node = xpubToHDNodeType(CHILD, bitcoin);
  expect(node).toMatchObject({ depth: 1, child_num: 0, fingerprint: 0xbd16bee5 });
  const record = { multisig: { pubkeys: [{ node: CHILD }, { node }] } };
  expect(convertMultisigPubKey(bitcoin, record)).toEqual({ multisig: { pubkeys: [{ node }, { node }] } });
  expect(convertMultisigPubKey(bitcoin, {})).toEqual({});
});
