/*
 * Drives a DeviceTable with made-up devices, whose open function returns a link with send and
 * close and answers through the listener. The tests watch what clients notice: the list, the
 * errors of their calls, and the order in which the link is opened and closed. That order matters
 * most, as a device must be closed for one client before it opens for the next.
 */
import { expect, test, vi } from 'vitest';
import type { LinkListener } from './bus.ts';
import { DeviceTable } from './DeviceTable.ts';

test("a device that can't be opened is never listed as held", async () => {
  const table = new DeviceTable();
  let refuse!: (error: Error) => void;
  const open = () => new Promise<never>((_, reject) => (refuse = reject));
  table.plug({ path: '1', vendor: 1, product: 1, debug: false, open });
  // Listens from before the first attempt until the device is gone. Had the failed session ever
  // been listed, this would end with that list instead of the empty one.
  const change = table.listen(table.list(), new AbortController().signal);

  const first = table.acquire('normal', '1', null);
  expect(table.list()).toMatchObject([{ session: null }]);
  // The list shows no session, yet the table already knows one, so a second client with null is
  // turned away.
  await expect(table.acquire('normal', '1', null)).rejects.toThrow('wrong previous session');
  // The table calls open only after an await, so refuse is set by now thanks to the await above.
  refuse(new Error('LIBUSB_ERROR_ACCESS'));
  await expect(first).rejects.toThrow('LIBUSB_ERROR_ACCESS');

  table.unplug('1');
  expect(await change).toEqual([]);
});

/**
 * The type fills the first two bytes, high byte first, so this works for types up to 255.
 */
const frame = (type: number) => Buffer.from([0, type, 0, 0, 0, 0]);

test.each([
  ['a signature', [15, 27], true],
  // The device takes it up again with its next client.
  ['a seed', [45, 27], false],
])('the question for %s is taken back: %s', async (_, types, isCancelled) => {
  // The first message is answered and the second is not, which leaves its call waiting. A third,
  // the 20 that takes a question back, is answered again, so the session can end.
  const table = new DeviceTable();
  const sent: number[] = [];
  const open = async (_name: string, listener: LinkListener) => ({
    async send(message: Buffer) {
      sent.push(message.readUInt16BE());
      // The last one waits for its person.
      if (sent.length !== types.length) setTimeout(() => listener.message(message));
    },
    close: async () => {},
  });
  table.plug({ path: '1', vendor: 1, product: 1, debug: false, open });
  const session = await table.acquire('normal', '1', null);
  const calls = types.map((type) => () => table.session('normal', session).call(frame(type)));
  await calls[0]!();
  // The expectation is attached before the release, so the rejection is never left unhandled.
  const waiting = expect(calls[1]!()).rejects.toThrow('released');
  await table.release('normal', session);
  await waiting;
  expect(sent.includes(20)).toBe(isCancelled);
});

test('a device is opened for the next client once it has dropped the question of the last one', async () => {
  const table = new DeviceTable();
  const steps: string[] = [];
  const open = async (_name: string, listener: LinkListener) => {
    steps.push('open');
    const send = async (frame: Buffer) => {
      // The device waits for a press until it is told to stop.
      if (frame.readUInt16BE() === 20) setTimeout(() => listener.message(frame));
    };
    return { send, close: async () => void steps.push('close') };
  };
  table.plug({ path: '1', vendor: 1, product: 1, debug: false, open });
  const first = await table.acquire('normal', '1', null);
  const call = expect(table.session('normal', first).call(frame(1))).rejects.toThrow('released');

  // Not awaited: the table drops the session at once, so the next client may pass null, but its
  // open has to wait for the close.
  void table.release('normal', first);
  await table.acquire('normal', '1', null);
  await call;
  expect(steps).toEqual(['open', 'close', 'open']);
});

test('clients that take a device from each other in quick succession never open it over each other', async () => {
  const table = new DeviceTable();
  const steps: string[] = [];
  let canOpen = Promise.resolve();
  const open = async (_name: string, listener: LinkListener) => {
    steps.push('open');
    await canOpen;
    const send = async (frame: Buffer) => {
      if (frame.readUInt16BE() === 20) setTimeout(() => listener.message(frame));
    };
    return { send, close: async () => void steps.push('close') };
  };
  table.plug({ path: '1', vendor: 1, product: 1, debug: false, open });
  // Names the session listed at this moment as the previous one, which the table demands of
  // whoever takes over.
  const takeOver = () => table.acquire('normal', '1', table.list()[0]!.session);
  const loseDevice = (use: Promise<unknown>) => expect(use).rejects.toThrow('taken by another client');

  const first = await takeOver();
  // The second waits until the first one's question is dropped, and the third comes before that.
  const lost = [loseDevice(table.session('normal', first).call(frame(1))), loseDevice(takeOver())];
  // The second client loses its turn before it has opened anything, so there are two opens for
  // three clients.
  await Promise.all([...lost, takeOver()]);
  expect(steps).toEqual(['open', 'close', 'open']);

  let letOpen!: () => void;
  // From here on, open hangs until letOpen is called, so the fifth client arrives while the fourth
  // is still opening.
  canOpen = new Promise((resolve) => (letOpen = resolve));
  const fourth = loseDevice(takeOver());
  await vi.waitFor(() => expect(steps.slice(3)).toEqual(['close', 'open']));
  const fifth = takeOver();
  letOpen();
  await Promise.all([fourth, fifth]);
  // The fourth one's link is closed once its late open is through, and only then does the fifth
  // open.
  expect(steps.slice(5)).toEqual(['close', 'open']);
});
