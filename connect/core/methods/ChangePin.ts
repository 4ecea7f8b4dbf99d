/*
 * Has the device set or remove its PIN. There is no `question`, so the `confirmation` of the base
 * class agrees at once and the host's user isn't asked.
 */
import type { CallMessage } from '../../message/index.ts';
import { validateParams } from '../../utils/validateParams.ts';
import { ManagementMethod } from '../ManagementMethod.ts';

export interface ChangePinParams {
  /** Takes the PIN off; otherwise a new one is set. */
  remove?: boolean;
}

export class ChangePin extends ManagementMethod<'ChangePin', ChangePinParams> {
  constructor(message: CallMessage<ChangePinParams>) {
    const { payload } = message;
    validateParams(payload, [{ name: 'remove', type: 'boolean' }]);
    super(message, 'ChangePin', { remove: payload.remove });
  }
}
