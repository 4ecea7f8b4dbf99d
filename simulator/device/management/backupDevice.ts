/*
 * Shows the recovery words one at a time, each behind a button press. Wallet creation uses the
 * same word display, before the new wallet is stored.
 */
import type { DeviceMethod, Exchange } from '../Exchange.ts';
import { requireOpen, success } from './replies.ts';

/** Shows the words once; a backup that breaks off can't be begun again. */
export const backupDevice: DeviceMethod = async (exchange) => {
  const { device } = exchange;
  await requireOpen(exchange);
  if (!device.stored.needs_backup) exchange.fail('Failure_UnexpectedMessage', 'Seed already backed up');
  // Written before the first word appears: if showWords breaks off, needs_backup is already false,
  // so the next request is refused, and unfinished_backup stays true.
  device.keep({ needs_backup: false, unfinished_backup: true });
  await showWords(exchange, device.stored.words!);
  device.keep({ unfinished_backup: false });
  return success('Seed successfully backed up');
};

export async function showWords(exchange: Exchange, words: string): Promise<void> {
  for (const [index, word] of words.split(' ').entries()) {
    const position = index + 1;
    const lines = [`Write down word ${position}`, word];
    const clues = { reset_word: word, reset_word_pos: position };
    await exchange.enter('press', 'ButtonRequest_ConfirmWord', lines, clues);
  }
}
