/*
 * Runs a host against a simulated daemon and device and checks which events and answers come when
 * one of them goes away, is slow or can't be had. Each test starts its own host and stops it at
 * the end, so no state passes between them. Trouble is made with `daemon.stop()` or
 * `device.control()`, and its effect is read from awaited events and from the responses of calls.
 * The promise for an event is usually taken before the step that causes it, so that a quick event
 * isn't missed.
 */
import { startDaemon } from '@orvel/simulator';
import { expect, test } from 'vitest';
import { startHost, waitFor } from '../test/startHost.ts';

test('the daemon dies under load: the host is told, and calls work again when it is back', async () => {
  const host = await startHost();
  const { connect, daemon, device } = host;
  await host.connected();

  // The calls are started but not awaited, so they are still open when the daemon stops.
  const load = Array.from({ length: 5 }, () => connect.getDeviceState());
  const error = host.next('transport-error');
  const gone = host.next('device-disconnect');
  await daemon.stop();
  expect(await error).toMatchObject({ error: expect.any(String), bridge: {}, udev: {} });
  await gone;
  // Some of these calls may have finished before the stop, so either outcome is accepted. What
  // counts is that each one settles with a response instead of hanging or rejecting.
  for (const response of await Promise.all(load)) expect(response.success).toBeTypeOf('boolean');
  expect(await connect.getFeatures()).toMatchObject({
    success: false,
    payload: { code: 'Transport_Missing' },
  });

  const start = host.next('transport-start');
  // The new daemon takes the port of the old one and is given the same device, so the running host
  // can find both without being set up again.
  const again = await startDaemon({ port: daemon.port, devices: [device.port] });
  expect(await start).toMatchObject({ type: 'bridge', version: expect.any(String), outdated: false });
  expect(await connect.getDeviceState()).toMatchObject({ success: true });
  await host.stop();
  await again.stop();
});

/** This one lets others have a new device first: there is time to do something to it before it is read. */
const POLITE = { surroundings: { origin: 'http://localhost' } };

// Both pauses are shorter than the delay of 5000, so the device is pulled before it has answered.
test.each([0, 1000])('a device that vanishes after %i ms, unread, keeps nobody waiting', async (pause) => {
  const host = await startHost(POLITE);
  await host.device.control('delay', 5000);
  await new Promise((resolve) => setTimeout(resolve, pause));
  await host.device.control('unplug');
  await host.next('transport-start', 0);
  expect(host.events.map(({ type }) => type)).not.toContain('device-connect');
  await host.stop();
});

test('a device that is slow to say what it is gets a second chance', async () => {
  const host = await startHost(POLITE);
  // The answer comes late, yet the first connect event must already show the device as acquired.
  await host.device.control('delay', 3500);
  expect(await host.connected()).toMatchObject({ type: 'acquired' });
  await host.stop();
});

test("a device that can't be had is reported as what it is, and read as soon as it can", async () => {
  const host = await startHost(POLITE);
  const { device } = host;
  await host.connected();
  // Unplugs the device, waits until the host has noticed, plugs it in again and makes the given
  // trouble at once. The POLITE setting leaves the time for that before the first read. The result
  // is the payload of the unacquired event.
  const replug = async (...trouble: [string, unknown]) => {
    const gone = host.next('device-disconnect');
    await device.control('unplug');
    await gone;
    const back = host.next('device-connect_unacquired');
    await device.control('plug');
    await device.control(...trouble);
    return back;
  };

  expect(await replug('hold', true)).toMatchObject({ type: 'unacquired' });
  // Letting go gives two connect events in a fixed order: first the device as free but still
  // unread, then as acquired once it has been read.
  const freed = host.next('device-connect');
  await device.control('hold', false);
  expect(await freed).toMatchObject({ type: 'unacquired' });
  expect(await host.next('device-connect')).toMatchObject({ type: 'acquired' });

  expect(await replug('hold', true)).toMatchObject({ type: 'unacquired' });
  // The daemon may list the other program once more after it has lost the device.
  await waitFor(async () => {
    const responses = await Promise.all([host.connect.getFeatures(), host.connect.getFeatures()]);
    // Nothing of it was known before the first of them, for which the second waits.
    expect(JSON.stringify(responses)).not.toContain('Device_CallInProgress');
    return responses.some(({ success }) => success);
  });

  // Neither a first read that failed nor a failed take-over keeps a later call from making it known.
  for (const trouble of [
    ['fail', 'noise'],
    ['hold', true],
  ] as [string, unknown][]) {
    expect(await replug(...trouble)).toMatchObject({ type: 'unacquired' });
    // This spoils the first of the two calls below. The second succeeds without any reset, so the
    // earlier failures have left nothing behind that blocks it.
    await device.control('fail', 'noise');
    expect(await host.connect.getFeatures()).toMatchObject({ success: false });
    // Only events from here on count, which leaves out those of the failed call. The array match
    // also checks the length, so exactly one connect event is allowed.
    const from = host.events.length;
    expect(await host.connect.getFeatures()).toMatchObject({ success: true });
    const connects = host.events.slice(from).filter(({ type }) => type === 'device-connect');
    expect(connects).toMatchObject([{ payload: { type: 'acquired', status: 'available' } }]);
  }

  const error = 'LIBUSB_ERROR_ACCESS';
  expect(await replug('fail', error)).toMatchObject({
    type: 'unreadable',
    error: expect.stringContaining(error),
  });
  expect(await host.connect.getFeatures({ device: { path: host.path } })).toMatchObject({
    payload: { code: 'Device_NotFound', error: expect.stringContaining(error) },
  });
  await host.stop();
});
