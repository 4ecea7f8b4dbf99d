/*
 * Sends a decision over the debug link, without any UI of its own. The constructor marks the call
 * as a debug link call and keeps what is to be sent; run checks the device's state, sends it and
 * resolves to a fixed marker, since there is no other result.
 */
import { ERRORS } from '../../constants/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';

export interface DebugLinkDecisionParams {
  yes_no?: boolean;
  up_down?: boolean;
  input?: string;
}

/** Answers for the person what the device asks during another call. */
export class DebugLinkDecision extends AbstractMethod<DebugLinkDecisionParams, { debugLink: true }> {
  private readonly params: { yes_no?: boolean; input?: string };

  constructor(message: CallMessage<DebugLinkDecisionParams>) {
    super(message);
    this.requiredPermissions = ['management'];
    this.useUi = false;
    this.debugLink = true;

    const { payload } = message;
    validateParams(payload, [
      { name: 'yes_no', type: 'boolean' },
      { name: 'up_down', type: 'boolean' },
      { name: 'input', type: 'string' },
    ]);
    this.params = { yes_no: payload.yes_no, input: payload.input };
  }

  async run() {
    if (!this.device.hasDebugLink) throw ERRORS.TypedError('Runtime', 'Device is not a debug link');
    // This method doesn't acquire the device itself, so a device that isn't in use here is refused
    // before anything is sent.
    if (!this.device.isUsedHere()) {
      throw ERRORS.TypedError('Runtime', 'DebugLinkDecision: Device is not acquired!');
    }
    await this.device.getCommands().debugLinkDecision(this.params);
    return { debugLink: true as const };
  }
}
