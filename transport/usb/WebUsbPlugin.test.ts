/*
 * Plays plugging, claiming and transfers to WebUsbPlugin with mocked devices, so that no real USB
 * is touched. The fake `getDevices` returns the test's own array, and changing that array between
 * two listings stands for pulling or plugging a cable. Paths come from a listing, so a test has to
 * list before it can connect or transfer. Where pauses matter, fake timers step through them, and
 * the real ones return after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { WebUsbPlugin } from './WebUsbPlugin.ts';

afterEach(() => {
  vi.useRealTimers();
});

const succeed = () => vi.fn(async () => {});
/**
 * Without arguments this is an empty report, which `receive` takes as nothing yet and reads again.
 */
const report = (...bytes: number[]) => ({ status: 'ok', data: new DataView(Uint8Array.from(bytes).buffer) });

const createDevice = (serialNumber: string | null, fields: object = {}) => ({
  vendorId: 0x1209,
  productId: 0x7e21,
  serialNumber,
  configurations: [],
  open: succeed(),
  close: succeed(),
  selectConfiguration: succeed(),
  reset: succeed(),
  claimInterface: succeed(),
  releaseInterface: succeed(),
  transferIn: vi.fn(),
  transferOut: vi.fn(),
  ...fields,
});

const createPlugin = (devices: object[]) => {
  const plugin = new WebUsbPlugin({ getDevices: async () => devices } as unknown as USB);
  return { plugin, list: async () => (await plugin.enumerate()).map(({ path }) => path) };
};

const connect = async () => {
  const device = createDevice('A');
  const { plugin, list } = createPlugin([device]);
  await list();
  await plugin.connect('A', false, true);
  return { plugin, device };
};

test('a browser without WebUSB is told apart at the start', async () => {
  await expect(new WebUsbPlugin().init()).rejects.toThrow('WebUSB is not available on this browser.');
});

test('a bootloader keeps its path while it is plugged in, and hands it to no other device', async () => {
  // Null and an empty serial number both lead to a numbered path, while vendor 1 matches no filter
  // and is left out.
  const devices = [
    createDevice(null),
    createDevice(''),
    createDevice('A'),
    createDevice('B', { vendorId: 1 }),
  ];
  const { list } = createPlugin(devices);
  expect(await list()).toEqual(['bootloader1', 'bootloader2', 'A']);
  devices.shift();
  devices.push(createDevice(null));
  // The path bootloader1 was just left and still counts as used in this listing, so the newcomer
  // gets number 3.
  expect(await list()).toEqual(['bootloader2', 'A', 'bootloader3']);
});

test('a device that was plugged in again between two listings is seen to go', async () => {
  const devices = [createDevice('A')];
  const { list } = createPlugin(devices);
  await list();
  // Devices are compared by identity: the new object finds "A" still taken, is skipped once, and
  // is listed the next time.
  devices[0] = createDevice('A');
  expect([await list(), await list()]).toEqual([[], ['A']]);
});

test.each([
  [255, true],
  [3, false],
])('a second interface of class %i is a debug link: %s', async (interfaceClass, debug) => {
  const interfaces = [{}, { alternates: [{ interfaceClass, endpoints: [{ endpointNumber: 2 }] }] }];
  const { plugin } = createPlugin([createDevice('A', { configurations: [{ interfaces }] })]);
  expect(await plugin.enumerate()).toEqual([{ path: 'A', debug }]);
});

test('connecting is tried five times, and leaves nothing open when it fails', async () => {
  vi.useFakeTimers();
  const device = createDevice('A');
  device.claimInterface.mockRejectedValue(new DOMException('Unable to claim interface.', 'NetworkError'));
  const { plugin, list } = createPlugin([device]);
  await list();
  // The expectation is attached before the timers run, or the rejection would come with nobody
  // handling it.
  const failed = expect(plugin.connect('A', true, false)).rejects.toMatchObject({ name: 'NetworkError' });
  await vi.runAllTimersAsync();
  await failed;
  expect(device.claimInterface.mock.calls).toEqual(Array(5).fill([1]));
  expect(device.reset).not.toHaveBeenCalled();
  // No claim succeeded, so the final disconnect has nothing to release and goes straight to
  // closing.
  expect(device.close).toHaveBeenCalledOnce();
});

test.each([
  ['a stall', async () => ({ status: 'stall' }), { message: expect.stringContaining('"stall"') }],
  [
    'another first byte',
    async () => report(0, 35, 35),
    { message: expect.stringContaining('another protocol') },
  ],
  [
    'a lost device, in whatever words',
    () => Promise.reject(new DOMException('The device was disconnected.', 'NotFoundError')),
    { reason: 'unplugged', message: 'Action was interrupted.' },
  ],
])('a transfer fails on %s', async (name, transfer, error) => {
  const { plugin, device } = await connect();
  device.transferIn.mockImplementation(transfer);
  device.transferOut.mockImplementation(transfer);
  await expect(plugin.receive('A', false)).rejects.toMatchObject(error);
  // Only `receive` looks at the first byte; with status "ok" a send would succeed.
  if (name !== 'another first byte') {
    await expect(plugin.send('A', Uint8Array.of(1), false)).rejects.toMatchObject(error);
  }
});

test('empty reads are repeated with pauses, and never under the next claim', async () => {
  const { plugin, device } = await connect();
  vi.useFakeTimers();
  device.transferIn.mockResolvedValue(report());
  const abandoned = expect(plugin.receive('A', false)).rejects.toThrow('Action was interrupted.');
  // Reads happen at 0, 10, and so on up to 90 ms, which makes ten; the next is due at 100.
  await vi.advanceTimersByTimeAsync(95);
  expect(device.transferIn).toHaveBeenCalledTimes(10);

  await plugin.disconnect('A', false, true);
  await plugin.connect('A', false, true);
  const reading = plugin.receive('A', false);
  // The new read has already drawn an empty report and tries again at 105 ms. The abandoned one
  // wakes at 100, and would swallow this report if it didn't notice that its claim was replaced.
  device.transferIn.mockResolvedValueOnce(report(63, 7));
  await vi.advanceTimersByTimeAsync(10);
  await abandoned;
  expect(await reading).toEqual(Uint8Array.of(7));
});
