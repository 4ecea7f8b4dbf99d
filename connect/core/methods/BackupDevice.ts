/*
 * Starts the backup on the device with an empty message, after the user has agreed where the base
 * class has to ask.
 */
import type { CallMessage } from '../../message/index.ts';
import { ManagementMethod, PROCEED } from '../ManagementMethod.ts';

export class BackupDevice extends ManagementMethod<'BackupDevice'> {
  constructor(message: CallMessage<object>) {
    super(message, 'BackupDevice', {});
  }

  override question() {
    return { label: 'Do you want to initiate backup procedure?', customConfirmButton: PROCEED };
  }
}
