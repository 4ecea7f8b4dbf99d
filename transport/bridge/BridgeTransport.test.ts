/*
 * Tests the bridge transport from two sides. The first group runs against a simulated daemon with
 * one simulated device, which its tests share along with one configured transport; a test
 * therefore has to give back its session, or the next acquire with a null previous session is
 * refused. The second group replaces the fetch function with canned answers, to reach malformed
 * replies, error statuses and silence that a working daemon wouldn't produce.
 */
import { type StartedDaemon, type StartedDevice, startDaemon, startDevice } from '@orvel/simulator';
import { afterAll, afterEach, beforeAll, describe, expect, test, vi } from 'vitest';
import { BridgeV2 } from '../index.ts';
import { schema } from '../testing/peer.ts';

describe('with the daemon', () => {
  let daemon: StartedDaemon;
  let device: StartedDevice;
  let transport: BridgeV2;
  let path: string;

  beforeAll(async () => {
    device = await startDevice({ label: 'Test' });
    daemon = await startDaemon({ devices: [device.port] });
    // The daemon names a simulated device by its port, which the later requests use as the path.
    path = String(device.port);
    transport = new BridgeV2(daemon.url);
    // Higher than the daemon's version, so the transport counts as outdated; being set before
    // init, it also spares the request for the latest version.
    transport.setBridgeLatestVersion('999.0.0');
    await transport.init(true);
    await transport.configure(schema);
    // The daemon may not have found the device yet, and the tests below expect it in the list.
    await vi.waitUntil(async () => (await transport.enumerate()).length, 15_000);
  });

  afterAll(async () => {
    // Optional, since a failed setup may have left either of them unset.
    await daemon?.stop();
    await device?.stop();
  });

  test('init compares versions', async () => {
    expect(transport).toMatchObject({ debug: true, configured: true, isOutdated: true });
    // The last when no list of releases was found.
    for (const latest of [transport.version, '1.99.99', '']) {
      const current = new BridgeV2(daemon.url);
      current.setBridgeLatestVersion(latest);
      await current.init();
      expect(current).toMatchObject({ version: transport.version, isOutdated: false });
    }
  });

  test('a session takes messages until it is released', async () => {
    expect(await transport.enumerate()).toEqual([
      expect.objectContaining({ path, session: null, debugSession: null, debug: true }),
    ]);
    const session = await transport.acquire({ path, previous: null }, false);
    const features = await transport.call(session, 'Initialize', {}, false);
    expect(features).toMatchObject({ type: 'Features', message: { label: 'Test' } });
    const success = { type: 'Success', message: { message: 'hello' } };
    expect(await transport.call(session, 'Ping', { message: 'hello' }, false)).toEqual(success);
    await transport.release(session, false, false);
    // The released session is no longer valid, though the device is still there.
    await expect(transport.call(session, 'Initialize', {}, false)).rejects.toThrow();
  });

  test('a message that is posted gets its answer by reading', async () => {
    // Leaving out the previous session asks the same as null: both end up as "null" in the
    // request's path.
    const session = await transport.acquire({ path }, false);
    await transport.post(session, 'Ping', { message: 'posted' }, false);
    expect(await transport.read(session, false)).toEqual({ type: 'Success', message: { message: 'posted' } });
    await transport.release(session, false, false);
  });

  test('the debug link has sessions of its own', async () => {
    const session = await transport.acquire({ path, previous: null }, false);
    // Null is right here although the device is in use: the previous session is compared for each
    // link separately.
    const debugSession = await transport.acquire({ path, previous: null }, true);
    expect((await transport.enumerate())[0]).toMatchObject({ session, debugSession });
    expect((await transport.call(debugSession, 'DebugLinkGetState', {}, true)).type).toBe('DebugLinkState');
    await transport.release(debugSession, false, true);
    await transport.release(session, false, false);
  });

  test("errors come with the daemon's own text", async () => {
    const session = await transport.acquire({ path, previous: null }, false);
    // The first acquire took the link, so null no longer names its present session. The anchors in
    // the pattern show that the daemon's text arrives with nothing put around it.
    await expect(transport.acquire({ path, previous: null }, false)).rejects.toThrow(
      /^wrong previous session$/,
    );
    await device.control('fail', 'LIBUSB_ERROR_IO');
    await expect(transport.call(session, 'Initialize', {}, false)).rejects.toThrow(/^LIBUSB_ERROR_IO$/);
    await transport.release(session, false, false);
  });

  test('listen waits for a change, and unplugging ends a call', async () => {
    const session = await transport.acquire({ path, previous: null }, false);
    // Both are started and left pending. The list is fetched before listen goes out, so it already
    // holds the session and the next difference is the unplugging.
    const [listened, called] = [
      transport.listen(await transport.enumerate()),
      transport
        .call(session, 'Ping', { button_protection: true }, false)
        .then(() => transport.call(session, 'ButtonAck', {}, false)),
    ];
    // The call may reject while the test still waits for the list; without a handler that would
    // count as an unhandled rejection. The expectation below still sees the failure.
    called.catch(() => {});
    // Unplugging sooner could come before the call is really waiting for the press.
    await expect.poll(async () => (await device.state()).waits).toBe('press');
    await device.control('unplug');
    expect(await listened).toEqual([]);
    await expect(called).rejects.toThrow();
    // The next test needs the device again; listening from an empty list returns once it is back.
    await device.control('plug');
    expect(await transport.listen([])).toHaveLength(1);
  });

  test('stop ends what waits, refuses what comes, and lets a release through', async () => {
    // A transport of its own, because stopping can't be undone and the shared one is still needed.
    const stopped = new BridgeV2(daemon.url);
    await stopped.configure(schema);
    const session = await stopped.acquire({ path, previous: null }, false);
    const listening = stopped.listen(await stopped.enumerate());
    // With onclose set this returns before the daemon has answered, so the stop below comes while
    // the release is under way.
    await stopped.release(session, true, false);
    stopped.stop();
    // Compared with toBe, as the rejection is the bare text and not an Error.
    await expect(listening).rejects.toBe('Transport stopped.');
    await expect(stopped.enumerate()).rejects.toBe('Transport stopped.');
    // Nobody waited for the release, so the shared transport asks until the session is gone.
    await expect.poll(async () => (await transport.enumerate())[0]?.session).toBeNull();
  });

  test('without a daemon init fails', async () => {
    // Started only to get an address at which nothing answers any more.
    const nobody = await startDaemon();
    await nobody.stop();
    await expect(new BridgeV2(nobody.url).init()).rejects.toThrow();
  });
});

describe('with other answers', () => {
  const answer = (body: string, status = 200) => {
    // A new Response for each request, since a body can be read only once.
    const fetched = vi.fn(async (_url: string, _options: RequestInit) => new Response(body, { status }));
    BridgeV2.setFetch(fetched, true);
    return fetched;
  };
  const create = async () => {
    const transport = new BridgeV2('http://daemon');
    await transport.configure(schema);
    return transport;
  };

  afterEach(() => {
    // The replacement holds for the whole module, so it would otherwise reach into later tests.
    BridgeV2.setFetch((url, options) => fetch(url, options));
    vi.useRealTimers();
  });

  const wrong = 'Wrong result type.';
  test.each<[string, string, (transport: BridgeV2) => Promise<unknown>]>([
    ['{"version": 2}', wrong, (transport) => transport.init()],
    ['{}', wrong, (transport) => transport.enumerate()],
    ['[{"path": "1", "session": 5}]', wrong, (transport) => transport.enumerate()],
    ['[null]', wrong, (transport) => transport.listen([])],
    ['{"session": null}', wrong, (transport) => transport.acquire({ path: '1' }, false)],
    ['{}', 'Returning data is not string.', (transport) => transport.call('1', 'Ping', {}, false)],
    ['0002', 'The reply is shorter than its header.', (transport) => transport.read('1', false)],
  ])('%s fails with "%s"', async (body, message, ask) => {
    const transport = await create();
    answer(body);
    await expect(ask(transport)).rejects.toThrow(message);
  });

  test.each([
    ['gone', 'gone'],
    ['{"error": "gone"}', 'gone'],
    ['', 'The request failed with status 500.'],
  ])('an error status with the body %o', async (body, message) => {
    const transport = await create();
    answer(body, 500);
    await expect(transport.enumerate()).rejects.toThrow(message);
  });

  test('a session in numbers, and digits that are no JSON', async () => {
    const transport = await create();
    answer('{"session": 5}');
    expect(await transport.acquire({ path: '1' }, false)).toBe('5');
    // This doesn't begin with a bracket, so it stays text and is read as hexadecimal: two bytes of
    // type id, 0002, and four of length, all zero, which makes a Success without fields.
    answer('000200000000');
    expect((await transport.call('5', 'Ping', {}, false)).type).toBe('Success');
  });

  test('without a schema or a list nothing is asked', async () => {
    // The answer doesn't matter; the mock is there to show that no request went out.
    const fetched = answer('[]');
    const transport = new BridgeV2('http://daemon');
    await expect(transport.call('1', 'Ping', {}, false)).rejects.toThrow('Transport not configured.');
    await expect(transport.read('1', false)).rejects.toThrow('Transport not configured.');
    await expect(transport.listen()).rejects.toThrow('Bridge v2 does not support listen without previous.');
    await expect(transport.requestDevice()).rejects.toBeUndefined();
    expect(fetched).not.toHaveBeenCalled();
  });

  test('the latest version is fetched when nobody told it', async () => {
    // The address of the latest version gets a query added, so only the daemon's is matched
    // exactly. The versions are compared by number: as text, 2.0.9 would come after 2.0.10.
    BridgeV2.setFetch(
      async (url) => new Response(url === 'http://daemon' ? '{"version":"2.0.9"}' : ' 2.0.10\n'),
    );
    const transport = new BridgeV2('http://daemon', 'http://files/latest.txt');
    await transport.init();
    expect(transport).toMatchObject({ version: '2.0.9', isOutdated: true });
  });

  test('a daemon that never answers is given up, a call waits on', async () => {
    // Has to come before the requests, so that their timeouts are set on the fake clock.
    vi.useFakeTimers();
    BridgeV2.setFetch(() => new Promise(() => {}));
    const transport = await create();
    const [enumerated, called] = [transport.enumerate(), transport.call('1', 'Ping', {}, false)];
    const ended = vi.fn();
    called.catch(ended);
    // Attached before the clock moves, so that the rejection at 20 s finds a handler.
    const expected = expect(enumerated).rejects.toThrow("http://daemon/enumerate didn't answer within 20 s.");
    // Thirty times the limit of 20,000 ms: enumerate ends at the first twentieth second, the call
    // not at all.
    await vi.advanceTimersByTimeAsync(600_000);
    await expected;
    expect(ended).not.toHaveBeenCalled();
    transport.stop();
    await expect(called).rejects.toBe('Transport stopped.');
  });
});
