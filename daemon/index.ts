import type { AddressInfo } from 'node:net';
import { parseArgs } from 'node:util';
import { createApi } from './createApi.ts';
import { DeviceTable } from './DeviceTable.ts';
import { watchSoftwareDevice } from './watchSoftwareDevice.ts';
import { watchUsbDevices } from './watchUsbDevices.ts';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '21325' },
    'software-device': { type: 'string', short: 'e', multiple: true, default: [] },
  },
});

const table = new DeviceTable();
const watches = values['software-device'].map((port) => watchSoftwareDevice(Number(port), table));
watchUsbDevices(table).then(
  (end) => watches.push(end),
  (error) => console.warn(`USB devices can't be reached: ${error.message}`),
);

const server = createApi(table);
server.on('error', (error) => {
  console.error(`The daemon can't serve: ${error.message}`);
  process.exit(1);
});
server.listen(Number(values.port), '127.0.0.1', () => {
  process.send?.({ port: (server.address() as AddressInfo).port });
});

/** A device that doesn't let go must not keep the program and its port alive. */
const STOP_PATIENCE = 2000;

async function stop() {
  setTimeout(() => process.exit(), STOP_PATIENCE);
  server.close();
  await table.close();
  for (const end of watches) end();
  process.exit();
}
process.on('SIGTERM', stop);
process.on('SIGINT', stop);
// Started by a test or a script: never outlive it.
process.on('disconnect', stop);
