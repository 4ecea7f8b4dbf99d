/*
 * Follows one device through its first connection, a plain `getFeatures` call, failures, and being
 * unplugged and plugged in again. The tests share the host and the device and depend on their
 * order: the first one looks at the events from the very start, and those that unplug the device
 * bring it back before they end.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { resolveAfter } from '../env/promiseUtils.ts';
import { startHost } from '../test/startHost.ts';
import { GetFeatures } from './methods/GetFeatures.ts';

let host: Awaited<ReturnType<typeof startHost>>;

beforeAll(async () => {
  host = await startHost({ label: 'Savings' });
});
afterAll(() => host.stop());

test('a host hears of the device before the transport has started for it, and reads it', async () => {
  const report = await host.connected();
  expect(report).toMatchObject({
    type: 'acquired',
    path: host.path,
    label: 'Savings',
    status: 'available',
    mode: 'normal',
  });
  await host.next('transport-start', 0);
  // Keeps the types that contain "connect" or "start"; other events may come between them without
  // harm.
  const order = host.events.map(({ type }) => type).filter((type) => /connect|start/.test(type!));
  expect(order).toEqual(['device-connect', 'transport-start']);

  // Remembers where the list ends, so that the events of the connection aren't counted with those
  // of the call.
  const from = host.events.length;
  const response = await host.connect.getFeatures();
  expect(response).toMatchObject({
    success: true,
    payload: {
      label: 'Savings',
      initialized: true,
      capabilities: expect.arrayContaining(['Capability_Bitcoin']),
    },
  });
  const types = host.events.slice(from).map(({ type }) => type);
  expect(types).toEqual(['device-changed', 'device-changed', 'ui-close_window']);
});

test.each([
  ['a path without device', { device: { path: 'x' } }, 'Device_NotFound'],
  ['the path of a device that is unplugged', { device: { path: '' } }, 'Device_NotFound'],
  ['a method that needs the bootloader', undefined, 'Device_ModeException'],
])('%s', async (_name, params, code) => {
  // The row without parameters stands for `firmwareUpdate`, which a device in normal mode can't
  // do.
  const { connect } = host;
  const response = params ? await connect.getFeatures(params) : await connect.firmwareUpdate();
  expect(response).toMatchObject({ success: false, payload: { code } });
});

test("a result that can't leave the page is answered as a failure", async () => {
  // A function can't be cloned for `postMessage`, so sending this result fails although the method
  // itself has succeeded.
  const run = vi.spyOn(GetFeatures.prototype, 'run').mockResolvedValue({ read: () => 1 } as never);
  expect(await host.connect.getFeatures()).toMatchObject({
    success: false,
    payload: { error: expect.any(String) },
  });
  // The real `run` is back for the second call, which shows that the failure hasn't blocked the
  // calls after it.
  run.mockRestore();
  expect(await host.connect.getFeatures()).toMatchObject({ success: true });
});

test('without any device a call waits for one, or for the end of timeout', async () => {
  const { connect, device } = host;
  // The wait begins before the device is unplugged; begun later, it could miss the event.
  const gone = host.next('device-disconnect');
  await device.control('unplug');
  await gone;

  const choice = host.next('ui-select_device');
  const cancelled = connect.getFeatures();
  // Cancelling after this question makes sure that the call is already waiting for a device.
  expect(await choice).toEqual({ webusb: false, devices: [] });
  connect.cancel('enough');
  expect(await cancelled).toMatchObject({ payload: { code: 'Method_Cancel', error: 'enough' } });

  const asked = host.next('ui-select_device');
  const patient = connect.getFeatures();
  await asked;
  // Nobody answers the question: plugging the device in is enough to let the call go on.
  await device.control('plug');
  expect(await patient).toMatchObject({ success: true });
});

test('calls that come while a new device is read take their turns', async () => {
  const { connect, device, path } = host;
  const gone = host.next('device-disconnect');
  await device.control('unplug');
  await gone;
  await device.control('delay', 1000);
  const back = host.next('device-connect');
  await device.control('plug');
  const ask = () => connect.getFeatures({ device: { path } });
  const isMissing = async () => {
    // An answer within 50 ms that says `Device_NotFound` means the path isn't known yet. No answer
    // in that time means the call has found the device and is waiting.
    const response = await Promise.race([ask(), resolveAfter(50)]);
    return !!response && !response.success && response.payload.code === 'Device_NotFound';
  };
  // The call that ends this loop may still be pending, so the two below can queue up behind it.
  while (await isMissing());
  const responses = await Promise.all([ask(), ask()]);
  expect(responses).toMatchObject([{ success: true }, { success: true }]);
  await back;
});
