import type { AddressInfo } from 'node:net';
import { createApi } from './createApi.ts';
import { DeviceTable } from './DeviceTable.ts';
import { type Options, readOptions } from './readOptions.ts';
import { watchSoftwareDevice } from './watchSoftwareDevice.ts';
import { watchUsbDevices } from './watchUsbDevices.ts';

let options: Options;
try {
  options = readOptions(process.argv.slice(2));
} catch (error) {
  console.error(`The daemon can't start: ${(error as Error).message}`);
  process.exit(1);
}

const table = new DeviceTable();
const watches = options.devices.map((port) => watchSoftwareDevice(port, table));
if (options.usb)
  watchUsbDevices(table).then(
    (end) => watches.push(end),
    (error) => console.warn(`USB devices can't be reached: ${error.message}`),
  );

const server = createApi(table, options.origin);
server.on('error', (error) => {
  console.error(`The daemon can't serve: ${error.message}`);
  process.exit(1);
});
server.listen(options.port, '127.0.0.1', () => {
  process.send?.({ port: (server.address() as AddressInfo).port });
});

/** A device that doesn't let go must not keep the program and its port alive. */
const STOP_TIMEOUT = 2000;
/** Unless somebody is writing a seed down from it, or it installs its firmware. */
const WORK_TIMEOUT = 60 * 60 * 1000;

let isStopping = false;
async function stop() {
  if (isStopping) return;
  isStopping = true;
  const closed = table.close();
  if (table.hasUnfinishedWork()) {
    // The application's guard kills whatever else outlives it.
    process.title = 'finishing';
    // While the port is taken, no other daemon opens the device.
    server.removeAllListeners('request');
    server.on('request', (_, response) => response.writeHead(403).end());
    setTimeout(() => process.exit(), WORK_TIMEOUT);
  } else {
    setTimeout(() => process.exit(), STOP_TIMEOUT);
    server.close();
  }
  await closed;
  for (const end of watches) end();
  process.exit();
}
process.on('SIGTERM', stop);
process.on('SIGINT', stop);
// Started by a test or a script: never outlive it.
process.on('disconnect', stop);
