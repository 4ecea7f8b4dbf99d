/*
 * Reads the state of a device over its debug link and returns it with a marker added, without any
 * UI. A device that has no debug link is refused before the request.
 */
import { ERRORS } from '../../constants/index.ts';
import type { Messages } from '../../device/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { AbstractMethod } from '../AbstractMethod.ts';

/** What a device with a debug link keeps to itself otherwise. */
export class DebugLinkGetState extends AbstractMethod<
  object,
  Messages['DebugLinkState'] & { debugLink: true }
> {
  constructor(message: CallMessage<object>) {
    super(message);
    this.requiredPermissions = ['management'];
    this.useUi = false;
    this.debugLink = true;
  }

  async run() {
    if (!this.device.hasDebugLink) throw ERRORS.TypedError('Runtime', 'Device is not a debug link');
    const state = await this.device.getCommands().debugLinkGetState();
    // The marker comes after the spread, so no field of the state can replace it.
    return { ...state, debugLink: true as const };
  }
}
