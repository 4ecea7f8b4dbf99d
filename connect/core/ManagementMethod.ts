import type { MessageInput, MessageName, Messages } from '../device/index.ts';
import type { CallMessage } from '../message/index.ts';
import { AbstractMethod, type Confirmation } from './AbstractMethod.ts';

/** A method that configures the device with one message, which the device answers with its `Success`. */
export abstract class ManagementMethod<
  Name extends MessageName,
  Params extends object = object,
> extends AbstractMethod<Params, Messages['Success']> {
  protected params: MessageInput<Name>;

  constructor(
    message: CallMessage<Params>,
    private readonly request: Name,
    params: MessageInput<Name>,
  ) {
    super(message);
    this.requiredPermissions = ['management'];
    this.useDeviceState = false;
    this.params = params;
  }

  /** What a host that isn't trusted has to ask the user; nothing when the device asks by itself. */
  protected question?(): Omit<Confirmation, 'view'>;

  override async confirmation() {
    return this.question ? this.confirm({ view: 'device-management', ...this.question() }) : true;
  }

  /** The device as the user knows it. */
  protected getDeviceLabel() {
    return this.device.toMessageObject().label;
  }

  async run() {
    const commands = this.device.getCommands();
    try {
      return (await commands.typedCall(this.request, 'Success', this.params)).message;
    } catch (error) {
      // A backup or a recovery that has failed has changed the device all the same.
      const isFailure = (error as { code?: string }).code?.startsWith('Failure_');
      if (isFailure && !commands.isDisposed()) await this.device.getFeatures().catch(() => undefined);
      throw error;
    }
  }
}

export const PROCEED = { className: 'confirm', label: 'Proceed' };
