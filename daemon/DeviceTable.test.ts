import { expect, test } from 'vitest';
import type { LinkListener } from './bus.ts';
import { DeviceTable } from './DeviceTable.ts';

test("a device that can't be opened is never listed as held", async () => {
  const table = new DeviceTable();
  let refuse!: (error: Error) => void;
  const open = () => new Promise<never>((_, reject) => (refuse = reject));
  table.plug({ path: '1', vendor: 1, product: 1, debug: false, open });
  const change = table.listen(table.list(), new AbortController().signal);

  const first = table.acquire('normal', '1', null);
  expect(table.list()).toMatchObject([{ session: null }]);
  await expect(table.acquire('normal', '1', null)).rejects.toThrow('wrong previous session');
  refuse(new Error('LIBUSB_ERROR_ACCESS'));
  await expect(first).rejects.toThrow('LIBUSB_ERROR_ACCESS');

  table.unplug('1');
  expect(await change).toEqual([]);
});

const frame = (type: number) => Buffer.from([0, type, 0, 0, 0, 0]);

test.each([
  ['a signature', [15, 27], true],
  // The device takes it up again with its next client.
  ['a seed', [45, 27], false],
])('the question for %s is taken back: %s', async (_, types, isCancelled) => {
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
      // It waits for a press until it is told to stop.
      if (frame.readUInt16BE() === 20) setTimeout(() => listener.message(frame));
    };
    return { send, close: async () => void steps.push('close') };
  };
  table.plug({ path: '1', vendor: 1, product: 1, debug: false, open });
  const first = await table.acquire('normal', '1', null);
  const call = expect(table.session('normal', first).call(frame(1))).rejects.toThrow('released');

  void table.release('normal', first);
  await table.acquire('normal', '1', null);
  await call;
  expect(steps).toEqual(['open', 'close', 'open']);
});
