/*
 * Checks the settings a caller passes and sends them to the device together in one `ApplySettings`
 * message. Every setting is optional. The constructor prepares the message, while the base class
 * asks the user with `question` if it has to, sends it and waits for `Success`.
 */
import type { CallMessage } from '../../message/index.ts';
import { validateParams } from '../../utils/validateParams.ts';
import { ManagementMethod, PROCEED } from '../ManagementMethod.ts';

export interface ApplySettingsParams {
  language?: string;
  label?: string;
  use_passphrase?: boolean;
  /** The image in hexadecimal digits. */
  homescreen?: string;
  /** Only old firmware knew it: accepted, and sent no more. */
  passphrase_source?: number;
  passphrase_always_on_device?: boolean;
  auto_lock_delay_ms?: number;
  display_rotation?: number;
  /**
   * The three values are a matter of the type; at run time the constructor checks that this is a
   * string.
   */
  safety_checks?: 'Strict' | 'PromptAlways' | 'PromptTemporarily';
  experimental_features?: boolean;
}

export class ApplySettings extends ManagementMethod<'ApplySettings', ApplySettingsParams> {
  constructor(message: CallMessage<ApplySettingsParams>) {
    const { payload } = message;
    validateParams(payload, [
      { name: 'language', type: 'string' },
      { name: 'label', type: 'string' },
      { name: 'use_passphrase', type: 'boolean' },
      { name: 'homescreen', type: 'string' },
      { name: 'passphrase_source', type: 'number' },
      { name: 'passphrase_always_on_device', type: 'boolean' },
      { name: 'auto_lock_delay_ms', type: 'number' },
      { name: 'display_rotation', type: 'number' },
      { name: 'safety_checks', type: 'string' },
      { name: 'experimental_features', type: 'boolean' },
    ]);
    // The fields are named one by one, so that nothing else from the payload reaches the device. A
    // new setting therefore needs its place in the interface, in the checks above and here.
    super(message, 'ApplySettings', {
      language: payload.language,
      label: payload.label,
      use_passphrase: payload.use_passphrase,
      homescreen: payload.homescreen,
      passphrase_always_on_device: payload.passphrase_always_on_device,
      auto_lock_delay_ms: payload.auto_lock_delay_ms,
      display_rotation: payload.display_rotation,
      safety_checks: payload.safety_checks,
      experimental_features: payload.experimental_features,
    });
  }

  override question() {
    return { label: 'Do you really want to change device settings?', customConfirmButton: PROCEED };
  }
}
