/*
 * Gets the passphrase for a wallet, from the host or from the person at the device, depending on
 * model, firmware and settings. The different ways end in one check of the length.
 */
import { createHmac, randomBytes } from 'node:crypto';
import type { Exchange } from '../Exchange.ts';
import { isAtLeast } from '../isAtLeast.ts';

const MAX_BYTES = 50;
const SALT_SIZE = 32;

/** Firmware below these versions knows no session ids, and speaks of passphrases in its own way. */
export const speaksOldPassphrase = ({ firmware }: Exchange) => !isAtLeast(firmware, [1, 9, 0], [2, 3, 0]);

export async function askPassphrase(exchange: Exchange): Promise<string> {
  const passphrase = await enterPassphrase(exchange);
  // Bytes count here, not letters: 25 letters of two bytes each reach the limit of 50.
  if (Buffer.byteLength(passphrase) > MAX_BYTES) {
    exchange.fail('Failure_DataError', `Maximum passphrase length is ${MAX_BYTES} bytes`);
  }
  return passphrase;
}

async function enterPassphrase(exchange: Exchange): Promise<string> {
  const { stored } = exchange.device;
  if (exchange.model === 'sorn') {
    // This comes before the setting below, because the old way looks at that setting itself when
    // it chooses the place.
    if (speaksOldPassphrase(exchange)) return enterOldPassphrase(exchange);
    if (stored.passphrase_always_on_device) return enterOnDevice(exchange);
  }
  exchange.show(['Enter your passphrase', 'on the computer']);
  const { message } = await exchange.ask('PassphraseRequest', {}, 'PassphraseAck');
  // A reply without a passphrase stands for the empty one.
  if (!message.on_device) return message.passphrase ?? '';
  if (exchange.model === 'ilvar') {
    exchange.fail('Failure_DataError', 'This device has no passphrase entry');
  }
  return enterOnDevice(exchange);
}

const enterOnDevice = (exchange: Exchange) =>
  exchange.enter('passphrase', 'ButtonRequest_PassphraseEntry', ['Enter your passphrase']);

/** The person chooses where to type, and the host gets a text that proves the same passphrase next time. */
async function enterOldPassphrase(exchange: Exchange): Promise<string> {
  const onDevice = await choosesDevice(exchange);
  const { message } = await exchange.ask('PassphraseRequest', { _on_device: onDevice }, 'PassphraseAck');
  const passphrase = onDevice ? await enterOnDevice(exchange) : (message.passphrase ?? '');
  const known: Uint8Array | undefined = message._state;
  // The first 32 bytes of a state that the host sends back are its salt. Using them again makes
  // the same passphrase give the same 64 bytes, 32 of salt and 32 of proof; without such a state
  // the salt is fresh.
  const salt = known?.length ? Buffer.from(known.subarray(0, SALT_SIZE)) : randomBytes(SALT_SIZE);
  const proof = createHmac('sha256', salt)
    .update(exchange.device.stored.device_id + passphrase)
    .digest();
  const state = Buffer.concat([salt, proof]);
  // With no earlier state there is nothing to compare, so any passphrase passes.
  if (known?.length && !state.equals(known)) {
    exchange.fail('Failure_DataError', 'Passphrase is incorrect');
  }
  await exchange.ask('Deprecated_PassphraseStateRequest', { state }, 'Deprecated_PassphraseStateAck');
  return passphrase;
}

async function choosesDevice(exchange: Exchange): Promise<boolean> {
  if (exchange.device.stored.passphrase_always_on_device) return true;
  // Agreeing to the question means the computer, hence the negation.
  return !(await exchange.decide('_Deprecated_ButtonRequest_PassphraseType', [
    'Enter your passphrase',
    'on the computer?',
  ]));
}
