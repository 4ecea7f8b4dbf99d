/*
 * Puts the outputs of a payment on the screen for the person to confirm. A new output gets a
 * single question. One taken over from a replaced transaction is first compared with its original:
 * another script fails, an own output or an unchanged amount passes in silence, a raised amount
 * fails, and a lowered one is asked about if the firmware is recent enough.
 */
import type { Conversation } from '../../conversation.ts';
import { isAtLeast } from '../../isAtLeast.ts';
import { equal } from '../bytes.ts';
import { type Coin, formatAmount } from './coins.ts';
import type { Output } from './readOutput.ts';

/** An output that a replaced transaction paid already is asked about only when it gets less. */
export const confirmReplacedOutput = async (
  device: Conversation,
  coin: Coin,
  output: Output,
  original: Output | undefined,
): Promise<void> => {
  if (!original || !equal(original.script, output.script)) {
    return device.fail('Failure_DataError', 'Output does not match the original transaction');
  }
  if (original.account || output.amount === original.amount) return;
  if (output.amount > original.amount || !isAtLeast(device.firmware, [1, 10, 0], [2, 4, 0])) {
    device.fail('Failure_ProcessError', 'Amount of an original output changed');
  }
  // The difference is positive here: 50,000 lowered to 30,000 shows a decrease of 20,000 and a new
  // amount of 30,000.
  const lines = [
    ['Modify amount', output.receiver],
    [
      `Decrease by ${formatAmount(coin, original.amount - output.amount)}`,
      `New amount ${formatAmount(coin, output.amount)}`,
    ],
  ];
  // The small screen has no room for both.
  if (device.model === 'sorn') return device.confirm('ButtonRequest_ConfirmOutput', ...lines.flat());
  for (const page of lines) await device.confirm('ButtonRequest_ConfirmOutput', ...page);
};

/**
 * The start of the receiver's text picks the wording, and an OP_RETURN output is shown without its
 * amount.
 */
export const confirmOutput = (
  device: Conversation,
  coin: Coin,
  { amount, receiver }: Output,
): Promise<void> =>
  receiver.startsWith('OP_RETURN')
    ? device.confirm('ButtonRequest_ConfirmOutput', receiver)
    : device.confirm('ButtonRequest_ConfirmOutput', `Send ${formatAmount(coin, amount)}`, `to ${receiver}`);
