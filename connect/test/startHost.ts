// biome-ignore lint/style/noRestrictedImports: part of the tests, which run on the software device
import { createUsb, type DeviceOptions, startDaemon, startDevice } from '@orvel/simulator';
import { BridgeV2, type DeviceTransport, Lowlevel, WebUsb } from '@orvel/transport';
import { type ClientSettings, createClient } from '../client/createClient.ts';
import { openHere, type Surroundings } from '../client/openHere.ts';
import { BLOCKCHAIN_EVENT, DEVICE, DEVICE_EVENT, TRANSPORT_EVENT, UI, UI_EVENT } from '../constants/index.ts';
import type { CoreEventMessage, Payload } from '../message/index.ts';

export const SEED =
  'abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon abandon about';

/** Hosts on the ports of this computer come first: they get a new device without a pause. */
const ORIGIN = 'http://localhost:8000';

const STREAMS = [UI_EVENT, DEVICE_EVENT, TRANSPORT_EVENT, BLOCKCHAIN_EVENT];

export const settings: ClientSettings = {
  manifest: { email: 'tests@orvel.example', appUrl: 'tests' },
  popup: false,
  webusb: false,
  transportReconnect: true,
  pendingTransportEvent: true,
};

export const TRANSPORTS = ['bridge', 'usb'] as const;

interface Options extends DeviceOptions {
  transport?: (typeof TRANSPORTS)[number];
  settings?: Partial<ClientSettings>;
  surroundings?: Surroundings;
  /** Ports of further devices at the same daemon. */
  others?: number[];
}

/** A host with the core in this program, connected to a software device that is started for it. */
export async function startHost({
  transport,
  settings: changes,
  surroundings,
  others = [],
  ...options
}: Options = {}) {
  const device = await startDevice({ seed: SEED, auto: true, ...options });
  const daemon = await startDaemon({ devices: [device.port, ...others] });
  /** The way to the devices of one more program, or page. */
  const createTransport = (): DeviceTransport =>
    transport === 'usb'
      ? new Lowlevel(new WebUsb(createUsb(daemon.url) as unknown as USB))
      : new BridgeV2(daemon.url);
  const connect = createClient(
    openHere({ origin: ORIGIN, createTransports: () => [createTransport()], ...surroundings }),
  );

  /** Everything that the core has said. */
  const events: CoreEventMessage[] = [];
  for (const stream of STREAMS) connect.on(stream, (event) => events.push(event));

  /** The payload of the next event of a type; of one that has happened already with `from` 0. */
  const next = (type: string, from = events.length) =>
    waitFor(() => events.slice(from).find((event) => event.type === type), type).then(
      ({ payload }): Payload => payload,
    );

  /** Answers a question of the core whenever it is asked, until the returned function is called. */
  const answer = (question: string, type: string, give: (payload: Payload) => unknown) => {
    const listener = async (payload: Payload) => {
      try {
        connect.uiResponse({ type, payload: await give(payload) });
      } catch {
        // The device was unplugged before the answer was known.
      }
    };
    connect.on(question, listener);
    return () => connect.off(question, listener);
  };

  // Over USB the host is asked even when there is no choice.
  connect.on(UI.SELECT_DEVICE, ({ webusb, devices }) => {
    if (webusb && devices.length === 1)
      connect.uiResponse({ type: UI.RECEIVE_DEVICE, payload: { device: devices[0] } });
  });

  const path = String(device.port);
  await connect.init({ ...settings, ...changes });
  return {
    device,
    daemon,
    connect,
    events,
    path,
    next,
    answer,
    createTransport,
    connected: () => next(DEVICE.CONNECT, 0),
    stop: async () => {
      connect.dispose();
      await Promise.all([device.stop(), daemon.stop()]);
    },
  };
}

export async function waitFor<Found>(
  look: () => Found | Promise<Found>,
  what = 'something',
  limit = 30_000,
): Promise<NonNullable<Found>> {
  const end = Date.now() + limit;
  while (Date.now() < end) {
    const found = await look();
    if (found) return found;
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  throw new Error(`Waited in vain for ${what}`);
}
