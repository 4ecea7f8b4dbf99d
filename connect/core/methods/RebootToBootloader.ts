/*
 * Has the device restart in its bootloader, with a question to the user. The message carries no
 * fields; the constructor mainly settles how the session ends.
 */
import { UI } from '../../constants/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { getFirmwareRange } from '../../utils/validateParams.ts';
import { ManagementMethod } from '../ManagementMethod.ts';

export class RebootToBootloader extends ManagementMethod<'RebootToBootloader'> {
  constructor(message: CallMessage<object>) {
    super(message, 'RebootToBootloader', {});
    this.allowDeviceMode = [UI.INITIALIZE, UI.SEEDLESS];
    // The device is gone after its answer.
    this.skipFinalReload = true;
    this.keepSession = false;
    // The range is spelled out here, not taken from this.firmwareRange: under key 1 it starts at
    // 1.10.0.
    this.firmwareRange = getFirmwareRange(this.name, null, {
      1: { min: '1.10.0', max: '0' },
      2: { min: '0', max: '0' },
    });
    this.info = 'Reboot to bootloader';
  }

  override question() {
    return {
      label: 'Are you sure you want to reboot to bootloader?',
      customConfirmButton: { className: 'confirm', label: 'Reboot' },
    };
  }
}
