/*
 * Runs the software device's watch and link against a simulator, through a relay that drops chosen
 * datagrams. Each test brings its own rule for what is lost; the shared helper starts device,
 * relay, table and watch in that order and returns once the device is listed. The tests then work
 * only through the table's sessions.
 */
import { createSocket, type Socket } from 'node:dgram';
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { startDevice } from '@orvel/simulator';
import { expect, onTestFinished, test } from 'vitest';
import { DeviceTable } from './DeviceTable.ts';
import { watchSoftwareDevice } from './watchSoftwareDevice.ts';

/** Passes datagrams on to the port and back, but loses some. */
async function startLossyRelay(port: number, isLost: (datagram: Buffer) => boolean): Promise<number> {
  const front = createSocket('udp4');
  const backs = new Map<number, Socket>();
  front.on('message', (message, { port: client }) => {
    // The device opens a link for the sending port, so each client port needs a socket of its own
    // towards it.
    const back = backs.get(client) ?? createSocket('udp4');
    if (!backs.has(client)) {
      backs.set(client, back);
      // Answers leave from the front socket, because a connected client socket takes datagrams
      // from that port alone.
      back.on('message', (answer) => isLost(answer) || front.send(answer, client, '127.0.0.1'));
    }
    if (!isLost(message)) back.send(message, port, '127.0.0.1');
  });
  front.bind(0, '127.0.0.1');
  await once(front, 'listening');
  onTestFinished(() => {
    for (const socket of [front, ...backs.values()]) socket.close();
  });
  return (front.address() as AddressInfo).port;
}

const watchBehindRelay = async (isLost: (datagram: Buffer) => boolean) => {
  const device = await startDevice();
  onTestFinished(device.stop);
  const relay = await startLossyRelay(device.port, isLost);
  const table = new DeviceTable();
  onTestFinished(watchSoftwareDevice(relay, table));
  await expect.poll(() => table.list()).toHaveLength(1);
  // Vitest runs these hooks in reverse order: the table closes while watch, relay and device still
  // run.
  onTestFinished(() => table.close());
  return { device, table, path: String(relay) };
};

test('gets each message through once and whole although datagrams are lost', async () => {
  let count = 0;
  // Counts both directions, state polls and acknowledgements included. A lost acknowledgement
  // makes the same number arrive twice.
  const { table, path } = await watchBehindRelay(() => ++count % 5 === 0);
  const session = table.session('normal', await table.acquire('normal', path, null));
  for (let round = 0; round < 3; round++) {
    // A ping comes back with its text of 32,768 letters.
    const text = Buffer.concat([Buffer.from('0a808002', 'hex'), Buffer.alloc(32_768, 97 + round)]);
    const size = Buffer.alloc(4);
    size.writeUInt32BE(text.length);
    // 2 + 4 + 32,772 bytes make 32,778: four datagrams of 8192 and a last one of 10.
    const answer = await session.call(Buffer.concat([Buffer.from('0001', 'hex'), size, text]));
    expect(answer.equals(Buffer.concat([Buffer.from('0002', 'hex'), size, text]))).toBe(true);
  }
  // A repeated part taken for a new one would leave a surplus message here.
  await expect(session.read()).rejects.toThrow('no message from the device');
});

test('takes a device from another program although it hears of that program while the link opens', async () => {
  let openings = 0;
  // Loses the first three openings and passes the fourth, so with a repeat every 100 ms the link
  // takes about 300 ms to open, while state answers still name the old holder.
  const { device, table, path } = await watchBehindRelay(
    (datagram) => datagram.toString('latin1', 0, 1) === 'o' && ++openings < 4,
  );
  await device.control('hold', true);
  await expect.poll(() => table.list()[0]?.session).toEqual(expect.any(String));

  const session = await table.acquire('normal', path, table.list()[0]!.session);
  expect(table.list()).toMatchObject([{ session }]);
});
