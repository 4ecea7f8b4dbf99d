/*
 * Drives the USB watch and its links against a mocked library whose devices echo each report. The
 * fake devices check the state they are used in: a report sent while the device is closed or its
 * interface unclaimed fails the test, as does opening a device twice. One test follows devices
 * through plugging, sharing and pulling out, the other a link that breaks and is taken over at
 * once.
 */
import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import { DeviceTable } from './DeviceTable.ts';
import { watchUsbDevices } from './watchUsbDevices.ts';

/**
 * Vitest lifts the mock above the imports, so what its factory uses must be hoisted too. The list
 * is read when a watch starts: fill it before that.
 */
const bus = vi.hoisted(() => ({ present: [] as unknown[], usb: undefined as unknown as EventEmitter }));
vi.mock('usb', () => {
  bus.usb = new EventEmitter();
  return { usb: bus.usb, getDeviceList: () => bus.present };
});

/** A device that sends every report back, as an open one does through its endpoints. */
function fakeDevice(serialNumber: string | undefined, product = 0x7e21) {
  let open = false;
  const face = (endpoint: number) => {
    let claimed = false;
    const input = Object.assign(new EventEmitter(), {
      pollActive: false,
      startPoll: () => {
        input.pollActive = true;
      },
      stopPoll: (done: () => void) => {
        input.pollActive = false;
        done();
      },
    });
    const output = {
      transferAsync: async (report: Buffer) => {
        // 63 is the "?" that begins a report.
        expect([open, claimed, report.length, report[0]]).toEqual([true, true, 64, 63]);
        input.emit('data', report);
      },
    };
    return {
      claim: () => {
        claimed = true;
      },
      releaseAsync: async () => {
        // The claim ends a turn late, so a next holder that didn't wait for the release would lose
        // its own claim to it.
        await new Promise(setImmediate);
        claimed = false;
      },
      // The high bit marks the input: for endpoint 1, 0x81 reads and 1 writes.
      endpoint: (address: number) => (address === (endpoint | 0x80) ? input : output),
    };
  };
  const faces = [face(1), face(2)];
  return {
    faces,
    deviceDescriptor: { idVendor: 0x1209, idProduct: product, iSerialNumber: 3 },
    configDescriptor: {
      interfaces: [[], [{ bInterfaceClass: 255, endpoints: [{ bEndpointAddress: 0x82 }] }]],
    },
    interface: (number: number) => faces[number],
    getStringDescriptor: (_index: number, done: (error?: Error, text?: string) => void) =>
      done(undefined, serialNumber),
    // Both links must share one handle, and the last to let go must close it, or the next opening
    // fails here.
    open: () => {
      expect(open).toBe(false);
      open = true;
    },
    close: () => {
      open = false;
    },
  };
}

test('serves devices as they are plugged in and pulled out, over both links', async () => {
  // The second has no serial number and gets a made-up path; the third is left out for its product
  // number.
  bus.present = [fakeDevice('ABC'), fakeDevice(undefined), fakeDevice('mouse', 0x0001)];
  const table = new DeviceTable();
  await watchUsbDevices(table);
  expect(table.list().map(({ path, debug }) => [path, debug])).toEqual([
    ['ABC', true],
    ['bootloader1', true],
  ]);

  // 0x82 is 130, so the frame has 136 bytes. With "##" that is 138, sent as reports of 63, 63 and
  // 12 bytes; the reader has to drop the padding of the third.
  const frame = Buffer.concat([Buffer.from('000200000082', 'hex'), Buffer.alloc(130, 7)]);
  const sessions = [];
  for (const link of ['normal', 'debug'] as const) {
    const id = await table.acquire(link, 'ABC', null);
    sessions.push(id);
    expect(await table.session(link, id).call(frame)).toEqual(frame);
  }
  // The debug link still counts as open, so the device must not be closed here.
  await table.release('normal', sessions[0]!);
  expect(await table.session('debug', sessions[1]!).call(frame)).toEqual(frame);

  // Detaching frees the name at once, so the newcomer gets bootloader1 again and not bootloader2.
  bus.usb.emit('detach', bus.present[1]);
  bus.usb.emit('attach', fakeDevice(''));
  await expect.poll(() => table.list().map(({ path }) => path)).toEqual(['ABC', 'bootloader1']);
});

test('a link that failed ends its calls, and the next holder finds it whole', async () => {
  const device = fakeDevice('ABC');
  bus.present = [device];
  const table = new DeviceTable();
  await watchUsbDevices(table);
  const frame = Buffer.from('000200000000', 'hex');
  // Keeps the device open throughout, so the normal link's release doesn't close the handle.
  await table.acquire('debug', 'ABC', null);

  const failed = table.session('normal', await table.acquire('normal', 'ABC', null));
  const input = device.faces[0]!.endpoint(0x81) as EventEmitter & { pollActive: boolean };
  // The library stops reading after an error.
  input.emit('error', new Error('LIBUSB_TRANSFER_STALL'));
  // With polling off, closing the link skips stopPoll and goes straight to removing its listeners.
  input.pollActive = false;
  await expect(failed.call(frame)).rejects.toThrow('LIBUSB_TRANSFER_STALL');

  // A page that closes doesn't wait for its release, and the next one may be quick.
  const released = table.release('normal', failed.id);
  const next = table.session('normal', await table.acquire('normal', 'ABC', null));
  await released;
  expect(await next.call(frame)).toEqual(frame);
  // A listener left by the failed link would make this two.
  expect(input.listenerCount('data')).toBe(1);
});
