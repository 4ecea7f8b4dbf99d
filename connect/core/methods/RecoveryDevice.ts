/*
 * Starts a recovery of the device from its seed words, or with dry_run a mere check of them. The
 * constructor checks the payload and copies it into the message, and question supplies the text
 * that the user has to agree to.
 */
import { UI } from '../../constants/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { validateParams } from '../../utils/validateParams.ts';
import { ManagementMethod, PROCEED } from '../ManagementMethod.ts';

export interface RecoveryDeviceParams {
  word_count?: number;
  passphrase_protection?: boolean;
  pin_protection?: boolean;
  language?: string;
  label?: string;
  enforce_wordlist?: boolean;
  /** 0: the words are typed on the host, among others; 1: by a key matrix on the device. */
  type?: number;
  u2f_counter?: number;
  /** Only check the words against the device's own. */
  dry_run?: boolean;
}

export class RecoveryDevice extends ManagementMethod<'RecoveryDevice', RecoveryDeviceParams> {
  constructor(message: CallMessage<RecoveryDeviceParams>) {
    const { payload } = message;
    // No parameter is marked obligatory, so the host may leave out what it doesn't care about.
    validateParams(payload, [
      { name: 'word_count', type: 'number' },
      { name: 'passphrase_protection', type: 'boolean' },
      { name: 'pin_protection', type: 'boolean' },
      { name: 'language', type: 'string' },
      { name: 'label', type: 'string' },
      { name: 'enforce_wordlist', type: 'boolean' },
      { name: 'type', type: 'number' },
      { name: 'u2f_counter', type: 'number' },
      { name: 'dry_run', type: 'boolean' },
    ]);
    // The fields are copied one by one, so anything else in the payload stays out of the message.
    // No defaults are filled in: what the host left out is undefined here too.
    super(message, 'RecoveryDevice', {
      word_count: payload.word_count,
      passphrase_protection: payload.passphrase_protection,
      pin_protection: payload.pin_protection,
      language: payload.language,
      label: payload.label,
      enforce_wordlist: payload.enforce_wordlist,
      type: payload.type,
      u2f_counter: payload.u2f_counter,
      dry_run: payload.dry_run,
    });
    this.useEmptyPassphrase = true;
    // The list is extended, not replaced, so the modes that the base class has set stay allowed.
    this.allowDeviceMode = [...this.allowDeviceMode, UI.INITIALIZE];
  }

  override question() {
    return { label: 'Do you want to recover device from seed?', customConfirmButton: PROCEED };
  }
}
