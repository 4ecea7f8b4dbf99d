import type { DeviceTransport } from '@orvel/transport';
import { HostLink } from '../core/HostLink.ts';
import type { OpenCore } from './createClient.ts';

export interface Surroundings {
  /** The origins of the core's page and of its host, as they would be in a browser. */
  origin?: string;
  hostOrigin?: string;
  createTransports?: () => DeviceTransport[];
}

/** Runs the core in this very program, without any page: for tests and scripts. */
export const openHere =
  ({ origin = 'http://localhost', hostOrigin = origin, createTransports }: Surroundings = {}): OpenCore =>
  async (_settings, onMessage) => {
    // Like two pages, the two sides share no objects and hear each other only later.
    const send = <Message>(message: Message, receive: (copy: Message) => void) => {
      setTimeout(receive, 0, structuredClone(message));
    };
    const link = new HostLink({
      origin,
      referrer: '',
      createTransports,
      postToHost: (message) => send(message, onMessage),
    });
    return {
      post: (message) => send(message, (data) => link.onMessage({ data, origin: hostOrigin })),
      close: () => link.dispose(),
    };
  };
