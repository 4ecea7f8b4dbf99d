import type { Device, InEndpoint, Interface, OutEndpoint } from 'usb';
import type { Link, LinkListener, LinkName, PluggedDevice } from './bus.ts';
import type { DeviceTable } from './DeviceTable.ts';

const VENDOR = 0x1209;
const PRODUCTS = new Set([0x7e20, 0x7e21]);
const VENDOR_CLASS = 255;

/** Interface and endpoint number of each link. */
const PLACES: Record<LinkName, { face: number; endpoint: number }> = {
  normal: { face: 0, endpoint: 1 },
  debug: { face: 1, endpoint: 2 },
};

/** A report: "?" and 63 bytes of the frame, which begins with "##". */
const REPORT_SIZE = 64;
const CHUNK_SIZE = REPORT_SIZE - 1;

const OPEN_TRIES = 5;
const OPEN_PAUSE = 100;

/** Keeps the table told of the devices on the USB ports; returns what ends the watch. */
export async function watchUsbDevices(table: DeviceTable): Promise<() => void> {
  const { getDeviceList, usb } = await import('usb');
  const paths = new Map<Device, string>();

  /** A device without a serial number gets the first free one of these. */
  const namelessPath = () => {
    const taken = new Set(paths.values());
    let number = 1;
    while (taken.has(`bootloader${number}`)) number++;
    return `bootloader${number}`;
  };

  const plug = async (device: Device) => {
    const { idVendor, idProduct, iSerialNumber } = device.deviceDescriptor;
    if (idVendor !== VENDOR || !PRODUCTS.has(idProduct) || paths.has(device)) return;
    paths.set(device, '');
    const serialNumber = await readSerialNumber(device, iSerialNumber);
    if (!paths.has(device)) return;
    const path = serialNumber || namelessPath();
    paths.set(device, path);
    table.plug(describe(device, path));
  };
  // A device can be gone again before it is read.
  const attach = (device: Device) => plug(device).catch(() => {});
  const detach = (device: Device) => {
    const path = paths.get(device);
    paths.delete(device);
    if (path) table.unplug(path);
  };

  const present = getDeviceList();
  usb.on('attach', attach);
  usb.on('detach', detach);
  await Promise.all(present.map(attach));
  return () => {
    usb.off('attach', attach);
    usb.off('detach', detach);
  };
}

/** Empty for a device that has none, or that can't be opened. */
async function readSerialNumber(device: Device, index: number): Promise<string> {
  for (let tries = 1; ; tries++) {
    try {
      device.open();
      break;
    } catch {
      // The system may grant access a moment after it tells of the device.
      if (tries === OPEN_TRIES) return '';
      await new Promise((resolve) => setTimeout(resolve, OPEN_PAUSE));
    }
  }
  const text = await new Promise<string | undefined>((resolve) => {
    device.getStringDescriptor(index, (_error, value) => resolve(value));
  });
  device.close();
  return text ?? '';
}

function describe(device: Device, path: string): PluggedDevice {
  let open = 0;
  /** Links whose holders have let go, but that the device still has to give back. */
  let closing: Promise<unknown> = Promise.resolve();
  return {
    path,
    vendor: device.deviceDescriptor.idVendor,
    product: device.deviceDescriptor.idProduct,
    debug: hasDebugLink(device),
    open: async (name, listener) => {
      await closing;
      // Both links go over one handle, which the last one closes.
      if (open === 0) device.open();
      open++;
      const letGo = () => {
        if (--open === 0) device.close();
      };
      try {
        const face = device.interface(PLACES[name].face);
        face.claim();
        const link = new UsbLink(face, PLACES[name].endpoint, listener);
        return {
          send: (frame) => link.send(frame),
          close: () => {
            const closed = link.close().then(letGo);
            closing = Promise.allSettled([closing, closed]);
            return closed;
          },
        };
      } catch (error) {
        letGo();
        throw error;
      }
    },
  };
}

function hasDebugLink(device: Device): boolean {
  try {
    const face = device.configDescriptor?.interfaces[PLACES.debug.face]?.[0];
    const address = face?.endpoints[0]?.bEndpointAddress ?? 0;
    return face?.bInterfaceClass === VENDOR_CLASS && (address & 0x0f) === PLACES.debug.endpoint;
  } catch {
    return false;
  }
}

class UsbLink implements Link {
  #face: Interface;
  #in: InEndpoint;
  #out: OutEndpoint;
  #listener: LinkListener;
  #frame: Buffer[] = [];
  #missing = 0;
  #last: Promise<unknown> = Promise.resolve();
  #failure: Error | undefined;

  constructor(face: Interface, endpoint: number, listener: LinkListener) {
    this.#face = face;
    this.#in = face.endpoint(endpoint | 0x80) as InEndpoint;
    this.#out = face.endpoint(endpoint) as OutEndpoint;
    this.#listener = listener;
    this.#in.on('data', this.#receive);
    this.#in.on('error', this.#fail);
    this.#in.startPoll(1, REPORT_SIZE);
  }

  send(frame: Buffer): Promise<void> {
    const sending = this.#last.then(async () => {
      // Nothing is read any more: an answer would never come.
      if (this.#failure) throw this.#failure;
      const bytes = Buffer.concat([Buffer.from('##'), frame]);
      for (let start = 0; start < bytes.length; start += CHUNK_SIZE) {
        const report = Buffer.alloc(REPORT_SIZE);
        report.write('?');
        bytes.copy(report, 1, start, start + CHUNK_SIZE);
        await this.#out.transferAsync(report);
      }
    });
    this.#last = sending.catch(() => {});
    return sending;
  }

  async close(): Promise<void> {
    // A device that was pulled out refuses all of this, and is closed nevertheless.
    await new Promise<void>((resolve) => {
      if (this.#in.pollActive) this.#in.stopPoll(() => resolve());
      else resolve();
    });
    // The endpoint lives on while the device's other link is open.
    this.#in.off('data', this.#receive);
    this.#in.off('error', this.#fail);
    await this.#face.releaseAsync().catch(() => {});
  }

  #receive = (report: Buffer) => this.#take(report.subarray(1));

  /** The endpoint stops reading after an error. */
  #fail = (error: Error) => {
    this.#failure = error;
    this.#listener.failure(error);
  };

  #take(chunk: Buffer): void {
    if (this.#missing === 0) {
      // Left over from a message that an earlier holder didn't read to its end.
      if (chunk.length < 8 || chunk.toString('latin1', 0, 2) !== '##') return;
      this.#missing = 6 + chunk.readUInt32BE(4);
      chunk = chunk.subarray(2);
    }
    const part = chunk.subarray(0, this.#missing);
    this.#frame.push(part);
    this.#missing -= part.length;
    if (this.#missing > 0) return;
    const frame = Buffer.concat(this.#frame);
    this.#frame = [];
    this.#listener.message(frame);
  }
}
