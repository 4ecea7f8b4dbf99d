/*
 * Sends the host's seed words and settings to the device, with a question that names the device.
 * The constructor checks the payload and maps its names to the fields of the message, while run
 * reshapes the words for older firmware before the base class takes over. That step can't move to
 * the constructor, as it depends on the firmware of the connected device.
 */
import { ERRORS, UI } from '../../constants/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { validateParams } from '../../utils/validateParams.ts';
import { ManagementMethod } from '../ManagementMethod.ts';
import { now } from './now.ts';

export interface LoadDeviceParams {
  mnemonics?: string[];
  node?: object;
  pin?: string;
  passphraseProtection?: boolean;
  language?: string;
  label?: string;
  skipChecksum?: boolean;
  u2fCounter?: number;
}

/** Puts a known seed on a device: for trials, since the seed has been on this computer. */
export class LoadDevice extends ManagementMethod<'LoadDevice', LoadDeviceParams> {
  constructor(message: CallMessage<LoadDeviceParams>) {
    const { payload } = message;
    validateParams(payload, [
      { name: 'mnemonics', type: 'array' },
      { name: 'node', type: 'object' },
      { name: 'pin', type: 'string' },
      { name: 'passphraseProtection', type: 'boolean' },
      { name: 'language', type: 'string' },
      { name: 'label', type: 'string' },
      { name: 'skipChecksum', type: 'boolean' },
      { name: 'u2fCounter', type: 'number' },
    ]);
    // A counter of 0 counts as not given: 0 or undefined becomes now(), while 5 stays 5.
    super(message, 'LoadDevice', {
      mnemonics: payload.mnemonics,
      pin: payload.pin,
      passphrase_protection: payload.passphraseProtection,
      language: payload.language,
      label: payload.label,
      skip_checksum: payload.skipChecksum,
      u2f_counter: payload.u2fCounter || now(),
    });
    this.allowDeviceMode = [UI.INITIALIZE, UI.SEEDLESS];
    this.info = 'Load device';
  }

  override question() {
    return {
      label: 'Are you sure you want to load your device?',
      customConfirmButton: { className: 'wipe', label: `Load ${this.getDeviceLabel()}` },
    };
  }

  override async run() {
    // Older firmware takes one text where newer takes a list, under the same field number.
    if (!this.device.atLeast(['1.8.2', '2.1.2'])) {
      const { mnemonics } = this.params;
      // An absent or empty list has no first entry, so it ends here, before super.run().
      if (typeof mnemonics?.[0] !== 'string') {
        throw ERRORS.invalidParameter('invalid mnemonic array. should contain at least one mnemonic string');
      }
      // The field stays a list, now of one text; a list that had one entry comes out the same.
      this.params.mnemonics = [mnemonics.join('')];
    }
    return super.run();
  }
}
