/** A session has ended without its holder's doing: the cable was pulled, or somebody else has the device. */
export class SessionLostError extends Error {
  override name = 'SessionLostError';

  constructor(
    readonly reason: 'unplugged' | 'taken',
    message = 'Device released or disconnected',
  ) {
    super(message);
  }
}
