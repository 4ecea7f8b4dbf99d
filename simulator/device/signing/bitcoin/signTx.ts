import { isDeepStrictEqual } from 'node:util';
import { bytesToHex, concatBytes } from '@noble/hashes/utils.js';
import type { Conversation, DeviceMessage, Method } from '../../conversation.ts';
import { isAtLeast } from '../../isAtLeast.ts';
import { equal, toBigInt, u32, u64, varint, withLength } from '../bytes.ts';
import { openWallet, type Wallet } from '../wallet.ts';
import { type Coin, findCoin, formatAmount, keyHash } from './coins.ts';
import { confirmOutput, confirmReplacedOutput } from './confirmOutput.ts';
import { type OriginalTransaction, readOriginalTransactions } from './originalTransaction.ts';
import { accountOf, type OwnInput, readOwnInput } from './ownInput.ts';
import { openPreviousOutputs, readHead, readInput } from './previousTransaction.ts';
import { type Output, readOutput, readTicketOutput } from './readOutput.ts';
import { payToKeyHash } from './script.ts';
import { type SignedInput, signInput } from './signInput.ts';
import {
  serializeHead,
  serializeInput,
  serializeOutput,
  serializeTail,
  type Transaction,
  type TxOutput,
} from './transaction.ts';
import { openTxStream, type TxStream } from './txStream.ts';

type Fields = DeviceMessage['message'];

const sum = (outputs: readonly TxOutput[]): bigint =>
  outputs.reduce((total, { amount }) => total + amount, 0n);

/** Zcash writes its shielded parts even when there are none. */
const noShieldedParts = (coin: Coin, version: number): Uint8Array => {
  if (coin.format !== 'zcash' || version < 2) return new Uint8Array();
  return new Uint8Array(version >= 4 ? 11 : 1);
};

const readTransactionHead = (device: Conversation, coin: Coin, request: Fields) => {
  if (!(request.inputs_count > 0)) device.fail('Failure_DataError', 'Transaction has no inputs');
  if (!(request.outputs_count > 0)) device.fail('Failure_DataError', 'Transaction has no outputs');
  const head = readHead(request);
  if (
    coin.format === 'zcash' &&
    !(head.version === 4 && head.versionGroupId && head.branchId !== undefined)
  ) {
    device.fail('Failure_DataError', 'Unsupported transaction version');
  }
  return { ...head, extraData: noShieldedParts(coin, head.version) };
};

/** Reads the outputs in order and asks about each that isn't change. */
const confirmOutputs = async (
  device: Conversation,
  coin: Coin,
  wallet: Wallet,
  records: Fields[],
  changeAccount: string | undefined,
  originals: Map<string, OriginalTransaction>,
  isTicket: boolean,
): Promise<Output[]> => {
  const outputs: Output[] = [];
  const replaced = new Set<Output>();
  for (const [i, record] of records.entries()) {
    const output = isTicket
      ? readTicketOutput(device, coin, wallet, record, i)
      : readOutput(device, coin, wallet, record);
    outputs.push(output);
    const original = record.orig_hash ? originals.get(bytesToHex(record.orig_hash)) : undefined;
    if (original) {
      const before = original.outputs[record.orig_index];
      await confirmReplacedOutput(device, coin, output, before);
      replaced.add(before!);
    } else if (!output.account || output.account !== changeAccount) {
      await confirmOutput(device, coin, output);
    }
  }
  const missing = [...originals.values()]
    .flatMap((original) => original.outputs)
    .some((output) => !output.account && !replaced.has(output));
  if (missing) device.fail('Failure_ProcessError', 'An output of the original transaction is missing');
  return outputs;
};

/** The outputs that the inputs spend, each proved by its transaction. */
const readSpentOutputs = async (
  device: Conversation,
  coin: Coin,
  stream: TxStream,
  records: Fields[],
  owners: OwnInput[],
): Promise<TxOutput[]> => {
  const previousOutput = openPreviousOutputs(device, coin, stream);
  const spent: TxOutput[] = [];
  for (const [i, record] of records.entries()) {
    const output = await previousOutput(record.prev_hash, record.prev_index);
    if (record.amount != null && toBigInt(record.amount) !== output.amount) {
      device.fail('Failure_DataError', 'Invalid amount specified');
    }
    if (!equal(output.script, owners[i]!.locking)) {
      device.fail('Failure_DataError', 'Input does not match scriptPubKey');
    }
    spent.push(output);
  }
  return spent;
};

const confirmTotal = async (
  device: Conversation,
  coin: Coin,
  lockTime: number,
  spent: TxOutput[],
  outputs: Output[],
  changeAccount: string | undefined,
  originals: OriginalTransaction[],
): Promise<void> => {
  const fee = sum(spent) - sum(outputs);
  if (fee < 0n) device.fail('Failure_NotEnoughFunds', 'Not enough funds');
  const change = outputs.filter(({ account }) => account && account === changeAccount);
  const confirmLockTime = async () => {
    if (lockTime > 0) await device.confirm('ButtonRequest_SignTx', `Locktime ${lockTime}`);
  };
  if (originals.length === 0) {
    await confirmLockTime();
    const total = `Total amount ${formatAmount(coin, sum(spent) - sum(change))}`;
    return device.confirm('ButtonRequest_SignTx', total, `Fee ${formatAmount(coin, fee)}`);
  }
  const before = originals.reduce((total, original) => total + original.fee, 0n);
  const difference = fee < before ? before - fee : fee - before;
  await device.confirm(
    'ButtonRequest_SignTx',
    `${fee < before ? 'Decrease' : 'Increase'} your fee by ${formatAmount(coin, difference)}`,
    `New fee ${formatAmount(coin, fee)}`,
  );
  await confirmLockTime();
};

const serializeWitnesses = (coin: Coin, signed: SignedInput[], spent: TxOutput[]): Uint8Array => {
  if (coin.format !== 'decred') {
    return concatBytes(
      ...signed.map(({ witness }) => concatBytes(varint(witness.length), ...witness.map(withLength))),
    );
  }
  const unknownBlock = concatBytes(u32(0), u32(0xffffffff));
  return concatBytes(
    varint(signed.length),
    ...signed.map(({ script }, i) => concatBytes(u64(spent[i]!.amount), unknownBlock, withLength(script))),
  );
};

/**
 * Two passes: the first reads and confirms everything, the second reads the transaction again, which must not
 * have changed, and hands it back signed, piece by piece.
 */
export const signTx: Method = async (device, request) => {
  const coin = findCoin(device, request.coin_name);
  const head = readTransactionHead(device, coin, request);
  const cheat = device.takeCheat();
  const wallet = await openWallet(device);
  const stream = openTxStream(device);
  const replaces = isAtLeast(device.firmware, [1, 9, 4], [2, 3, 5]);

  const inputRecords: Fields[] = [];
  for (let i = 0; i < request.inputs_count; i += 1) inputRecords.push(await stream.input(i));
  if (replaces && inputRecords.some((record) => record.amount == null)) {
    device.fail('Failure_DataError', 'Input without an amount');
  }
  const owners = inputRecords.map((record) => readOwnInput(device, coin, wallet, record));
  const originals: Map<string, OriginalTransaction> = replaces
    ? await readOriginalTransactions(device, coin, wallet, stream, inputRecords)
    : new Map();
  for (const id of originals.keys()) await device.confirm('ButtonRequest_SignTx', 'Replace transaction', id);

  const outputRecords: Fields[] = [];
  for (let i = 0; i < request.outputs_count; i += 1) outputRecords.push(await stream.output(i));
  const accounts = new Set(
    owners.map(({ kind, path }, i) => accountOf(kind, path, inputRecords[i]!.multisig)),
  );
  const changeAccount = accounts.size === 1 ? [...accounts][0] : undefined;
  const isTicket = request.decred_staking_ticket === true;
  const outputs = await confirmOutputs(
    device,
    coin,
    wallet,
    outputRecords,
    changeAccount,
    originals,
    isTicket,
  );
  const spent = await readSpentOutputs(device, coin, stream, inputRecords, owners);
  await confirmTotal(device, coin, head.lockTime, spent, outputs, changeAccount, [...originals.values()]);

  const inputs = inputRecords.map((record) => ({ ...readInput(record), script: new Uint8Array() }));
  const tx: Transaction = { ...head, inputs, outputs };
  if (cheat === 'input') tx.inputs = inputs.slice(0, -1);
  if (cheat === 'output') {
    const [first, ...rest] = outputs;
    tx.outputs = [{ ...first!, script: payToKeyHash(keyHash(coin, first!.script)) }, ...rest];
  }

  const checkUnchanged = (first: Fields, second: Fields) => {
    if (!isDeepStrictEqual(first, second)) {
      device.fail('Failure_ProcessError', 'Transaction has changed during signing');
    }
  };
  const isSegwit = owners.some(({ kind }) => kind !== 'legacy');
  const hasWitnesses = isSegwit || coin.format === 'decred';
  const signedInputs: SignedInput[] = [];
  stream.handBack(serializeHead(coin, tx, hasWitnesses));
  for (const [index, record] of inputRecords.entries()) {
    checkUnchanged(record, await stream.input(index));
    const input = tx.inputs[index];
    if (!input) continue;
    const { path } = owners[index]!;
    const key = wallet(cheat === 'key' ? [...path.slice(0, -1), path.at(-1)! ^ 1] : path);
    const signed = signInput(coin, key, owners[index]!, {
      tx,
      spent: spent.slice(0, tx.inputs.length),
      index,
    });
    signedInputs.push(signed);
    stream.handBack(serializeInput(coin, { ...input, script: signed.script }), {
      signature_index: index,
      signature: signed.signature,
    });
  }
  for (const [i, record] of outputRecords.entries()) {
    checkUnchanged(record, await stream.output(i));
    if (i === 0) stream.handBack(varint(tx.outputs.length));
    stream.handBack(serializeOutput(coin, tx.outputs[i]!));
  }
  const witnesses = hasWitnesses ? serializeWitnesses(coin, signedInputs, spent) : new Uint8Array();
  const tail = serializeTail(coin, tx);
  stream.handBack(coin.format === 'decred' ? concatBytes(tail, witnesses) : concatBytes(witnesses, tail));
  return { type: 'TxRequest', message: { request_type: 'TXFINISHED', serialized: stream.takePiece() } };
};
