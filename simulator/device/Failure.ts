import type { DeviceMessage } from './conversation.ts';

/** Ends a conversation with a `Failure` message. */
export class Failure extends Error {
  readonly code: string;

  constructor(code: string, text: string) {
    super(text);
    this.code = code;
  }

  toMessage(): DeviceMessage {
    return { type: 'Failure', message: { code: this.code, message: this.message } };
  }
}

/** The host or the power went away in the middle. */
export class Interruption extends Failure {
  constructor() {
    super('Failure_ActionCancelled', 'Action cancelled by user');
  }
}
