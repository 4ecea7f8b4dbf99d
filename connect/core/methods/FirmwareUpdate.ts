import { isImageFor, modifyFirmware } from '@orvel/firmware-rollout';
import { ERRORS, UI } from '../../constants/index.ts';
import type { Messages } from '../../device/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';
import { downloadFirmware } from './downloadFirmware.ts';
import { ensureRunning } from './helpers/ensureRunning.ts';
import { type UploadStage, uploadFirmware } from './uploadFirmware.ts';

export interface FirmwareUpdateParams {
  /** An image to install in place of a release. */
  binary?: ArrayBuffer | Uint8Array;
  /** The release to install; without it, the latest. */
  version?: number[];
  // Accepted, and without effect.
  btcOnly?: boolean;
  baseUrl?: string;
  intermediary?: boolean;
}

const toBytes = (binary: ArrayBuffer | Uint8Array) =>
  binary instanceof Uint8Array ? binary : new Uint8Array(binary);

/** Installs firmware on a device in bootloader mode. */
export class FirmwareUpdate extends AbstractMethod<FirmwareUpdateParams, Messages['FirmwareRequest']> {
  private readonly binary?: Uint8Array;
  private readonly version?: number[];
  private stage?: UploadStage;
  private cancellation?: Error;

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
    this.version = payload.version;
  }

  override takeOverCancel(error: Error) {
    // The button may have been pressed already: only the device knows whether it is too late.
    if (this.stage === 'erasing') {
      this.cancellation = error;
      this.device.commands?.cancel().catch(() => undefined);
    }
    return this.stage !== undefined;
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
    const images = this.binary ? [this.binary] : await downloadFirmware(features.major_version, this.version);
    const payloads = images.map((fw) => modifyFirmware({ fw, features }));
    // From here on the device is without firmware until the last byte has arrived.
    if (!payloads.every((fw) => isImageFor({ fw, features }))) {
      throw this.binary
        ? ERRORS.invalidParameter('Parameter "binary" is no firmware of this device.')
        : ERRORS.TypedError('Method_FirmwareUpdate_DownloadFailed');
    }

    ensureRunning(commands);
    try {
      return await uploadFirmware(commands.typedCall.bind(commands), this.postMessage, device, {
        payloads,
        onStage: (stage) => (this.stage = stage),
      });
    } catch (error) {
      throw (this.stage === 'erasing' && this.cancellation) || error;
    }
  }
}
