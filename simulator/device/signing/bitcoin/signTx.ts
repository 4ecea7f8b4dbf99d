/*
 * Runs a signing request from the first question to the finished transaction. The first pass
 * collects inputs and outputs from the host, has the user confirm them, proves the spent outputs
 * and shows the total. The session object carries the device, coin, wallet and stream through
 * these steps, and the records gathered on the way go to handBackSigned for the second pass.
 * Nothing is signed until the last confirmation has returned.
 */
import type { DeviceMessage, Method } from '../../conversation.ts';
import { isAtLeast } from '../../isAtLeast.ts';
import { equal, toBigInt } from '../bytes.ts';
import { openWallet } from '../wallet.ts';
import { findCoin } from './coins.ts';
import { confirmOutputs, confirmTotal, type Originals } from './confirmPayment.ts';
import { estimateWeight } from './estimateWeight.ts';
import { handBackSigned } from './handBackSigned.ts';
import { readOriginalTransactions } from './originalTransaction.ts';
import { accountOf, type OwnInput, readOwnInput } from './ownInput.ts';
import { openPreviousOutputs, readHead, readInput } from './previousTransaction.ts';
import { readOutput, readTicketOutput } from './readOutput.ts';
import type { SigningSession } from './signingSession.ts';
import type { TxOutput } from './transaction.ts';
import { openTxStream } from './txStream.ts';

type Fields = DeviceMessage['message'];

/** Zcash writes its shielded parts even when there are none. */
const noShieldedParts = new Uint8Array(11);

const readTransactionHead = ({ device, coin }: SigningSession, request: Fields) => {
  // Written as a negated comparison so that a missing count fails as well as zero.
  if (!(request.inputs_count > 0)) device.fail('Failure_DataError', 'Transaction has no inputs');
  if (!(request.outputs_count > 0)) device.fail('Failure_DataError', 'Transaction has no outputs');
  const head = readHead(request);
  if (coin.format !== 'zcash') return { ...head, extraData: new Uint8Array() };
  // The version group id must be non-zero, while a branch id of 0 passes as long as the field was
  // sent.
  if (head.version !== 4 || !head.versionGroupId || head.branchId === undefined) {
    device.fail('Failure_DataError', 'Unsupported transaction version');
  }
  return { ...head, extraData: noShieldedParts };
};

/** The outputs that the inputs spend, each proved by its transaction. */
const readSpentOutputs = async (session: SigningSession, records: Fields[], owners: OwnInput[]) => {
  const { device, coin, stream } = session;
  const previousOutput = openPreviousOutputs(device, coin, stream);
  const spent: TxOutput[] = [];
  for (const [i, record] of records.entries()) {
    const output = await previousOutput(record.prev_hash, record.prev_index);
    // The host's amount is only compared and never used further: what goes into spent is the
    // amount proved by the previous transaction's id. Where older firmware lets the amount be
    // absent, there is nothing to compare.
    if (record.amount != null && toBigInt(record.amount) !== output.amount) {
      device.fail('Failure_DataError', 'Invalid amount specified');
    }
    // The script derived from our own path has to be the one the coins are locked with, otherwise
    // the signature would be for an output that this key cannot spend.
    if (!equal(output.script, owners[i]!.locking)) {
      device.fail('Failure_DataError', 'Input does not match scriptPubKey');
    }
    spent.push(output);
  }
  return spent;
};

/** The first pass reads and confirms everything, the second hands the transaction back signed. */
export const signTx: Method = async (device, request) => {
  const coin = findCoin(device, request.coin_name);
  const cheat = device.takeCheat();
  const stream = openTxStream(device);
  const wallet = await openWallet(device);
  const session: SigningSession = { device, coin, wallet, stream };
  const head = readTransactionHead(session, request);
  const replaces = isAtLeast(device.firmware, [1, 9, 4], [2, 3, 5]);

  const inputRecords: Fields[] = [];
  for (let i = 0; i < request.inputs_count; i += 1) inputRecords.push(await stream.input(i));
  // From the firmware that can replace transactions onwards, each input must state its amount. The
  // check runs before readOriginalTransactions uses the records.
  if (replaces && inputRecords.some((record) => record.amount == null)) {
    device.fail('Failure_DataError', 'Input without an amount');
  }
  const owners = inputRecords.map((record) => readOwnInput(device, coin, wallet, record));
  const accounts = new Set(
    owners.map(({ kind, path }, i) => accountOf(kind, path, inputRecords[i]!.multisig)),
  );
  // Change is recognised only if all inputs come from one account. Inputs from m/84'/0'/0' and
  // m/84'/0'/1' make two, so changeAccount stays undefined.
  const changeAccount = accounts.size === 1 ? [...accounts][0] : undefined;
  const originals: Originals = replaces ? await readOriginalTransactions(session, inputRecords) : new Map();
  for (const id of originals.keys()) await device.confirm('ButtonRequest_SignTx', 'Replace transaction', id);

  const outputRecords: Fields[] = [];
  for (let i = 0; i < request.outputs_count; i += 1) outputRecords.push(await stream.output(i));
  // Both readers are called with the output's position, which matters only for tickets, where it
  // decides between submission, commitment and change.
  const read = request.decred_staking_ticket ? readTicketOutput : readOutput;
  const outputs = outputRecords.map((record, i) => read(device, coin, wallet, record, i));
  await confirmOutputs(session, outputs, outputRecords, changeAccount, originals);
  // Has to come before confirmTotal, because the fee is worked out from these proved amounts.
  const spent = await readSpentOutputs(session, inputRecords, owners);

  // Any script that the host sent with an input is dropped, so the transaction starts out
  // unsigned.
  const inputs = inputRecords.map((record) => ({ ...readInput(record), script: new Uint8Array() }));
  const tx = { ...head, inputs, outputs };
  const weight = estimateWeight(coin, tx, owners);
  await confirmTotal(session, { ...tx, weight }, spent, changeAccount, originals);

  // The first pass's records go along so that the second pass can be held to them; a transaction
  // that differs the second time is refused.
  await handBackSigned(session, { tx, spent, owners, inputRecords, outputRecords }, cheat);
  return { type: 'TxRequest', message: { request_type: 'TXFINISHED', serialized: stream.takePiece() } };
};
