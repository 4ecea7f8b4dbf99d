/*
 * Runs the USB transport against a simulated device and daemon, started once and shared by all
 * tests here. Each page is a transport of its own, and the pages compete for the one device
 * through the common arbiter. The tests follow who holds a session, how a pending call ends, and
 * that the device becomes free again. Since they share the device, each has to leave it plugged in
 * and unclaimed.
 */
import { readFileSync } from 'node:fs';
import {
  createUsb,
  type StartedDaemon,
  type StartedDevice,
  startDaemon,
  startDevice,
} from '@orvel/simulator';
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { Lowlevel, WebUsb } from '../index.ts';

const schema = readFileSync(
  new URL('../../connect/public/data/messages/messages.json', import.meta.url),
  'utf8',
);

let device: StartedDevice;
let daemon: StartedDaemon;
let path: string;
beforeAll(async () => {
  device = await startDevice();
  daemon = await startDaemon({ devices: [device.port] });
  path = String(device.port);
});
// Also brings the timers back when a test fails while they are faked.
afterEach(() => {
  vi.useRealTimers();
});
afterAll(() => Promise.all([device.stop(), daemon.stop()]));

/**
 * Asks the daemon itself, so it shows what is really open and not what the transports believe.
 */
const isClaimed = async () => {
  const [listed] = await (await fetch(`${daemon.url}/enumerate`, { method: 'POST' })).json();
  return listed.session !== null;
};

/** The transport of one page; all of them share this program's arbiter. */
const openPage = async () => {
  const usb = createUsb(daemon.url);
  const transport = new Lowlevel(new WebUsb(usb as unknown as USB));
  // Waits until the daemon reports the device as free, so that the next test doesn't meet a
  // session of this one.
  onTestFinished(async () => {
    transport.stop();
    await usb.close();
    await expect.poll(isClaimed).toBe(false);
  });
  await transport.init();
  await transport.configure(schema);
  await expect.poll(() => transport.enumerate()).toHaveLength(1);
  return transport;
};
type Page = Awaited<ReturnType<typeof openPage>>;

/**
 * `previous` is the session that the page believes to be current. Null says there is none and is
 * refused while another page holds the device; naming the current session takes it over.
 */
const acquire = (page: Page, previous: string | null = null) => page.acquire({ path, previous }, false);
const ping = async (page: Page, session: string, message: string) =>
  (await page.call(session, 'Ping', { message }, false)).message.message;

/** A session whose call waits for a press, and what that call fails with. */
const ask = async (page: Page) => {
  const session = await acquire(page);
  await page.call(session, 'Ping', { button_protection: true }, false);
  // The error becomes the value of `outcome`. The catch is attached at once, so a rejection before
  // the test awaits it isn't an unhandled one.
  const outcome = page.call(session, 'ButtonAck', {}, false).catch((error) => error);
  // Without this wait the test could go on before the device has the ButtonAck, and would end a
  // call that isn't pending yet.
  await expect.poll(async () => (await device.state()).waits).toBe('press');
  return { session, outcome };
};

test('a link has one holder, and the debug link another', async () => {
  const [page, other] = [await openPage(), await openPage()];
  const { session, outcome } = await ask(page);
  await expect(acquire(other)).rejects.toThrow('wrong previous session');
  await expect(ping(other, session, 'hello')).rejects.toThrow('Session not available.');

  const debugSession = await page.acquire({ path }, true);
  expect(await other.enumerate()).toEqual([{ path, session, debugSession, debug: true }]);
  // The decision on the debug link stands in for the press, so the call on the normal link
  // completes.
  await page.post(debugSession, 'DebugLinkDecision', { yes_no: true }, true);
  expect(await outcome).toMatchObject({ type: 'Success' });
  await page.release(debugSession, false, true);
  // Releasing the debug link must leave the other session usable.
  expect(await ping(page, session, 'still open')).toBe('still open');

  await page.release(session, false, false);
  await expect(page.release(session, false, false)).rejects.toThrow('Trying to double release.');
});

// `closing` differs from `release` only in the second argument. The last column is the error that
// the waiting call gets.
test.each<[string, (page: Page, session: string) => unknown, string]>([
  ['release', (page, session) => page.release(session, false, false), 'Device released or disconnected'],
  ['closing', (page, session) => page.release(session, true, false), 'Device released or disconnected'],
  ['stop', (page) => page.stop(), 'Transport stopped.'],
])('a call that waits for a press ends on %s, and the device is free', async (_, end, message) => {
  const [page, other] = [await openPage(), await openPage()];
  const { session, outcome } = await ask(page);
  await end(page, session);
  expect(await outcome).toMatchObject({ message });
  await expect.poll(isClaimed).toBe(false);
  // A new session that answers proves more than a free device: nothing of the interrupted call
  // gets in its way.
  expect(await ping(other, await acquire(other), 'mine')).toBe('mine');
});

test('a page lets go of a device that another one takes', async () => {
  const [page, thief] = [await openPage(), await openPage()];
  const { session, outcome } = await ask(page);
  expect(await ping(thief, await acquire(thief, session), 'mine')).toBe('mine');
  expect(await outcome).toMatchObject({ reason: 'taken' });
  await expect(ping(page, session, 'hello')).rejects.toMatchObject({ reason: 'taken' });
});

test('a pulled cable ends a call although nobody polls', async () => {
  const { outcome } = await ask(await openPage());
  // Nothing enumerates from here until `outcome` settles, so the call has to learn of the loss by
  // itself.
  await device.control('unplug');
  expect(await outcome).toMatchObject({ reason: 'unplugged' });
  await device.control('plug');
  // The page opens only once the device is listed again, which the following tests need.
  await openPage();
});

test("a read that was abandoned doesn't eat the next reply, and no message falls into another", async () => {
  const page = await openPage();
  const session = await acquire(page);
  const abandoned = page.read(session, false).catch(() => 'nothing');
  const long = 'x'.repeat(20_000);
  // The new call rejects the waiting read and takes the reply itself.
  expect(await ping(page, session, 'hello')).toBe('hello');
  expect(await abandoned).toBe('nothing');

  const send = vi.spyOn(page.plugin, 'send');
  await Promise.all([
    page.post(session, 'Ping', { message: long }, false),
    page.post(session, 'Cancel', {}, false),
  ]);
  // 35 is the first byte of a message's header, while the later chunks of the long Ping begin with
  // "x". So `starts` holds the index of each chunk that opens a message.
  const starts = send.mock.calls.flatMap(([, chunk], index) => (chunk[0] === 35 ? index : []));
  // Cancel fits in one chunk and has to be the last, after all chunks of the Ping, although both
  // were posted together.
  expect(starts).toEqual([0, send.mock.calls.length - 1]);
});

test('a page that stalls under the lock gets an error, and holds nobody up for longer', async () => {
  const [page, other] = [await openPage(), await openPage()];
  // Kept before the spy replaces it, so that the delayed version can still open the device for
  // real.
  const { connect } = page.plugin;
  let goOn!: () => void;
  const stall = new Promise<void>((resolve) => (goOn = resolve));
  const connecting = vi
    .spyOn(page.plugin, 'connect')
    .mockImplementation((...values) => stall.then(() => connect.apply(page.plugin, values)));
  // Only the timeouts are faked; the traffic with the daemon goes on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The expectation is attached before the time moves on, so the rejection has a handler when it
  // comes.
  const failed = expect(acquire(page)).rejects.toThrow('Timed out');
  // Has to wait for the lock that the stalled page holds, and gets its list once that has run out.
  const listed = other.enumerate();
  await vi.advanceTimersByTimeAsync(10_000);
  vi.useRealTimers();
  await failed;
  expect(await listed).toMatchObject([{ session: undefined }]);

  // What it opens too late it gives back.
  goOn();
  // Waits for the late connect to finish; before that, the device would be free simply because
  // nothing had opened it.
  await connecting.mock.results[0]!.value;
  await expect.poll(isClaimed).toBe(false);
});

test("a page that closes under the lock doesn't keep it", async () => {
  const [page, other] = [await openPage(), await openPage()];
  // A listing that never settles keeps the page under the lock.
  const listing = vi.spyOn(page.plugin, 'enumerate').mockReturnValue(new Promise(() => {}));
  // The lock's timeout can't be what frees it.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const failed = expect(page.enumerate()).rejects.toThrow('Transport stopped.');
  // No time passes, but pending promises get their turn, so the page reaches its listing before it
  // is stopped.
  await vi.advanceTimersByTimeAsync(0);
  expect(listing).toHaveBeenCalled();
  page.stop();
  expect(await other.enumerate()).toHaveLength(1);
  await failed;
});
