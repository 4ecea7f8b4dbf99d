import { DEVICE, UI } from '../../constants/index.ts';
import type { Device, DeviceCommands, Messages } from '../../device/index.ts';
import { type CoreEventMessage, UiMessage } from '../../message/index.ts';

/** The device is asked to give up its firmware; it has done so, and has none until the upload is through. */
export type UploadStage = 'erasing' | 'uploading';

/** Hands images to a device in bootloader mode, one after the other. */
export const uploadFirmware = async (
  typedCall: DeviceCommands['typedCall'],
  postMessage: (message: CoreEventMessage) => void,
  device: Device,
  { payloads, onStage }: { payloads: Uint8Array[]; onStage: (stage: UploadStage) => void },
): Promise<Messages['FirmwareRequest']> => {
  const total = payloads.reduce((sum, { length }) => sum + length, 0);
  const report = (progress: number) =>
    postMessage(UiMessage(UI.FIRMWARE_PROGRESS, { device: device.toMessageObject(), progress }));

  // The device asks on its screen before it gives up the firmware that it has, and says nothing of it.
  if (device.features?.firmware_present) {
    device.emit(DEVICE.BUTTON, device, { code: 'ButtonRequest_FirmwareUpdate' });
  }

  let uploaded = 0;
  for (const payload of payloads) {
    await typedCall('Initialize', 'Features', { session_id: device.getInternalState() });
    if (!uploaded) onStage('erasing');
    await typedCall('FirmwareErase', 'Success', { length: payload.length });
    if (!uploaded) {
      onStage('uploading');
      report(0);
    }
    await typedCall('FirmwareUpload', 'Success', { payload });
    uploaded += payload.length;
    report(Math.round((uploaded / total) * 100));
  }

  const { message } = await typedCall('FirmwareRequest', 'FirmwareRequest', {});
  report(100);
  return message;
};
