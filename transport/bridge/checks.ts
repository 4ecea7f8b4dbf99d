/*
 * Checks the daemon's parsed replies before the transport uses them. A required field of the wrong
 * type fails the whole reply with one common error, while flags are merely turned into booleans.
 */
import type { DeviceDescriptor } from '../DeviceTransport.ts';

const fail = (): never => {
  throw new Error('Wrong result type.');
};

const recordOf = (reply: unknown) =>
  typeof reply === 'object' && reply !== null ? (reply as Record<string, unknown>) : fail();

const textOf = (value: unknown) => (typeof value === 'string' ? value : fail());

/**
 * A missing session and a null one both mean a free link, and come out as null.
 */
const sessionOf = (value: unknown) => (value === undefined || value === null ? null : textOf(value));

export const checkInfo = (reply: unknown) => {
  const { version, configured } = recordOf(reply);
  return { version: textOf(version), configured: !!configured };
};

export const checkVersion = (reply: unknown) => textOf(reply).trim();

export const checkDevices = (reply: unknown): DeviceDescriptor[] => {
  if (!Array.isArray(reply)) return fail();
  // One bad entry fails the whole list; none is skipped.
  return reply.map(recordOf).map(({ path, session, debugSession, product, vendor, debug }) => ({
    path: textOf(path),
    session: sessionOf(session),
    debugSession: sessionOf(debugSession),
    product,
    vendor,
    debug: !!debug,
  }));
};

/**
 * A session may come as a number, so 5 becomes "5"; unlike in a device list, null fails here.
 */
export const checkAcquire = (reply: unknown) => {
  const { session } = recordOf(reply);
  return typeof session === 'number' ? String(session) : textOf(session);
};
