/*
 * Turns the output records of a signing request into amounts, locking scripts and receivers to
 * show. A record takes one of three routes: data that pays nobody, a path into our own wallet, or
 * an address to decode. Only the path route can set an account, by which change is later told from
 * a payment. Decred tickets go through the same reading first and then have their scripts altered
 * by position.
 */
import { concatBytes } from '@noble/hashes/utils.js';
import type { Conversation, DeviceMessage } from '../../conversation.ts';
import { toBigInt, u64 } from '../bytes.ts';
import type { Wallet } from '../wallet.ts';
import { decodeAddress, encodeAddress } from './address.ts';
import { type Coin, keyHash } from './coins.ts';
import { accountOf } from './ownInput.ts';
import { readMultisig } from './readMultisig.ts';
import { lockingScript, opReturn } from './script.ts';
import { scriptKind } from './scriptKind.ts';
import type { TxOutput } from './transaction.ts';

type Fields = DeviceMessage['message'];

export interface Output extends TxOutput {
  receiver: string;
  /** What an output that pays nobody carries. */
  data?: Uint8Array;
  /** The account that an output of ours goes to, if it is one of its change or receive addresses. */
  account?: string;
}

const maxIndex = 1_000_000;

const readOwn = (device: Conversation, coin: Coin, wallet: Wallet, record: Fields): Output => {
  const path: number[] = record.address_n;
  const kind = scriptKind(device, coin, record.script_type ?? 'PAYTOADDRESS');
  const publicKey = wallet(path).publicKey!;
  const script = lockingScript(coin, kind, publicKey, readMultisig(device, record.multisig, publicKey));
  // The defaults keep short paths from getting an account: with fewer than two levels, index stays
  // at maxIndex and fails the test below. A path ending in 1/4 gives branch 1 and index 4 and gets
  // one; a path ending in 2/4 does not, nor does an index of 1,000,000 or more.
  const [branch = 2, index = maxIndex] = path.slice(-2);
  return {
    amount: toBigInt(record.amount),
    script,
    receiver: encodeAddress(coin, script),
    account: branch <= 1 && index < maxIndex ? accountOf(kind, path, record.multisig) : undefined,
  };
};

export const readOutput = (device: Conversation, coin: Coin, wallet: Wallet, record: Fields): Output => {
  const amount = toBigInt(record.amount);
  if (record.script_type === 'PAYTOOPRETURN') {
    const data: Uint8Array = record.op_return_data ?? new Uint8Array();
    if (amount !== 0n) device.fail('Failure_DataError', 'OP_RETURN output with non-zero amount');
    return { amount, script: opReturn(data), receiver: '', data };
  }
  if (record.address_n?.length) {
    // With a path, the receiver is computed from our own key, so an address beside it could
    // contradict what is shown.
    if (record.address) device.fail('Failure_DataError', 'Output with both address and path');
    return readOwn(device, coin, wallet, record);
  }
  const script =
    decodeAddress(coin, record.address ?? '') ?? device.fail('Failure_DataError', 'Invalid address');
  return { amount, script, receiver: record.address };
};

/** The outputs of a Decred ticket: the submission, the commitment to the voter's key, the change. */
export const readTicketOutput = (
  device: Conversation,
  coin: Coin,
  wallet: Wallet,
  record: Fields,
  place: number,
): Output => {
  const output = readOutput(device, coin, wallet, record);
  // Place 0, the submission, gets 0xba in front of its script and the change gets 0xbd. Place 1,
  // the commitment, is rebuilt completely below.
  if (place !== 1) {
    const prefix = Uint8Array.of(place === 0 ? 0xba : 0xbd);
    return { ...output, script: concatBytes(prefix, output.script) };
  }
  // readOutput also accepts an address or plain data, but the commitment hashes a key of our
  // wallet and so needs a path.
  if (!record.address_n?.length) device.fail('Failure_DataError', 'Ticket commitment without a path');
  // The amount moves into the script, after the key hash, while the output itself is returned with
  // an amount of 0.
  const commitment = concatBytes(
    keyHash(coin, wallet(record.address_n).publicKey!),
    u64(output.amount),
    Uint8Array.of(0, 0x58),
  );
  return { ...output, amount: 0n, script: opReturn(commitment) };
};
