/*
 * Walks the person through a transaction before it is signed: first its outputs, then the lock
 * time and the fee. Both steps share the map of replaced transactions, keyed by the hex of their
 * hash, and an empty map means a plain new payment. Outputs to the change account stay silent, and
 * outputs taken over from an original are compared with it instead of being asked about afresh.
 * Amounts are bigint, so sums and differences stay exact.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import type { DeviceMessage } from '../../conversation.ts';
import { isAtLeast } from '../../isAtLeast.ts';
import { equal } from '../bytes.ts';
import { formatAmount } from './coins.ts';
import type { OriginalTransaction } from './originalTransaction.ts';
import type { Output } from './readOutput.ts';
import type { SigningSession } from './signingSession.ts';
import type { TxOutput } from './transaction.ts';

export type Originals = Map<string, OriginalTransaction>;

const sum = (outputs: readonly TxOutput[]): bigint =>
  outputs.reduce((total, { amount }) => total + amount, 0n);

const confirmOutput = (
  { device, coin }: SigningSession,
  { amount, receiver, data }: Output,
): Promise<void> =>
  data
    ? device.confirm('ButtonRequest_ConfirmOutput', 'OP_RETURN', bytesToHex(data))
    : device.confirm('ButtonRequest_ConfirmOutput', `Send ${formatAmount(coin, amount)}`, `to ${receiver}`);

/** What a replaced transaction paid already is asked about only when it becomes less. */
const confirmReplacedOutput = async (
  { device, coin }: SigningSession,
  output: Output,
  original: Output | undefined,
): Promise<void> => {
  if (!original || !equal(original.script, output.script)) {
    return device.fail('Failure_DataError', 'Output does not match the original transaction');
  }
  // Positive when the receiver gets less than before: 50,000 in the original and 30,000 now give
  // 20,000. A negative value means a raise, which is refused below.
  const decrease = original.amount - output.amount;
  if (original.account || decrease === 0n) return;
  if (decrease < 0n || !isAtLeast(device.firmware, [1, 10, 0], [2, 4, 0])) {
    device.fail('Failure_ProcessError', 'Amount of an original output changed');
  }
  const pages = [
    ['Modify amount', `to ${output.receiver}`],
    [`Decrease by ${formatAmount(coin, decrease)}`, `New amount ${formatAmount(coin, output.amount)}`],
  ];
  // The small screen has no room for both.
  const screens = device.model === 'ilvar' ? pages : [pages.flat()];
  for (const lines of screens) await device.confirm('ButtonRequest_ConfirmOutput', ...lines);
};

/** Asks about every output but the change. */
export const confirmOutputs = async (
  session: SigningSession,
  outputs: Output[],
  records: DeviceMessage['message'][],
  changeAccount: string | undefined,
  originals: Originals,
): Promise<void> => {
  // Holds the very objects from the originals' output lists, so the lookup at the end works by
  // identity and not by equal content.
  const replaced = new Set<Output | undefined>();
  // The records run parallel to the outputs, so one index serves both.
  for (const [i, output] of outputs.entries()) {
    const { orig_hash, orig_index } = records[i]!;
    const original = orig_hash && originals.get(bytesToHex(orig_hash));
    if (original) {
      await confirmReplacedOutput(session, output, original.outputs[orig_index]);
      replaced.add(original.outputs[orig_index]);
    } else if (!output.account || output.account !== changeAccount) {
      // Reached for foreign outputs and for own outputs outside the change account. Without a
      // change account, own outputs are asked about too.
      await confirmOutput(session, output);
    }
  }
  const before = [...originals.values()].flatMap((original) => original.outputs);
  // An own output of the original may disappear, since nobody else loses by it, but a foreign one
  // has to come back in the new transaction.
  if (before.some((output) => !output.account && !replaced.has(output))) {
    session.device.fail('Failure_ProcessError', 'An output of the original transaction is missing');
  }
};

/**
 * Asks about the lock time and the fee; of a replacement, only about what it adds to the fee.
 * A fee that looks like a mistake gets a question of its own before.
 */
export const confirmTotal = async (
  { device, coin }: SigningSession,
  { lockTime, outputs, weight }: { lockTime: number; outputs: Output[]; weight: number },
  spent: TxOutput[],
  changeAccount: string | undefined,
  originals: Originals,
): Promise<void> => {
  const fee = sum(spent) - sum(outputs);
  if (fee < 0n) device.fail('Failure_NotEnoughFunds', 'Not enough funds');
  // Compares the fee per 1,000 virtual bytes with the coin's limit, multiplied out to avoid a
  // division. With a limit of 2,000,000 and a weight of 800, which is 200 virtual bytes, a fee of
  // 400,000 passes and 400,001 is asked about.
  if (fee * 4000n > BigInt(coin.maxFee) * BigInt(weight)) {
    await device.confirm('ButtonRequest_FeeOverThreshold', 'Unusually high fee', formatAmount(coin, fee));
  }
  const confirmLockTime = async () => {
    if (lockTime > 0) await device.confirm('ButtonRequest_SignTx', `Locktime ${lockTime}`);
  };
  if (originals.size === 0) {
    await confirmLockTime();
    const change = outputs.filter(({ account }) => account && account === changeAccount);
    // The total includes the fee: 100,000 spent with 30,000 of change shows 70,000, whatever part
    // of that is fee.
    const total = formatAmount(coin, sum(spent) - sum(change));
    return device.confirm('ButtonRequest_SignTx', `Total amount ${total}`, `Fee ${formatAmount(coin, fee)}`);
  }
  // Several originals can be replaced at once, so the fees of all are taken off: a new fee of
  // 5,000 over originals that paid 3,000 and 1,000 adds 1,000.
  const added = [...originals.values()].reduce((rest, original) => rest - original.fee, fee);
  const change =
    added < 0n
      ? `Decrease your fee by ${formatAmount(coin, -added)}`
      : `Increase your fee by ${formatAmount(coin, added)}`;
  await device.confirm('ButtonRequest_SignTx', change, `New fee ${formatAmount(coin, fee)}`);
  await confirmLockTime();
};
