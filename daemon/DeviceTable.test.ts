import { expect, test } from 'vitest';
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
