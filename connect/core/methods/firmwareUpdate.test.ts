/*
 * Runs firmware updates on a hosted device while a stubbed fetch plays the download server, so
 * that each test decides which releases are listed and when an image arrives. The first two tests
 * share a host and depend on their order: the first ends with firmware 1.11 installed, and the
 * second then offers 1.12 to that device. The last test starts a host of its own whose button
 * requests wait until the test presses, which lets it place cancels before and after the
 * confirmation.
 */
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { startHost, waitFor } from '../../test/startHost.ts';

let host: Awaited<ReturnType<typeof startHost>>;
beforeAll(async () => {
  host = await startHost({ model: 'ilvar', firmware: '1.10.0' });
  await host.connected();
});
// The stub is global, so without this the replies of one test would still be served in the next.
afterEach(() => {
  vi.unstubAllGlobals();
});
afterAll(() => host.stop());

/** With the header for old bootloaders, which this device refuses. */
const image = new TextEncoder().encode(`${'QVXR'.padEnd(256)}QVXF\u0001\u000b\u0000`.padEnd(2048));
const hash = async (bytes: Uint8Array) =>
  Buffer.from(await crypto.subtle.digest('SHA-256', bytes as BufferSource)).toString('hex');

/** The makers' server, as these replies have it; everything else is asked for real. */
const serve = (replies: Record<string, () => Response | Promise<Response>>) => {
  // A second call within a test wraps the stub of the first. That does no harm to the replies:
  // names ending in ".example" are answered here, and the rest pass through to the fetch
  // underneath.
  const ask = globalThis.fetch;
  vi.stubGlobal('fetch', (input: string | URL, options?: RequestInit) => {
    const { host: name, pathname } = new URL(input);
    if (!name.endsWith('.example')) return ask(input, options);
    // A path without a reply gets a 404, so a test can list a release whose image must not be
    // asked for.
    return Promise.resolve(replies[pathname]?.() ?? new Response('', { status: 404 }));
  });
};

const SERVER = 'https://data.brenik.example';
/**
 * The changes are spread last and replace whole fields. A field set to undefined vanishes when the
 * list is written as JSON, which is how a release without a checksum is made.
 */
const release = async (changes: object = {}) => ({
  version: [1, 11, 0],
  urls: [`${SERVER}/image.bin`],
  sha256: [await hash(image)],
  ...changes,
});

test('installs only what the release names, for this model, whole and unchanged', async () => {
  const { connect, device } = host;
  // The wait is set up before the replug, so the event can't pass unnoticed. The same order is
  // kept wherever a reconnect is awaited.
  const ready = host.next('device-connect');
  await device.control('unplug');
  await device.control('plug', 'bootloader');
  await ready;

  const good = () => new Response(image);
  const sorn = new TextEncoder().encode('QVXV\u0002\u0004\u0003'.padEnd(2048));
  // Each case gives the list of releases and the reply for the image. The image of the other model
  // comes with its own correct checksum, so it has to be refused for its content and not for its
  // digest.
  const cases: [string, object[], () => Response][] = [
    ['an error page', [await release()], () => new Response(image, { status: 500 })],
    ['another image', [await release({ sha256: ['00'.repeat(32)] })], good],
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
    // A soft expectation lets the remaining cases run after one has failed, and the name tells
    // which it was.
    expect.soft(response, name).toMatchObject({
      success: false,
      payload: { code: 'Method_FirmwareUpdate_DownloadFailed', error: 'Failed to download firmware binary' },
    });
  }
  // List and image are in order this time, but the list holds 1.11.0 alone, so a request for
  // 1.10.9 finds no release.
  serve({ '/firmware/releases.json': async () => Response.json([await release()]), '/image.bin': good });
  expect(await connect.firmwareUpdate({ version: [1, 10, 9] })).toMatchObject({
    payload: { code: 'Method_FirmwareUpdate_DownloadFailed' },
  });
  // Images handed over by the caller are refused as a wrong parameter, not as a failed download.
  // The second is just four bytes long.
  for (const binary of [sorn, new TextEncoder().encode('QVXF')]) {
    expect(await connect.firmwareUpdate({ binary })).toMatchObject({
      payload: { code: 'Method_InvalidParameter' },
    });
  }
  // Nothing was erased.
  expect(await connect.getFeatures()).toMatchObject({ payload: { firmware_present: true } });

  // A download that is done only after a cancel doesn't get into the next call.
  let finish: (() => void) | undefined;
  // The image is held back until finish is called. As finish is set when the image is requested,
  // waiting for it also shows that the download has begun.
  serve({
    '/firmware/releases.json': async () => Response.json([await release()]),
    '/image.bin': () => new Promise((resolve) => (finish = () => resolve(good()))),
  });
  const cancelled = connect.firmwareUpdate();
  await waitFor(() => finish, 'the download');
  connect.cancel('enough');
  expect(await cancelled).toMatchObject({ payload: { code: 'Method_Cancel' } });
  // Another call is made before the late image arrives, so the cancelled one has a successor it
  // could disturb.
  await connect.getFeatures({ keepSession: true });
  finish!();
  // That something doesn't happen can't be awaited, so the late image gets 200 ms to show itself.
  // All events since the start of the host are searched, because none of the calls so far may have
  // begun an upload.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(host.events.map(({ type }) => type)).not.toContain('ui-firmware-progress');

  const from = host.events.length;
  const updated = host.next('device-connect');
  // The newer release comes first, but its image has no reply and would end in a 404, so the
  // update succeeds only if the version asked for is picked. That release also gives its address
  // in an object instead of a list, and has no checksum.
  serve({
    '/firmware/releases.json': async () =>
      Response.json([
        await release({ version: [1, 12, 0], urls: [`${SERVER}/newer.bin`] }),
        await release({ urls: { firmware: `${SERVER}/image.bin` }, sha256: undefined }),
      ]),
    '/image.bin': good,
  });
  expect(await connect.firmwareUpdate({ version: [1, 11, 0] })).toMatchObject({ success: true });
  // flatMap drops the empty array, so events of other types leave no trace, while a progress of 0
  // is kept.
  const steps = host.events.slice(from).flatMap(({ type, payload }) => {
    if (type === 'ui-button') return payload.code;
    return type === 'ui-firmware-progress' ? payload.progress : [];
  });
  expect(steps).toEqual(['ButtonRequest_FirmwareUpdate', 'ButtonRequest_ProtectCall', 0, 100, 100]);
  expect(await updated).toMatchObject({ features: { minor_version: 11 } });
});

test('an update is told of as soon as the makers’ server has answered', async () => {
  const newest = await release({
    version: [1, 12, 0],
    min_firmware_version: [1, 6, 2],
    min_bootloader_version: [1, 5, 0],
  });
  // The promise runs its function at once, so answer already resolves the list by the time it is
  // called below.
  let answer = () => {};
  const list = new Promise<Response>((resolve) => {
    answer = () => resolve(Response.json([newest]));
  });
  serve({ '/firmware/releases.json': () => list });
  const ready = host.next('device-connect');
  await host.device.control('unplug');
  await host.device.control('plug');
  expect(await ready).toMatchObject({ firmware: 'unknown' });
  // Taken before the answer, so that a change reported earlier can't pass for the one that the
  // list brings about.
  const from = host.events.length;
  answer();
  const isTold = () =>
    host.events
      .slice(from)
      .some(({ type, payload }) => type === 'device-changed' && payload.firmware === 'outdated');
  await waitFor(isTold, 'the update');
});

test('a cancel counts until the button is pressed, and never leaves the device without firmware', async () => {
  const own = await startHost({ model: 'ilvar', firmware: '1.10.4', auto: false });
  // Stops this host even when an expectation fails halfway.
  onTestFinished(own.stop);
  const { connect, device } = own;
  await own.connected();
  const ready = own.next('device-connect');
  await device.control('unplug');
  await device.control('plug', 'bootloader');
  await ready;
  // Resolves once the device waits for the button. The pending call is wrapped in an object
  // because an async function that returned the bare promise would wait for it, and the call can't
  // end before the press.
  const ask = async () => {
    const response = connect.firmwareUpdate({ binary: image });
    await waitFor(async () => (await device.state()).waits, 'the question');
    return { response };
  };

  const refused = await ask();
  connect.cancel('enough');
  expect(await refused.response).toMatchObject({ payload: { code: 'Method_Cancel' } });
  expect(await connect.getFeatures()).toMatchObject({ payload: { firmware_present: true } });

  // The erase takes its time: the first cancel comes during it, the others during the upload.
  const confirmed = await ask();
  // The delay has to be set before the press, or the erase could be over before the cancel is
  // sent.
  await device.control('delay', 300);
  await device.control('press');
  connect.cancel('too late');
  connect.on('ui-firmware-progress', () => connect.cancel('too late'));
  const updated = own.next('device-connect');
  expect(await confirmed.response).toMatchObject({ success: true });
  expect(await updated).toMatchObject({ mode: 'normal', features: { minor_version: 11 } });
});
