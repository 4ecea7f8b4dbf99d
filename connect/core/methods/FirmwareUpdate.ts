import { modifyFirmware } from '@orvel/firmware-rollout';
import { ERRORS, UI } from '../../constants/index.ts';
import type { Messages } from '../../device/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';
import { downloadFirmware } from './downloadFirmware.ts';
import { ensureRunning } from './helpers/ensureRunning.ts';
import { uploadFirmware } from './uploadFirmware.ts';

export interface FirmwareUpdateParams {
  /** An image to install in place of the latest release. */
  binary?: ArrayBuffer | Uint8Array;
  // Accepted from hosts that name a release; it is always the latest that is installed.
  version?: number[];
  btcOnly?: boolean;
  baseUrl?: string;
  intermediary?: boolean;
}

const MAX_SIZE = 4 * 1024 * 1024;
const LEGACY_HEADER_SIZE = 256;

const toBytes = (binary: ArrayBuffer | Uint8Array) =>
  binary instanceof Uint8Array ? binary : new Uint8Array(binary);

const magicAt = (image: Uint8Array, offset: number) =>
  String.fromCharCode(...image.subarray(offset, offset + 4));

/** Whether the model can run the image; old bootloaders of the first one get it behind a header. */
const isImageFor = (model: number, image: Uint8Array) => {
  if (image.length > MAX_SIZE) return false;
  if (model === 2) return magicAt(image, 0) === 'QVXV';
  return magicAt(image, magicAt(image, 0) === 'QVXR' ? LEGACY_HEADER_SIZE : 0) === 'QVXF';
};

/** Installs firmware on a device in bootloader mode. */
export class FirmwareUpdate extends AbstractMethod<
  FirmwareUpdateParams,
  Messages['FirmwareRequest'] | undefined
> {
  private readonly binary?: Uint8Array;

  constructor(message: CallMessage<FirmwareUpdateParams>) {
    super(message);
    this.requiredPermissions = ['management'];
    this.allowDeviceMode = [UI.BOOTLOADER, UI.INITIALIZE];
    this.requireDeviceMode = [UI.BOOTLOADER];
    this.skipFirmwareCheck = true;
    this.useEmptyPassphrase = true;
    this.useDeviceState = false;
    // The device restarts after the last image, and can't be asked any more.
    this.skipFinalReload = true;

    const { payload } = message;
    validateParams(payload, [
      { name: 'version', type: 'array' },
      { name: 'btcOnly', type: 'boolean' },
      { name: 'baseUrl', type: 'string' },
      { name: 'binary', type: 'array-buffer' },
      { name: 'intermediary', type: 'boolean' },
    ]);
    if (payload.binary) this.binary = toBytes(payload.binary);
  }

  override confirmation() {
    return this.confirm({
      view: 'device-management',
      customConfirmButton: { className: 'wipe', label: 'Proceed' },
      label: 'Do you want to update firmware? Never do this without your recovery card.',
    });
  }

  async run() {
    const { device } = this;
    const features = device.features!;
    const commands = device.getCommands();
    const images = this.binary ? [this.binary] : await downloadFirmware(features.major_version);
    const payloads = images.map((fw) => modifyFirmware({ fw, features }));
    // From here on the device is without firmware until the last byte has arrived.
    if (!payloads.every((image) => isImageFor(features.major_version, image))) {
      throw this.binary
        ? ERRORS.TypedError('Method_InvalidParameter', 'Parameter "binary" is no firmware of this device.')
        : ERRORS.TypedError('Method_FirmwareUpdate_DownloadFailed');
    }

    ensureRunning(commands);
    return uploadFirmware(commands.typedCall.bind(commands), this.postMessage, device, { payloads });
  }
}
