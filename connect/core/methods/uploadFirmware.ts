import { DEVICE, UI } from '../../constants/index.ts';
import type { Device, DeviceCommands, Messages } from '../../device/index.ts';
import { type CoreEventMessage, UiMessage } from '../../message/index.ts';

/** Hands images to a device in bootloader mode, one after the other. */
export const uploadFirmware = async (
  typedCall: DeviceCommands['typedCall'],
  postMessage: (message: CoreEventMessage) => void,
  device: Device,
  { payloads }: { payloads: Uint8Array[] },
): Promise<Messages['FirmwareRequest'] | undefined> => {
  const total = payloads.reduce((sum, { length }) => sum + length, 0);
  const report = (progress: number) =>
    postMessage(UiMessage(UI.FIRMWARE_PROGRESS, { device: device.toMessageObject(), progress }));

  // The device asks on its screen before it gives up the firmware that it has, and says nothing of it.
  if (device.features?.firmware_present) {
    device.emit(DEVICE.BUTTON, device, { code: 'ButtonRequest_FirmwareUpdate' });
  }
  report(0);
  if (!payloads.length) return undefined;

  let uploaded = 0;
  for (const payload of payloads) {
    await typedCall('Initialize', 'Features', { session_id: device.getInternalState() });
    await typedCall('FirmwareErase', 'Success', { length: payload.length });
    await typedCall('FirmwareUpload', 'Success', { payload });
    uploaded += payload.length;
    report(Math.round((uploaded / total) * 100));
  }

  const { message } = await typedCall('FirmwareRequest', 'FirmwareRequest', {});
  report(100);
  return message;
};
