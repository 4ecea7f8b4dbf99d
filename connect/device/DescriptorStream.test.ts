/*
 * Drives the stream's loop with scripted reads on a fake clock and checks the events it emits. The
 * script is one queue that `enumerate` and `listen` both take from, so its first entry answers the
 * opening read and the later ones answer `listen`. Once the queue is empty a read never settles,
 * which parks the loop. `emit` is replaced by a recorder, so no listener has to be attached.
 */
import type { DeviceDescriptor, DeviceTransport } from '@orvel/transport';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type ConnectSettings, DataManager } from '../data/index.ts';
import { DescriptorStream, type DeviceDescriptorDiff } from './DescriptorStream.ts';

type Read = DeviceDescriptor[] | { after: number };

const device = (path: string, session: string | null = null, debugSession: string | null = null) => ({
  path,
  session,
  debugSession,
  debug: true,
});

/** A stream over a transport that gives these lists, or fails after a while, and then says nothing more. */
const start = (reads: Read[], pendingTransportEvent = false) => {
  DataManager.settings = { pendingTransportEvent } as ConnectSettings;
  const read = async () => {
    const next = reads.shift();
    if (!next) return new Promise<never>(() => undefined);
    if (Array.isArray(next)) return next;
    await new Promise((resolve) => setTimeout(resolve, next.after));
    throw new Error('gone');
  };
  const transport = { enumerate: vi.fn(read), listen: vi.fn(read) };
  const stream = new DescriptorStream(transport as unknown as DeviceTransport);
  const heard: unknown[][] = [];
  vi.spyOn(stream, 'emit').mockImplementation((...args) => {
    heard.push(args);
    return true;
  });
  // Not awaited, as the loop doesn't end while its last read hangs; the tests move the clock and
  // look at what was heard so far.
  void stream.listen();
  return { stream, transport, heard, names: () => heard.map(([name]) => name) };
};

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  DataManager.settings = undefined;
});

test.each([
  ['devices that the host waits for', [device('1'), device('2')], true, ['transport-start_pending', 2]],
  ['devices that nobody waits for', [device('1')], false, ['transport-start']],
  ['no devices', [], true, ['transport-start']],
])('the start with %s', async (_name, list, pending, expected) => {
  const { heard } = start([list], pending);
  await vi.advanceTimersByTimeAsync(0);
  expect(heard[0]).toEqual(expected);
});

// Session '1' to '2' counts as acquired and '2' to null as released, both also as changed. In the
// fourth list only a debug session differs, which gives the update alone. The fifth equals the
// fourth and gives nothing, so the last diff heard is the fourth's.
test('reports what changes from one list to the next', async () => {
  const { heard, names } = start([
    [device('1', '1'), device('2')],
    [device('1', '2'), device('2')],
    [device('1', null), device('3')],
    [device('1', null, '9'), device('3')],
    [device('1', null, '9'), device('3')],
  ]);
  await vi.advanceTimersByTimeAsync(0);
  expect(names()).toEqual([
    'transport-start',
    ...['device-connect', 'device-connect', 'transport-update'],
    ...['device-acquired', 'device-changed', 'transport-update'],
    ...['device-connect', 'device-disconnect', 'device-released', 'device-changed', 'transport-update'],
    'transport-update',
  ]);
  const last = heard.at(-1)![1] as DeviceDescriptorDiff;
  expect(last).toMatchObject({
    didUpdate: true,
    connected: [],
    changedSessions: [],
    debugAcquired: [{ path: '1' }],
  });
});

// The first `listen` fails after 2000 ms, above the limit of 1100, so the second comes after the
// pause of 1000, at 3000 ms. That one fails at once, and no third follows.
test('a read that fails late is tried again, one that fails at once ends the stream', async () => {
  const { names, transport } = start([[], { after: 2000 }, { after: 0 }]);
  await vi.advanceTimersByTimeAsync(2999);
  expect(transport.listen).toHaveBeenCalledTimes(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(transport.listen).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(5000);
  expect(names()).toEqual(['transport-start', 'transport-error']);
  expect(transport.listen).toHaveBeenCalledTimes(2);
});

// The pending read still fails after 10 ms, soon enough for an error event, but the stream is
// stopped by then and only the start is heard.
test('is silent once it has been stopped', async () => {
  const { stream, heard, transport } = start([[], { after: 10 }]);
  await vi.advanceTimersByTimeAsync(0);
  stream.stop();
  await vi.advanceTimersByTimeAsync(5000);
  expect(heard).toHaveLength(1);
  expect(transport.listen).toHaveBeenCalledTimes(1);
});
