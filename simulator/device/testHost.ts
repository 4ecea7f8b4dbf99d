/*
 * Plays host and person against a software device, with the daemon in between. Messages are
 * encoded to hexadecimal, posted to the daemon under the current session and decoded from its
 * answer, while button presses and typing go straight to the device's control interface. A
 * scripted run weaves the two together. The session is shared by all calls and is taken before the
 * host is handed out.
 */
import { decodeMessage, encodeMessage } from './codec.ts';
import type { DeviceState } from './control.ts';
import type { DeviceMessage } from './conversation.ts';
import { type StartedDaemon, startDaemon } from './startDaemon.ts';
import { type DeviceOptions, type StartedDevice, startDevice } from './startDevice.ts';

type Fields = DeviceMessage['message'];

/** What host and person say, one after the other, each an answer to the device's next question. */
export type Step =
  | { press: true; see?: (shown: DeviceState) => void }
  | { refuse: true }
  | { type: string }
  /** The host's next message, made from what the device shows. */
  | { send: string; message: Fields | ((shown: DeviceState) => Fields) };

export const words =
  'abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon about';

/** A host that speaks to a software device through the daemon, both started for it. */
export async function startHost(options: DeviceOptions = {}) {
  // The device starts first, as the daemon is told its port.
  const device = await startDevice(options);
  const daemon = await startDaemon({ devices: [device.port] });
  return connectHost(device, daemon);
}

export async function connectHost(device: StartedDevice, daemon: StartedDaemon) {
  const request = async (path: string, body?: string) => {
    const response = await fetch(daemon.url + path, { method: 'POST', ...(body && { body }) });
    const text = await response.text();
    // A failed request has a JSON body, and its error text becomes the message of the exception.
    if (!response.ok) throw new Error(JSON.parse(text).error);
    return text;
  };
  const frame = (type: string, message: Fields) => encodeMessage({ type, message }).toString('hex');
  const read = (hex: string) => decodeMessage(Buffer.from(hex, 'hex'));
  // This is the text for no session, which fits into the URLs as it stands; acquire replaces it.
  let session = 'null';

  const host = {
    device,
    daemon,
    request,
    list: async () => JSON.parse(await request('/enumerate')),
    /** Takes the device as soon as it is there. */
    acquire: async () => {
      // The empty list says that the host knows of no device yet. Only the first entry of the
      // answer is used, and its present session, null if free, goes into the next URL as the one
      // to take over from.
      const [{ session: holder }] = JSON.parse(await request('/listen', '[]'));
      ({ session } = JSON.parse(await request(`/acquire/${device.port}/${holder}`)));
      return session;
    },
    release: () => request(`/release/${session}`),
    call: async (type: string, message: Fields = {}) =>
      read(await request(`/call/${session}`, frame(type, message))),
    // Unlike call, this reads no reply from the device.
    post: async (type: string, message: Fields = {}) => {
      await request(`/post/${session}`, frame(type, message));
    },
    /** Sends a request and goes through the steps; gives the last reply. */
    run: async (type: string, message: Fields, ...steps: Step[]) => {
      let reply = await host.call(type, message);
      for (const step of steps) {
        // A send step answers whatever the device said last. When its message is a function, it is
        // made from the state at that moment, after the earlier steps have taken effect.
        if ('send' in step) {
          const fields =
            typeof step.message === 'function' ? step.message(await device.state()) : step.message;
          reply = await host.call(step.send, fields);
        } else {
          // A person can act only on a button request. Anything else, such as a failure, ends the
          // run early and is returned, with the remaining steps skipped.
          if (reply.type !== 'ButtonRequest') return reply;
          // The acknowledgement isn't awaited yet: its reply comes only after the person has
          // acted, so waiting here would block the step that brings it about.
          const next = host.call('ButtonAck');
          // Acting before the device waits for someone would come too early, so its state is
          // polled until it does.
          const shown = await waitFor(async () => {
            const state = await device.state();
            return state.waits && state;
          });
          // The screen is looked at before the press, while the question is still on it.
          if ('press' in step) step.see?.(shown);
          if ('type' in step) await device.control('type', step.type);
          else await device.control('press' in step ? 'press' : 'refuse');
          reply = await next;
        }
      }
      return reply;
    },
    stop: async () => {
      await Promise.all([device.stop(), daemon.stop()]);
    },
  };
  await host.acquire();
  return host;
}

/**
 * Looks up to 500 times with 10 ms between, so about five seconds plus the time of the looks. Any
 * falsy result, 0 and empty text too, counts as not there yet, and an error thrown by look ends
 * the wait at once.
 */
export async function waitFor<T>(look: () => Promise<T>): Promise<NonNullable<T>> {
  for (let tries = 0; tries < 500; tries++) {
    const seen = await look();
    if (seen) return seen;
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  throw new Error('waited in vain');
}
