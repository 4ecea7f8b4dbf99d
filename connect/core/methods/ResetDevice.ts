/*
 * Sets up a new wallet on the device, with a question to the user. The constructor does the work:
 * it checks the payload, fills in the seed strength and the counter where the host gave none, and
 * sets the modes and firmware in which the method may run. The base class gets the finished
 * message.
 */
import { UI } from '../../constants/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { getFirmwareRange, validateParams } from '../../utils/validateParams.ts';
import { ManagementMethod } from '../ManagementMethod.ts';
import { now } from './now.ts';

export interface ResetDeviceParams {
  display_random?: boolean;
  /** Bits of the seed: 128, 192 or 256. */
  strength?: number;
  passphrase_protection?: boolean;
  pin_protection?: boolean;
  language?: string;
  label?: string;
  u2f_counter?: number;
  skip_backup?: boolean;
  no_backup?: boolean;
  backup_type?: number;
}

/** Makes a new wallet on an empty device. */
export class ResetDevice extends ManagementMethod<'ResetDevice', ResetDeviceParams> {
  constructor(message: CallMessage<ResetDeviceParams>) {
    const { payload } = message;
    validateParams(payload, [
      { name: 'display_random', type: 'boolean' },
      { name: 'strength', type: 'number' },
      { name: 'passphrase_protection', type: 'boolean' },
      { name: 'pin_protection', type: 'boolean' },
      { name: 'language', type: 'string' },
      { name: 'label', type: 'string' },
      { name: 'u2f_counter', type: 'number' },
      { name: 'skip_backup', type: 'boolean' },
      { name: 'no_backup', type: 'boolean' },
      { name: 'backup_type', type: 'number' },
    ]);
    // Two fields have defaults, and 0 counts as not given for both: a strength of 0 or undefined
    // becomes 256, while 128 stays 128. The others go on as the host gave them, undefined
    // included.
    super(message, 'ResetDevice', {
      display_random: payload.display_random,
      strength: payload.strength || 256,
      passphrase_protection: payload.passphrase_protection,
      pin_protection: payload.pin_protection,
      language: payload.language,
      label: payload.label,
      u2f_counter: payload.u2f_counter || now(),
      skip_backup: payload.skip_backup,
      no_backup: payload.no_backup,
      backup_type: payload.backup_type,
    });
    // This replaces the list of the base class, where RecoveryDevice adds to it.
    this.allowDeviceMode = [UI.INITIALIZE, UI.SEEDLESS];
    this.firmwareRange = getFirmwareRange(this.name, null, this.firmwareRange);
    this.info = 'Setup device';
  }

  override question() {
    return { label: 'Do you really you want to create a new wallet?' };
  }
}
