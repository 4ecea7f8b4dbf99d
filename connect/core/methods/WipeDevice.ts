/*
 * Has the device erase itself, with a question whose button names the device, so that the user can
 * tell which one is meant. The message has no fields, and the label is read only when the question
 * is put together.
 */
import { UI } from '../../constants/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { getFirmwareRange } from '../../utils/validateParams.ts';
import { ManagementMethod } from '../ManagementMethod.ts';

export class WipeDevice extends ManagementMethod<'WipeDevice'> {
  constructor(message: CallMessage<object>) {
    super(message, 'WipeDevice', {});
    this.allowDeviceMode = [UI.INITIALIZE, UI.SEEDLESS];
    this.firmwareRange = getFirmwareRange(this.name, null, this.firmwareRange);
    this.info = 'Wipe device';
  }

  override question() {
    return {
      label: 'Are you sure you want to wipe your device?',
      customConfirmButton: { className: 'wipe', label: `Wipe ${this.getDeviceLabel()}` },
    };
  }
}
