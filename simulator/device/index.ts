import type { AddressInfo } from 'node:net';
import { createControl } from './control.ts';
import { Device } from './Device.ts';
import { readOptions } from './readOptions.ts';
import { openStorage } from './storage.ts';

const AUTO_PRESS = 100;

const options = readOptions(process.argv.slice(2));
const device = new Device(openStorage(options.state, options.create), () => {
  if (!options.auto) return;
  setTimeout(() => {
    if (device.person.waits === 'press') device.person.press();
  }, AUTO_PRESS);
});
const control = createControl(device);

/** Opens the control port and the two links beside it; port 0 takes the first free place for all three. */
async function listen(wanted: number): Promise<number> {
  for (;;) {
    await new Promise<void>((resolve, reject) => {
      control.once('error', reject).listen(wanted, '127.0.0.1', resolve);
    });
    const { port } = control.address() as AddressInfo;
    try {
      await device.listen(port);
      return port;
    } catch (error) {
      if (wanted !== 0) throw error;
      await new Promise((resolve) => control.close(resolve));
    }
  }
}

try {
  const port = await listen(options.port);
  process.send?.({ port });
} catch (error) {
  console.error(`The device can't start: ${(error as Error).message}`);
  process.exit(1);
}

for (const signal of ['SIGTERM', 'SIGINT'] as const) process.on(signal, () => process.exit(0));
// Started by a test or a script: never outlive it.
process.on('disconnect', () => process.exit(0));
