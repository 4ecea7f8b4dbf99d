/*
 * Turns the host's record of an input into what is needed to spend it: the key from the wallet,
 * the kind of script, the multisig details and the output script that the key can unlock. It also
 * builds a text that tells accounts apart, so that inputs and change can be compared by simple
 * equality.
 */
import { bytesToHex, concatBytes } from '@noble/hashes/utils.js';
import type { Conversation, DeviceMessage } from '../../conversation.ts';
import type { Wallet } from '../wallet.ts';
import type { Coin } from './coins.ts';
import { readMultisig } from './readMultisig.ts';
import { lockingScript } from './script.ts';
import { scriptKind } from './scriptKind.ts';
import type { Spender } from './signInput.ts';

type Fields = DeviceMessage['message'];

export interface OwnInput extends Spender {
  path: number[];
  publicKey: Uint8Array;
  /** The output script that the input has to spend. */
  locking: Uint8Array;
}

/** The opcodes before the scripts of votes and revocations. */
const stakePrefixes: Record<string, Uint8Array> = { SSGen: Uint8Array.of(0xbb), SSRTX: Uint8Array.of(0xbc) };

/** Who spends an input, as the host's record describes it. */
export const readOwnInput = (device: Conversation, coin: Coin, wallet: Wallet, record: Fields): OwnInput => {
  const path: number[] = record.address_n ?? [];
  // An empty path would mean the root key, which is not accepted for spending.
  if (path.length === 0) device.fail('Failure_DataError', 'Input without a path');
  const kind = scriptKind(device, coin, record.script_type);
  const publicKey = wallet(path).publicKey!;
  const multisig = readMultisig(device, record.multisig, publicKey);
  // SPENDMULTISIG and a legacy script with a multisig record have to come together. Nested and
  // native inputs keep their own script type even with several signers.
  if ((record.script_type === 'SPENDMULTISIG') !== (kind === 'legacy' && multisig !== undefined)) {
    device.fail('Failure_DataError', 'Multisig field and script type do not match');
  }
  // An input that spends no stake output gets an empty prefix, which leaves the locking script as
  // it is.
  const scriptPrefix = stakePrefixes[record.decred_staking_spend] ?? new Uint8Array();
  return {
    kind,
    path,
    publicKey,
    multisig,
    signatures: record.multisig?.signatures ?? [],
    scriptPrefix,
    locking: concatBytes(scriptPrefix, lockingScript(coin, kind, publicKey, multisig)),
  };
};

/** What the inputs and the change of one account have in common. */
export const accountOf = (kind: string, path: number[], multisig?: Fields | null): string => {
  // The cosigners come either as plain nodes or as keys that wrap a node; without multisig the
  // list is empty.
  const nodes: Fields[] = multisig?.nodes?.length
    ? multisig.nodes
    : (multisig?.pubkeys ?? []).map((key: Fields) => key.node);
  // Sorted, so the order in which the host lists the cosigners makes no difference.
  const cosigners = nodes.map((node) => bytesToHex(node.public_key)).sort();
  // The last two steps, change and index, are left out, so addresses 0/5 and 1/7 of one account
  // give the same text. The count of required signatures is part of it, with 0 for a single
  // signer.
  return [kind, ...path.slice(0, -2), multisig?.m ?? 0, ...cosigners].join('/');
};
