/*
 * Rebuilds a wallet from its words, or in a dry run only compares them with the stored ones. Both
 * models share the recover step, but differ in how words are entered and in what an interruption
 * leaves behind: ilvar starts afresh, while the other model keeps recovery_mode set and skips the
 * confirmation next time.
 */
import { validateMnemonic } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import type { DeviceMessage } from '../conversation.ts';
import type { DeviceMethod, Exchange } from '../Exchange.ts';
import { Interruption } from '../Failure.ts';
import { keepWallet } from './keepWallet.ts';
import { choosePin } from './pin.ts';
import { enterMixedWords, enterWordsOnDevice, spellWords } from './recoveryWords.ts';
import { requireEmpty, requireOpen, success } from './replies.ts';

type Fields = DeviceMessage['message'];

/** Takes a wallet back from its words, or compares them with the wallet that is there. */
export const recoveryDevice: DeviceMethod = async (exchange, request) => {
  // A dry run needs a wallet to compare with and the PIN; a real recovery must not overwrite a
  // wallet.
  if (request.dry_run) await requireOpen(exchange);
  else requireEmpty(exchange);
  if (exchange.model === 'ilvar') return recover(exchange, request);

  // This model goes on where it was when it comes back to power in the middle.
  const { device } = exchange;
  // Only the confirmation is skipped on resuming. No words or PIN were stored, so both are entered
  // from the start.
  if (!device.stored.recovery_mode) await confirm(exchange, request);
  device.keep({ recovery_mode: true });
  try {
    return await recover(exchange, request);
  } catch (error) {
    // An interruption leaves the flag set for resuming. Any other error, such as a wrong checksum,
    // clears it, so the next attempt asks for confirmation again.
    if (!(error instanceof Interruption)) device.keep({ recovery_mode: false });
    throw error;
  }
};

const confirm = (exchange: Exchange, { dry_run }: Fields) =>
  exchange.confirm('ButtonRequest_ProtectCall', dry_run ? 'Check your backup?' : 'Recover a wallet?');

async function recover(exchange: Exchange, request: Fields): Promise<DeviceMessage> {
  const { device, model } = exchange;
  if (model === 'ilvar') await confirm(exchange, request);
  // Chosen before the words but stored only with them, so a failed recovery leaves no PIN behind.
  const pin = request.pin_protection && !request.dry_run ? await choosePin(exchange) : '';
  const words = (await enterWords(exchange, request)).join(' ');
  if (!validateMnemonic(words, wordlist)) {
    exchange.fail('Failure_DataError', 'Invalid seed, are words in correct order?');
  }

  if (request.dry_run) {
    const same = words === device.stored.words;
    const result = `The seed is valid ${same ? 'and matches' : 'but does not match'} the one in the device`;
    // The person sees the result first, and then the host gets the same text, as a failure if the
    // words differ.
    await exchange.confirm('ButtonRequest_Other', result);
    if (!same) exchange.fail('Failure_DataError', result);
    // keepWallet clears this flag in a real recovery, but a dry run never reaches it.
    device.keep({ recovery_mode: false });
    return success(result);
  }
  keepWallet(device, request, {
    words,
    pin,
    imported: true,
    recovery_mode: false,
  });
  return success('Device recovered');
}

async function enterWords(exchange: Exchange, { word_count, type }: Fields): Promise<string[]> {
  if (exchange.model === 'sorn') return enterWordsOnDevice(exchange);
  // Checked only here for ilvar; sorn ignores the request's word_count and asks for the number on
  // the device.
  if (![12, 18, 24].includes(word_count)) exchange.fail('Failure_DataError', 'Invalid word count');
  return type === 'RecoveryDeviceType_Matrix'
    ? spellWords(exchange, word_count)
    : enterMixedWords(exchange, word_count);
}
