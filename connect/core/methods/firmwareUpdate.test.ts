import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { startHost, waitFor } from '../../test/startHost.ts';

let host: Awaited<ReturnType<typeof startHost>>;
beforeAll(async () => {
  host = await startHost({ model: 'ilvar', firmware: '1.9.0' });
  await host.connected();
});
afterEach(() => {
  vi.unstubAllGlobals();
});
afterAll(() => host.stop());

/** With the header for old bootloaders, which this device refuses. */
const image = new TextEncoder().encode(`${'QVXR'.padEnd(256)}QVXF\u0001\u000b\u0000 image`);
const hash = async (bytes: Uint8Array) =>
  Buffer.from(await crypto.subtle.digest('SHA-256', bytes as BufferSource)).toString('hex');

/** The makers' server, as these replies have it; everything else is asked for real. */
const serve = (replies: Record<string, () => Response | Promise<Response>>) => {
  const ask = globalThis.fetch;
  vi.stubGlobal('fetch', (input: string | URL, options?: RequestInit) => {
    const { host: name, pathname } = new URL(input);
    if (!name.endsWith('.example')) return ask(input, options);
    return Promise.resolve(replies[pathname]?.() ?? new Response('', { status: 404 }));
  });
};

const SERVER = 'https://data.brenik.example';
const release = async (changes: object = {}) => ({
  version: [1, 11, 0],
  urls: [`${SERVER}/image.bin`],
  sha256: [await hash(image)],
  ...changes,
});

test('installs only what the release names, for this model, whole and unchanged', async () => {
  const { connect, device } = host;
  const ready = host.next('device-connect');
  await device.control('unplug');
  await device.control('plug', 'bootloader');
  await ready;

  const good = () => new Response(image);
  const sorn = new TextEncoder().encode('QVXV\u0002\u0004\u0003 image');
  const cases: [string, object[], () => Response][] = [
    ['an error page', [await release()], () => new Response(image, { status: 500 })],
    ['another image', [await release({ sha256: ['00'.repeat(32)] })], good],
    ['an image without digest', [await release({ sha256: undefined })], good],
    ['no images', [await release({ urls: [] })], good],
    ['releases of the other model', [await release({ version: [2, 4, 3] })], good],
    [
      'an image of the other model',
      [await release({ sha256: [await hash(sorn)] })],
      () => new Response(sorn),
    ],
    ['an empty list', [], good],
  ];
  for (const [name, list, binary] of cases) {
    serve({ '/firmware/releases.json': () => Response.json(list), '/image.bin': binary });
    const response = await connect.firmwareUpdate();
    expect.soft(response, name).toMatchObject({
      success: false,
      payload: { code: 'Method_FirmwareUpdate_DownloadFailed', error: 'Failed to download firmware binary' },
    });
  }
  expect(await connect.firmwareUpdate({ binary: sorn })).toMatchObject({
    payload: { code: 'Method_InvalidParameter' },
  });
  // Nothing was erased.
  expect(await connect.getFeatures()).toMatchObject({ payload: { firmware_present: true } });

  // A download that is done only after a cancel doesn't get into the next call.
  let finish: (() => void) | undefined;
  serve({
    '/firmware/releases.json': async () => Response.json([await release()]),
    '/image.bin': () => new Promise((resolve) => (finish = () => resolve(good()))),
  });
  const cancelled = connect.firmwareUpdate();
  await waitFor(() => finish, 'the download');
  connect.cancel('enough');
  expect(await cancelled).toMatchObject({ payload: { code: 'Method_Cancel' } });
  await connect.getFeatures({ keepSession: true });
  finish!();
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(host.events.map(({ type }) => type)).not.toContain('ui-firmware-progress');

  const from = host.events.length;
  const updated = host.next('device-connect');
  serve({
    '/firmware/releases.json': async () => Response.json([await release()]),
    '/image.bin': good,
  });
  expect(await connect.firmwareUpdate()).toMatchObject({ success: true });
  const steps = host.events.slice(from).flatMap(({ type, payload }) => {
    if (type === 'ui-button') return payload.code;
    return type === 'ui-firmware-progress' ? payload.progress : [];
  });
  expect(steps).toEqual(['ButtonRequest_FirmwareUpdate', 0, 'ButtonRequest_ProtectCall', 100, 100]);
  expect(await updated).toMatchObject({ features: { minor_version: 11 } });
});
