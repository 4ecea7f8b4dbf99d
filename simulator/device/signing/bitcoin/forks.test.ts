/*
 * Checks the coins whose addresses, signature hashes or transaction layouts differ from Bitcoin's.
 * Known addresses cover derivation, and bitcore-lib recomputes the fork id hashes on its own. For
 * the remaining formats the test writes the spent transaction as hex by hand, hashes that to get
 * its id, and gives the host's description of the same transaction to the signing call. The signed
 * result is then matched against a pattern of the expected layout.
 */
import { blake256 } from '@noble/hashes/blake1.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import bitcore from 'bitcore-lib';
import { expect, it } from 'vitest';
import type { DeviceMessage } from '../../conversation.ts';
import { path, testDevice } from '../testDevice.ts';
import { decodeAddress } from './address.ts';
import { findCoin } from './coins.ts';
import { fund, sign } from './testHost.ts';

type Fields = DeviceMessage['message'];

it.each([
  ['Litecoin', "m/84'/2'/0'/0/0", 'SPENDWITNESS', 'ltc1qjmxnz78nmc8nq77wuxh25n2es7rzm5c2rkk4wh'],
  ['Bcash', "m/44'/145'/0'/0/0", 'SPENDADDRESS', 'bitcoincash:qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6'],
  ['Dash', "m/44'/5'/0'/0/0", 'SPENDADDRESS', 'XoJA8qE3N2Y3jMLEtZ3vcN42qseZ8LvFf5'],
  ['Dogecoin', "m/44'/3'/0'/0/0", 'SPENDADDRESS', 'DBus3bamQjgJULBJtYXpEzDWQRwF5iwxgC'],
  ['Zcash', "m/44'/133'/0'/0/0", 'SPENDADDRESS', 't1XVXWCvpMgBvUaed4XDqWtgQgJSu1Ghz7F'],
])('derives the well-known %s address', async (coin_name, text, script_type, address) => {
  const request = { coin_name, address_n: path(text), script_type };
  expect(await testDevice().call('GetAddress', request)).toEqual({ address });
});

// The fork id sits above the lowest byte of the hash type: 0x4f41 is fork id 0x4f (79) over 0x41,
// while Bcash has fork id 0 and keeps plain 0x41.
it.each([
  ['Bcash', "m/44'/145'/0'/0/0", 0x41],
  ['Bgold', "m/44'/156'/0'/0/0", 0x4f41],
])('signs %s with its fork id', async (coin_name, text, type) => {
  const address_n = path(text);
  const { call } = testDevice();
  const { node } = await call('GetPublicKey', { coin_name, address_n });
  const { address } = await call('GetAddress', { coin_name, address_n });
  const script = bitcore.Script.buildPublicKeyHashOut(new bitcore.PublicKey(Buffer.from(node.public_key)));
  const { id, described } = fund([[100_000, script.toHex()]]);
  const { serializedTx, signatures } = await sign({
    inputs: [{ address_n, prev_hash: id, prev_index: 0, amount: 100_000 }],
    outputs: [{ address, amount: 90_000 }],
    transactions: new Map([[bytesToHex(id), described]]),
    head: { coin_name },
  });

  const tx = new bitcore.Transaction(serializedTx);
  const amount = Buffer.alloc(8);
  // Fills the low four of eight little-endian bytes. The upper four stay zero, which is right for
  // amounts below 2^32.
  amount.writeUInt32LE(100_000);
  // The signature hash takes the script with its length in front, and a pay-to-key-hash script has
  // 25 bytes.
  const code = Buffer.from([25, ...script.toBuffer()]);
  const hash = bitcore.Transaction.SighashWitness.sighash(tx, type, 0, code, amount);
  const signature = bitcore.crypto.Signature.fromDER(Buffer.from(signatures[0]!, 'hex'));
  const key = new bitcore.PublicKey(Buffer.from(node.public_key));
  expect(bitcore.crypto.ECDSA.verify(hash, signature, key)).toBe(true);
  // The signature in the script ends with a single byte of hash type, so the fork id is cut off
  // and both coins show 0x41.
  expect(tx.inputs[0].script.chunks[0].buf.at(-1)).toBe(0x41);
});

/** A transaction of one input that pays 100,000 to the script, up to its lock time. */
const body = (script: string, scriptVersion = '') =>
  `01${'22'.repeat(32)}0000000000ffffffff01a086010000000000${scriptVersion}19${script}00000000`;

const doubleSha = (bytes: Uint8Array) => sha256(sha256(bytes));

/**
 * One coin's transaction format. The host's fields in previous and extra have to describe the same
 * transaction that raw writes out as hex.
 */
interface Format {
  coin_name: string;
  /** The transaction that is spent, as the host describes it and as the chain writes it. */
  previous: Fields;
  extra?: string;
  raw: (script: string) => string;
  /**
   * Left out, the id is the double SHA-256; Decred hashes once with BLAKE-256.
   */
  hash?: (bytes: Uint8Array) => Uint8Array;
  head: Fields;
  /**
   * Left out, the test pays 90,000 back to the address it spends from.
   */
  outputs?: (address: string, address_n: number[]) => Fields[];
  /**
   * Matched against hex text, so a repeat such as 0{16} counts digits and stands for eight bytes.
   */
  signed: RegExp;
}

const decred = {
  coin_name: 'Decred',
  previous: { version: 1, expiry: 9 },
  // The upper half of the version, 0100, marks a serialization without witnesses. The shared body
  // still fits: its fifth zero byte after the previous hash is an empty script's length elsewhere,
  // but the tree of the outpoint in Decred. The script version 0000 goes between amount and
  // script.
  raw: (script: string) => `01000100${body(script, '0000')}09000000`,
  hash: blake256,
};

it.each<Format>([
  {
    coin_name: 'Zcash',
    previous: { version: 4, version_group_id: 0x892f2085, branch_id: 0xe9ff75a6, expiry: 9 },
    extra: '00'.repeat(11),
    // The top bit of the version is set and the group id follows in little-endian order. The
    // closing 11 zero bytes are an eight-byte value balance and three empty counts.
    raw: (script) => `0400008085202f89${body(script)}09000000${'00'.repeat(11)}`,
    head: { version: 4, version_group_id: 0x892f2085, branch_id: 0xe9ff75a6 },
    signed: /^0400008085202f8901.*00{19}$/,
  },
  {
    coin_name: 'Dash',
    previous: { version: 3 + 5 * 0x10000 },
    extra: '02abcd',
    // Version and type share one number: 3 + 5 * 0x10000 is written as 03000500. The extra payload
    // brings its own length, 02 before abcd.
    raw: (script) => `03000500${body(script)}02abcd`,
    head: { version: 2 },
    signed: /^0200000001/,
  },
  {
    coin_name: 'Peercoin',
    previous: { version: 1, timestamp: 7 },
    // The timestamp stands between the version and the inputs.
    raw: (script) => `0100000007000000${body(script)}`,
    head: { timestamp: 8 },
    signed: /^010000000800000001/,
  },
  {
    ...decred,
    head: {},
    outputs: () => [{ address: 'Dcur2mcGjmENx4DhNqDctW5wJCVyT3Qeqkx', amount: 90_000 }],
    // Amount, height, block index and script of the one witness stand at the end.
    signed: /^0100000001.*0{16}01a086010{18}f{8}6[ab]4[78]30/,
  },
  {
    ...decred,
    head: { decred_staking_ticket: true },
    // The order matters: submission, commitment, change. The commitment's 100,000 goes into its
    // script as data, while the output itself carries an amount of zero.
    outputs: (address, address_n) => [
      { address, amount: 90_000 },
      { address_n, amount: 100_000 },
      { address, amount: 0 },
    ],
    // The submission, the commitment to the voter's key and its amount, the change.
    signed: /03905f010{14}1aba76a914.{40}88ac0{20}206a1e.{40}a086010{10}00580{20}1abd76a914/,
  },
])(
  'knows the transactions of $coin_name',
  async ({ coin_name, previous, extra, raw, hash, head, signed, outputs }) => {
    const address_n = path("m/44'/0'/0'/0/0");
    const { address } = await testDevice().call('GetAddress', { coin_name, address_n });
    const script_pubkey = decodeAddress(findCoin(testDevice().device, coin_name), address)!;
    // Ids are written in the reverse of the hash's byte order. The hash is taken over the
    // handwritten bytes, so the id does not depend on the simulator's own serializer.
    const id = (hash ?? doubleSha)(hexToBytes(raw(bytesToHex(script_pubkey)))).reverse();
    // The previous hash repeats one byte, so it reads the same in either byte order and matches
    // the hex body as it is.
    const described = {
      head: { lock_time: 0, ...previous },
      inputs: [
        {
          prev_hash: new Uint8Array(32).fill(0x22),
          prev_index: 0,
          script_sig: new Uint8Array(),
          sequence: 0xffffffff,
        },
      ],
      bin_outputs: [{ amount: 100_000, script_pubkey }],
      extra_data: extra ? hexToBytes(extra) : undefined,
    };
    const { serializedTx } = await sign({
      inputs: [{ address_n, prev_hash: id, prev_index: 0, amount: 100_000 }],
      outputs: outputs?.(address, address_n) ?? [{ address, amount: 90_000 }],
      transactions: new Map([[bytesToHex(id), described]]),
      head: { coin_name, ...head },
    });
    expect(serializedTx).toMatch(signed);
  },
);
