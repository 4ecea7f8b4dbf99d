/*
 * Runs the daemon against a simulated device and talks to it over HTTP as clients do, while
 * `control` plays the person and the cable. One device and one daemon are shared, so a swapped
 * device or a session left open carries over into the next test; the hook before each test
 * releases such a session. Tests on interrupted work first wait until the device itself reports
 * that it waits, then abort, release or take over, and check the daemon's list and what the device
 * has kept.
 */
import { get } from 'node:http';
import { startDaemon, startDevice } from '@orvel/simulator';
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';

type Started = Awaited<ReturnType<typeof startDevice>>;

let device: Started;
let daemon: Awaited<ReturnType<typeof startDaemon>>;
beforeAll(async () => {
  device = await startDevice();
  daemon = await startDaemon({ devices: [device.port] });
});
afterAll(() => Promise.all([device.stop(), daemon.stop()]));

/**
 * Turns an error status into a thrown error with the daemon's text, so tests can match on it. An
 * empty `body` is not sent at all, and `init` comes last so that it can replace the method.
 */
const request = async (path: string, body?: string, init: RequestInit = {}) => {
  const response = await fetch(daemon.url + path, { method: 'POST', ...(body && { body }), ...init });
  const text = await response.text();
  if (!response.ok) throw new Error(JSON.parse(text).error);
  return text;
};
const json = async (path: string, body?: string) => JSON.parse(await request(path, body));
/**
 * `previous` is the session the caller believes has the device; null travels as the word "null" in
 * the path, which the daemon turns back. `link` is a path prefix such as "/debug".
 */
const acquire = async (previous: string | null, link = ''): Promise<string> =>
  (await json(`${link}/acquire/${device.port}/${previous}`)).session;

/**
 * Lengths count bytes, not hexadecimal digits: the 14 digits of the ping's payload are 7 bytes, so
 * its frame starts with 0001 00000007.
 */
const frame = (type: number, payload = '') =>
  type.toString(16).padStart(4, '0') + (payload.length / 2).toString(16).padStart(8, '0') + payload;
const ping = frame(1, '0a0568656c6c6f');
const pong = frame(2, '0a0568656c6c6f');
/** A ping that waits for a press. */
const question = frame(1, '1001');
const buttonAck = frame(27);
const cancel = frame(20);
const FAILURE = /^0003/;
const SEED = `${'abandon '.repeat(11)}about`;

/** A session whose call waits for the person. */
const ask = async () => {
  const session = await acquire(null);
  expect(await request(`/call/${session}`, question)).toMatch(/^001a/);
  const waiting = request(`/call/${session}`, buttonAck);
  // The acknowledgement travels on its own, so without this loop a test could act before the
  // device has asked anything.
  while (!(await device.state()).waits);
  // The pending call is wrapped in an object because an async function that returned the bare
  // promise would not resolve before the call did.
  return { session, waiting };
};

/** The daemon has seen the device before it leave, and lists the new one. */
const swap = async (other: object) => {
  await device.control('unplug');
  while ((await json('/enumerate')).length);
  await device.control('swap', other);
  await device.control('plug');
  await json('/listen', '[]');
};

beforeEach(async () => {
  const [listed] = await json('/listen', '[]');
  // A test that ends without a release would otherwise make the next `acquire(null)` fail with
  // "wrong previous session".
  if (listed.session) await request(`/release/${listed.session}`);
});

test.each([
  [undefined, 200],
  ['http://localhost:8080', 200],
  ['https://127.0.0.1', 200],
  ['https://orvel.vexlon.example', 200],
  ['https://orvel.vexlon.example.attacker.example', 403],
  ['http://localhost.attacker.example', 403],
  ['file://localhost', 403],
  ['null', 403],
  ['http://127.0.0.1:21335', 403],
  ['http://localhost:21335', 403],
])('answers the origin %s with %i', async (origin, status) => {
  const session = await acquire(null);
  const response = await fetch(`${daemon.url}/release/${session}`, {
    method: 'POST',
    headers: origin ? { Origin: origin } : {},
  });
  expect(response.status).toBe(status);
  // An accepted origin is echoed back, while a request without one gets no such header, hence
  // null.
  expect(response.headers.get('access-control-allow-origin')).toBe(status === 200 ? (origin ?? null) : null);
  // A refusal is sent before the operation is looked up, so the session must still be there.
  expect((await json('/enumerate'))[0].session).toBe(status === 200 ? null : session);
});

test('gives the device to one holder at a time, and the debug link to another', async () => {
  const { session, waiting } = await ask();
  await expect(acquire(null)).rejects.toThrow('wrong previous session');
  const debug = await acquire(null, '/debug');
  expect(await json('/enumerate')).toEqual([
    { path: `${device.port}`, session, debugSession: debug, vendor: 0x1209, product: 0x7e21, debug: true },
  ]);
  expect(await request(`/debug/call/${debug}`, frame(101))).toMatch(/^0066/);
  await request(`/debug/release/${debug}`);

  // The expectation is attached before the takeover, because the call may fail while `acquire` is
  // still awaited, and a rejection without a handler would fail the run.
  const lost = expect(waiting).rejects.toThrow('session taken by another client');
  const next = await acquire(session);
  expect(await request(`/call/${next}`, ping)).toBe(pong);
  await lost;
  await expect(request(`/call/${session}`, ping)).rejects.toThrow('session not found');
});

test('passes a posted message to a device that is busy with a call', async () => {
  const { session, waiting } = await ask();
  await request(`/post/${session}`, cancel);
  expect(await waiting).toMatch(FAILURE);
  // No call is waiting this time. The failure that answers this Cancel must not be taken for the
  // answer to the ping that follows.
  await request(`/post/${session}`, cancel);
  expect(await request(`/call/${session}`, ping)).toBe(pong);
  await request(`/post/${session}`, ping);
  expect(await request(`/read/${session}`)).toBe(pong);
  const start = Date.now();
  await expect(request(`/read/${session}`)).rejects.toThrow('no message from the device');
  // A read gives up after 1000 ms, and its rejection is held back another 150 ms, so about 1150 ms
  // is expected.
  expect(Date.now() - start).toBeLessThan(2000);
});

test('answers two calls of one session in their order', async () => {
  const { session, waiting } = await ask();
  const press = frame(100, '0801');
  // The waiting call queued its reader first and so takes the device's first answer; this call
  // takes the second.
  expect(await request(`/call/${session}`, press)).toBe(frame(2));
  expect(await waiting).toMatch(/^0002/);
});

test('tells of a pulled cable before the waiting call fails', async () => {
  const { waiting } = await ask();
  const events: string[] = [];
  const listening = json('/listen', await request('/enumerate')).then((list) => {
    events.push('list');
    return list;
  });
  const failing = waiting.catch((error) => {
    events.push('call');
    return error.message;
  });
  await device.control('unplug');
  expect(await listening).toEqual([]);
  expect(await failing).toBe('device disconnected');
  // The session delays its rejections by 150 ms, which lets the changed list reach the client
  // first.
  expect(events).toEqual(['list', 'call']);
  await device.control('plug');
});

test('shows that another program has the device, and takes it from there', async () => {
  const own = await acquire(null);
  await device.control('hold', true);
  const [held] = await json('/listen', JSON.stringify([{ path: `${device.port}`, session: own }]));
  expect(held.session).toEqual(expect.any(String));
  expect(held.session).not.toBe(own);
  // The device's own former session is no longer accepted; the id listed for the other program has
  // to be named instead.
  await expect(acquire(own)).rejects.toThrow('wrong previous session');
  expect(await request(`/call/${await acquire(held.session)}`, ping)).toBe(pong);
});

test.each([
  ['question', {}, question],
  ["question for a backup's PIN", { seed: SEED, needsBackup: true, pin: '1' }, frame(34)],
])(
  'frees the device when its client goes away in the middle of a call, and takes back the %s',
  async (_, other, message) => {
    await swap(other);
    const session = await acquire(null);
    await request(`/call/${session}`, message);
    const client = new AbortController();
    const waiting = request(`/call/${session}`, buttonAck, { signal: client.signal });
    while (!(await device.state()).waits);
    client.abort();
    await expect(waiting).rejects.toThrow();
    const [free] = await json('/listen', JSON.stringify([{ path: `${device.port}`, session }]));
    expect(free.session).toBeNull();
    await vi.waitFor(async () => expect((await device.state()).waits).toBeNull());
    // The ButtonAck leaves the last reply in place, so the session still sees a request for PIN
    // entry. It therefore sends a Cancel instead of carrying the backup on.
    expect((await device.kept()).unfinished_backup).toBe(false);
  },
);

test('a PIN that would have been typed on the computer isn’t asked for once its client has gone', async () => {
  await swap({ model: 'ilvar', seed: SEED, pin: '1' });
  const session = await acquire(null);
  expect(await request(`/call/${session}`, frame(11))).toMatch(/^0012/);
  // No call is waiting here. The last reply, 0x0012 = 18, is a PinMatrixRequest, and that alone
  // makes the session send a Cancel on release.
  await request(`/release/${session}`);
  expect((await device.state()).matrix).toBeNull();
});

test.each([
  ['to its end', 'press', false],
  ['until it is refused', 'refuse', true],
  ['until the cable is pulled', 'unplug', true],
])('a backup outlasts its client %s, and nobody takes the device meanwhile', async (_, act, isUnfinished) => {
  await swap({ seed: SEED, needsBackup: true });
  const session = await acquire(null);
  expect(await request(`/call/${session}`, frame(34))).toMatch(/^001a/);
  const client = new AbortController();
  const waiting = request(`/call/${session}`, buttonAck, { signal: client.signal });
  while (!(await device.state()).waits);
  await expect(acquire(session)).rejects.toThrow('Finish the backup');
  client.abort();
  await expect(waiting).rejects.toThrow();
  await expect(acquire(session)).rejects.toThrow('Finish the backup');

  const isHeld = async () => (await json('/enumerate'))[0]?.session === session;
  // The daemon now sends each ButtonAck itself, and the test acts only when the device waits.
  // After a pulled cable the list may be empty, which also counts as no longer held.
  while (await isHeld()) if ((await device.state()).waits) await device.control(act);
  // Even a refused or interrupted backup is no longer needed afterwards, as the device shows its
  // seed only once; it is marked unfinished instead.
  expect(await device.kept()).toMatchObject({ needs_backup: false, unfinished_backup: isUnfinished });
  if (act === 'unplug') await device.control('plug');
  await json('/listen', '[]');
  expect(await request(`/call/${await acquire(null)}`, ping)).toBe(pong);
});

test('a backup whose client has gone between two words can be finished', async () => {
  await swap({ seed: SEED, needsBackup: true });
  const session = await acquire(null);
  await request(`/call/${session}`, frame(34));
  // No call is waiting, but the last reply is a ButtonRequest, which is enough for the backup to
  // count as under way.
  await expect(acquire(session)).rejects.toThrow('Finish the backup');
  while ((await json('/enumerate'))[0]?.session)
    if ((await device.state()).waits) await device.control('press');
  expect((await device.kept()).unfinished_backup).toBe(false);
});

test('firmware that waits for its confirmation is installed also when its client has gone and another one comes', async () => {
  const other = await startDevice({ fingerprint: true, firmware: 'none' });
  const own = await startDaemon({ devices: [other.port] });
  onTestFinished(async () => void (await Promise.all([other.stop(), own.stop()])));
  // Unlike `request`, this returns the text of error answers too, so a refused acquire can be
  // compared as a value.
  const ask = async (path: string, body?: string, signal?: AbortSignal) =>
    (
      await fetch(own.url + path, { method: 'POST', ...(body && { body }), ...(signal && { signal }) })
    ).text();
  const take = (previous: string | null) => ask(`/acquire/${other.port}/${previous}`).then(JSON.parse);
  await ask('/listen', '[]');
  const { session } = await take(null);
  expect(await ask(`/call/${session}`, frame(6))).toMatch(/^0002/);
  const image = Buffer.from('QVXV\x02\x04\x02');
  expect(await ask(`/call/${session}`, frame(7, `0a07${image.toString('hex')}`))).toMatch(/^001a/);
  const client = new AbortController();
  const waiting = ask(`/call/${session}`, buttonAck, client.signal);
  while (!(await other.state()).waits);
  client.abort();
  await expect(waiting).rejects.toThrow();
  expect(await take(session)).toEqual({ error: expect.stringContaining('firmware') });
  await other.control('press');
  await vi.waitFor(async () => expect(await take(null)).toEqual({ session: expect.any(String) }));
  // These are the last three bytes of the image sent above.
  expect(await other.kept()).toMatchObject({ firmware: [2, 4, 2] });
});

test('a daemon that is stopped during a backup stays for it, and serves nobody else', async () => {
  await swap({ seed: SEED, needsBackup: true });
  const own = await startDaemon({ devices: [device.port] });
  const ask = (path: string, body?: string) =>
    fetch(own.url + path, { method: 'POST', ...(body && { body }) });
  await ask('/listen', '[]');
  const { session } = (await (await ask(`/acquire/${device.port}/null`)).json()) as { session: string };
  await ask(`/call/${session}`, frame(34));
  const waiting = ask(`/call/${session}`, buttonAck);
  while (!(await device.state()).waits);
  // Not awaited, since stopping lasts until the backup is done. Meanwhile the waiting call fails
  // at once, and new requests are answered with 403 until the server closes.
  const stopped = own.stop();
  expect(await (await waiting).json()).toEqual({ error: 'daemon stopped' });
  expect((await ask('/enumerate')).status).toBe(403);
  while ((await device.kept()).unfinished_backup)
    if ((await device.state()).waits) await device.control('press');
  await stopped;
  await expect(ask('/enumerate')).rejects.toThrow();
});

test('carries 2 MB both ways', async () => {
  const session = await acquire(null);
  // A text of 2,097,152 letters.
  const payload = `0a80808001${'61'.repeat(2_097_152)}`;
  // Compared outside `expect`, so a mismatch reports only false and not two texts of over four
  // million digits.
  expect((await request(`/call/${session}`, frame(1, payload))) === frame(2, payload)).toBe(true);
});

test('makes calls fail late or wrong when told so', async () => {
  const session = await acquire(null);
  await device.control('fail', 'LIBUSB_ERROR_IO');
  await expect(request(`/call/${session}`, ping)).rejects.toThrow('LIBUSB_ERROR_IO');
  await device.control('delay', 300);
  const start = Date.now();
  expect(await request(`/call/${session}`, ping)).toBe(pong);
  // The bound is 10 ms below the delay, to leave room for timer rounding.
  expect(Date.now() - start).toBeGreaterThan(290);
});

// In order: no body; 1 byte where a header needs 6; digits that decode to nothing; a length of 5
// with 1 byte present; 8 payload bytes where 7 are declared.
test.each(['', '00', 'zz', '000100000005ff', `${ping}00`])(
  'refuses the malformed message "%s", and takes the next one',
  async (body) => {
    const session = await acquire(null);
    await expect(request(`/call/${session}`, body)).rejects.toThrow('malformed message');
    expect(await request(`/call/${session}`, ping)).toBe(pong);
  },
);

test("shows its status page to no site that borrows this machine's address", async () => {
  const ask = (host: string) =>
    new Promise((resolve, reject) => {
      get(`${daemon.url}/status/`, { headers: { host } }, ({ statusCode }) => resolve(statusCode)).on(
        'error',
        reject,
      );
    });
  // None of these requests has an Origin, so the Host header alone decides.
  expect(await Promise.all(['localhost:21325', '127.0.0.1', 'site.example:21325'].map(ask))).toEqual([
    200, 200, 403,
  ]);
});

test('has a status page for a browser, which can do nothing else', async () => {
  expect(await request('/status/', undefined, { method: 'GET' })).toMatch(/running.\nConnected devices: 1/);
  // Any GET but the status page is refused with 405 before its path is looked up.
  await expect(request('/enumerate', undefined, { method: 'GET' })).rejects.toThrow('only POST');
});
