/*
 * Creates a wallet from two sources of randomness, hashed together and turned into words. The
 * wallet is stored last, after any immediate backup, so breaking off while the words are shown
 * leaves the device empty.
 */
import { createHash, randomBytes } from 'node:crypto';
import { entropyToMnemonic } from '@scure/bip39';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import type { DeviceMethod } from '../Exchange.ts';
import { showWords } from './backupDevice.ts';
import { keepWallet } from './keepWallet.ts';
import { choosePin } from './pin.ts';
import { requireEmpty, success } from './replies.ts';

/** Makes a new wallet from the device's entropy and the host's. */
export const resetDevice: DeviceMethod = async (exchange, request) => {
  const { device } = exchange;
  requireEmpty(exchange);
  if (![128, 192, 256].includes(request.strength)) {
    exchange.fail('Failure_DataError', 'Invalid seed strength (has to be 128, 192 or 256 bits)');
  }
  if (request.backup_type !== 'Bip39') {
    exchange.fail('Failure_DataError', 'This device makes backups of a single list of words only');
  }
  await exchange.confirm('ButtonRequest_ResetDevice', 'Create a new wallet?');
  // Drawn, and shown if requested, before the host is asked for its share, so the device's part is
  // fixed by then.
  const own = randomBytes(32);
  if (request.display_random) {
    await exchange.confirm('ButtonRequest_ResetDevice', 'Internal entropy', own.toString('hex'));
  }
  const pin = request.pin_protection ? await choosePin(exchange) : '';
  const { message } = await exchange.ask('EntropyRequest', {}, 'EntropyAck');
  const entropy = createHash('sha256').update(own).update(message.entropy).digest();
  // A strength of 128 takes the first 16 bytes and gives 12 words; 256 takes all 32 and gives 24.
  const words = entropyToMnemonic(entropy.subarray(0, request.strength / 8), wordlist);
  const later = Boolean(request.skip_backup || request.no_backup);
  if (!later) await showWords(exchange, words);

  // With skip_backup alone, needs_backup is stored as true and backupDevice can run later. With
  // no_backup it is false, and backupDevice refuses.
  keepWallet(device, request, {
    words,
    pin,
    needs_backup: later && !request.no_backup,
    no_backup: request.no_backup ?? false,
  });
  return success('Device initialized');
};
