/*
 * Sends the number in `flags` to the device in one message; the base class does the exchange and
 * puts the question below to the user where one is needed.
 */
import type { CallMessage } from '../../message/index.ts';
import { validateParams } from '../../utils/validateParams.ts';
import { ManagementMethod, PROCEED } from '../ManagementMethod.ts';

export interface ApplyFlagsParams {
  flags: number;
}

export class ApplyFlags extends ManagementMethod<'ApplyFlags', ApplyFlagsParams> {
  constructor(message: CallMessage<ApplyFlagsParams>) {
    const { payload } = message;
    // Runs before `super`, so a missing or wrong `flags` ends the construction before there is a
    // method.
    validateParams(payload, [{ name: 'flags', type: 'number', obligatory: true }]);
    super(message, 'ApplyFlags', { flags: payload.flags });
  }

  override question() {
    return { label: 'Do you really want to apply flags?', customConfirmButton: PROCEED };
  }
}
