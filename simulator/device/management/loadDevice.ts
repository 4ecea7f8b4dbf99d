/*
 * Stores a wallet whose words come from the host, after checking that the device is empty and the
 * words are acceptable, and then asking the person.
 */
import { validateMnemonic } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import type { DeviceMethod } from '../Exchange.ts';
import { keepWallet } from './keepWallet.ts';
import { requireEmpty, success } from './replies.ts';

export const loadDevice: DeviceMethod = async (exchange, request) => {
  const { device } = exchange;
  requireEmpty(exchange);
  const [words, ...others] = request.mnemonics as string[];
  // An empty list leaves words undefined and fails here, as does a list with a second entry.
  if (!words || others.length > 0) return exchange.fail('Failure_DataError', 'One list of words is needed');
  // skip_checksum skips the whole validation, so words outside the wordlist are accepted too.
  if (!request.skip_checksum && !validateMnemonic(words, wordlist)) {
    exchange.fail('Failure_DataError', 'Mnemonic with wrong checksum provided');
  }
  await exchange.confirm('ButtonRequest_ProtectCall', 'Load a wallet from the computer?', 'Only for tests!');
  keepWallet(device, request, {
    words,
    pin: request.pin ?? '',
    imported: true,
    needs_backup: request.needs_backup ?? false,
    no_backup: request.no_backup ?? false,
  });
  return success('Device loaded');
};
