import { startDaemon } from '@orvel/simulator';
import { expect, test } from 'vitest';
import { startHost } from '../test/startHost.ts';

test('the daemon dies under load: the host is told, and calls work again when it is back', async () => {
  const host = await startHost();
  const { connect, daemon, device } = host;
  await host.connected();

  const load = Array.from({ length: 5 }, () => connect.getDeviceState());
  const error = host.next('transport-error');
  const gone = host.next('device-disconnect');
  await daemon.stop();
  expect(await error).toMatchObject({ error: expect.any(String), bridge: {}, udev: {} });
  await gone;
  for (const response of await Promise.all(load)) expect(response.success).toBeTypeOf('boolean');
  expect(await connect.getFeatures()).toMatchObject({
    success: false,
    payload: { code: 'Transport_Missing' },
  });

  const start = host.next('transport-start');
  const again = await startDaemon({ port: daemon.port, devices: [device.port] });
  expect(await start).toMatchObject({ type: 'bridge', version: expect.any(String), outdated: false });
  expect(await connect.getDeviceState()).toMatchObject({ success: true });
  await host.stop();
  await again.stop();
});

test("a device that vanishes while the host waits for it doesn't keep the start from being told", async () => {
  const host = await startHost();
  await host.device.control('unplug');
  await host.next('transport-start', 0);
  await host.stop();
});
