import { UI } from '../../constants/index.ts';
import type { Features } from '../../device/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { AbstractMethod } from '../AbstractMethod.ts';

/** Reads the device: the core has done so by the time the method runs. */
export class GetFeatures extends AbstractMethod<object, Features> {
  constructor(message: CallMessage<object>) {
    super(message);
    this.allowDeviceMode = [UI.BOOTLOADER, UI.INITIALIZE, UI.SEEDLESS];
    this.skipFirmwareCheck = true;
    this.useDeviceState = false;
    this.useUi = false;
  }

  async run() {
    return this.device.features!;
  }
}
