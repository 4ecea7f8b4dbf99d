/*
 * Drives DeviceList without hardware, through a stub transport, a fake USB object or no transport
 * at all. Fake timers step through its pauses and limits, while listeners record which events
 * reach the host. The cases cover devices that can't be read, a start that must not hang, and the
 * waiting time after a device vanishes during a call. One test only compares the configured USB
 * ids with the transport's filters.
 */
import { type DeviceTransport, Lowlevel, USB_FILTERS, WebUsb } from '@orvel/transport';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ConnectSettings, DataManager } from '../data/index.ts';
import type { Device } from './Device.ts';
import { DeviceList } from './DeviceList.ts';

// The DeviceList constructor reads settings and messages from DataManager, so this has to be
// loaded before any list is made.
beforeAll(() => DataManager.load(ConnectSettings.parse({ popup: false, pendingTransportEvent: true })));
afterEach(() => {
  vi.useRealTimers();
});

/**
 * As `listen` it keeps the stream at its first list of devices; as `acquire` it plays a device
 * that hangs.
 */
const never = () => new Promise(() => undefined);

/** A list with one free device, which is taken as `acquire` has it. */
const createList = (acquire: () => Promise<unknown>) => {
  const transport = {
    init: async () => undefined,
    configure: async () => undefined,
    setBridgeLatestVersion: () => undefined,
    // With no session the device counts as free, so the list tries to read it instead of entering
    // it as held by another program.
    enumerate: async () => [{ path: '1', session: null, debugSession: null, debug: false }],
    listen: never,
    acquire,
    stop: () => undefined,
  };
  return new DeviceList([transport as unknown as DeviceTransport]);
};

test('a device without access rights arrives as unreadable, once', async () => {
  vi.useFakeTimers();
  const list = createList(() => Promise.reject(new Error('LIBUSB_ERROR_ACCESS')));
  const entered = vi.fn();
  list.on('device-connect_unacquired', entered);
  await list.init();
  // Ten seconds leave room for further attempts, so a second event would show up in the calls.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(entered.mock.calls).toMatchObject([[{ type: 'unreadable', error: 'LIBUSB_ERROR_ACCESS' }]]);
  list.dispose();
});

test("a device that can't even be taken doesn't keep the host from starting", async () => {
  vi.useFakeTimers();
  const list = createList(never);
  const started = vi.fn();
  list.on('transport-start', started);
  await list.init();
  // The start limit is 10,000 ms: at 9,000 the host still waits, and the next 1,000 reach the
  // limit.
  await vi.advanceTimersByTimeAsync(9000);
  expect(started).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(started).toHaveBeenCalledOnce();
  list.dispose();
});

test('over USB, devices that the page may not open or talk to are listed as unreadable', async () => {
  vi.useFakeTimers();
  const [hid, ids] = USB_FILTERS;
  const open = () => Promise.reject(new DOMException('Access denied.', 'SecurityError'));
  const devices = [hid, { ...ids, serialNumber: 'A', configurations: [], open, close: async () => {} }];
  // `getDevices` hands out the same array each time, so the later `shift` looks like unplugging
  // the HID device.
  const usb = Object.assign(new EventTarget(), { getDevices: async () => devices });
  const list = new DeviceList([new Lowlevel(new WebUsb(usb as unknown as USB))]);
  await list.init();
  await vi.advanceTimersByTimeAsync(5000);
  expect(list.getTransportInfo()).toEqual({ type: 'WebUsbPlugin', version: '', outdated: false });
  expect(list.asArray()).toMatchObject([
    { type: 'unreadable', path: 'unreadable', error: 'HID_DEVICE' },
    { type: 'unreadable', path: 'A', error: 'Access denied.' },
  ]);

  const gone = vi.fn();
  list.on('device-disconnect', gone);
  devices.shift();
  await vi.advanceTimersByTimeAsync(500);
  // Only the HID entry goes; the device with path A stays listed and causes no event.
  expect(gone.mock.calls).toMatchObject([[{ path: 'unreadable' }]]);
  list.dispose();
});

test('the configuration names the ids that are listed', () => {
  const { webusb } = DataManager.getConfig();
  // The plus turns ids written as text into numbers, for instance '0x10' into 16.
  const ids = webusb.map(({ vendorId, productId }) => ({ vendorId: +vendorId, productId: +productId }));
  expect(ids).toEqual(USB_FILTERS);
});

/**
 * Has just what the penalty key needs: an id, initialized, and not in bootloader mode.
 */
const device = (device_id: string) =>
  ({ features: { device_id }, isInitialized: () => true, isBootloader: () => false }) as unknown as Device;

test('a device that vanishes during calls has to wait longer each time, until a call succeeds', () => {
  const list = new DeviceList([]);
  const add = (id: string) => {
    list.addAuthPenalty(device(id));
    return list.getAuthPenalty();
  };
  // The first penalty is 2000 and each further one adds 500. The seventh reaches 5000, and the
  // eighth would be 5500 but is capped.
  expect(['A', 'A', 'A', 'A', 'A', 'A', 'A', 'A'].map(add)).toEqual([
    2000, 2500, 3000, 3500, 4000, 4500, 5000, 5000,
  ]);
  // B starts at its own 2000 while A still holds 5000. The list reports the highest penalty, so
  // B's shows only after A is removed, and an empty list gives 0.
  add('B');
  list.removeAuthPenalty(device('A'));
  expect(list.getAuthPenalty()).toBe(2000);
  list.removeAuthPenalty(device('B'));
  expect(list.getAuthPenalty()).toBe(0);
});
