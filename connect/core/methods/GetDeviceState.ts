import { AbstractMethod } from '../AbstractMethod.ts';

/** Names the wallet that the device has open: the core has found it out by the time the method runs. */
export class GetDeviceState extends AbstractMethod<object, { state: string | undefined }> {
  async run() {
    return { state: this.device.getExternalState() };
  }
}
