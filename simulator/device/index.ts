/*
 * Runs one software device as a process of its own. The options make a device on top of its
 * storage, which is then joined to a terminal, if there is one, and to the ports. A parent with a
 * message channel learns the port that was taken once everything listens; a failed start prints
 * its reason and exits with 1.
 */
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { createControl } from './control.ts';
import { Device } from './Device.ts';
import type { Person } from './Person.ts';
import { Responder } from './Responder.ts';
import { type Options, readOptions } from './readOptions.ts';
import { openStorage } from './storage.ts';
import { openTerminal } from './terminal.ts';

const AUTO_PRESS = 100;
const WATCHED_UPLOAD = 4000;

const quit = () => process.exit(0);

async function start({ port, state, auto, fingerprint, terse, uploadTime, create }: Options): Promise<void> {
  const device = new Device(openStorage(state, create));
  if (auto) device.on('screen', () => pressSoon(device.person));
  const terminal = process.stdin.isTTY && process.stdout.isTTY ? openTerminal(device, quit) : undefined;
  // A given time wins, even 0, because `??` passes over nothing but null and undefined.
  device.uploadTime = uploadTime ?? (terminal ? WATCHED_UPLOAD : 0);
  device.asksFingerprint = fingerprint;
  device.isTerse = terse;
  if (terminal) device.on('screen', terminal.draw);
  const taken = await listen(new Responder(device), createControl(device), port);
  terminal?.draw();
  process.send?.({ port: taken });
}

/** The buttons of a person who agrees to everything, unless another was quicker. */
function pressSoon(person: Person): void {
  if (person.waits !== 'press') return;
  const { lines } = person;
  setTimeout(() => {
    // The same array of lines means that the same question is still up. Without this comparison a
    // late timer could answer the next one.
    if (person.waits === 'press' && person.lines === lines) person.press();
  }, AUTO_PRESS);
}

/** Opens the control port and the two links beside it; port 0 takes the first free place for all three. */
async function listen(responder: Responder, control: Server, wanted: number): Promise<number> {
  for (;;) {
    await new Promise<void>((resolve, reject) => {
      control.once('error', reject).listen(wanted, '127.0.0.1', resolve);
    });
    const { port } = control.address() as AddressInfo;
    try {
      await responder.listen(port);
      return port;
    } catch (error) {
      if (wanted !== 0) throw error;
      // The control port has to be closed before the next round can listen with it again and draw
      // another number.
      await new Promise((resolve) => control.close(resolve));
    }
  }
}

for (const signal of ['SIGTERM', 'SIGINT'] as const) process.on(signal, quit);
// Started by a test or a script: never outlive it.
process.on('disconnect', quit);

try {
  await start(readOptions(process.argv.slice(2)));
} catch (error) {
  console.error(`The device can't start: ${(error as Error).message}`);
  process.exit(1);
}
