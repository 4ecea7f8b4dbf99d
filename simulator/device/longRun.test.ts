/*
 * Looks for memory that the device and the daemon fail to give back over many calls. Both load a
 * small script that writes their memory use to a file on a signal, and the test compares two such
 * figures with 1,000 mixed calls between them.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import { startHost, waitFor, words } from './testHost.ts';

const address = {
  address_n: [44, 1, 0].map((level) => level + 0x80000000).concat(0, 0),
  coin_name: 'Testnet',
};

const folder = mkdtempSync(join(tmpdir(), 'orvel-memory-'));
afterAll(() => rmSync(folder, { recursive: true }));

/** Runs inside a program. Its size as the system sees it would mostly tell when garbage was last collected. */
const scales = `
  import { writeFileSync } from 'node:fs';
  process.on('SIGUSR2', () => {
    gc();
    const { heapUsed, external } = process.memoryUsage();
    writeFileSync(${JSON.stringify(folder)} + '/' + process.pid, String(heapUsed + external));
  });`;

/** The bytes that a program still holds on to. */
const weigh = async (pid: number) => {
  const file = join(folder, String(pid));
  // Emptied first, so that a figure from an earlier weighing can't pass for the new one; an empty
  // file reads as 0.
  writeFileSync(file, '');
  process.kill(pid, 'SIGUSR2');
  return waitFor(async () => Number(readFileSync(file, 'utf8')));
};

test('outlives 1,000 calls with cancels and pulled cables', { timeout: 120_000 }, async () => {
  // Set before the host starts, so that the programs it launches inherit it. `--expose-gc`
  // provides the `gc` that the script calls.
  vi.stubEnv('NODE_OPTIONS', `--expose-gc --import=data:text/javascript,${encodeURIComponent(scales)}`);
  const host = await startHost({ seed: words });
  onTestFinished(host.stop);

  const pullCable = async () => {
    await host.call('GetAddress', { ...address, show_display: true });
    const waiting = host.call('ButtonAck');
    // The expectation is attached before the cable is pulled, so the rejection never goes
    // unhandled.
    const lost = expect(waiting).rejects.toThrow('device disconnected');
    await waitFor(async () => (await host.device.state()).waits);
    await host.device.control('unplug');
    await host.device.control('plug');
    await lost;
    await host.acquire();
  };
  const cancel = async () => {
    await host.call('GetAddress', { ...address, show_display: true });
    // Wherever it comes in between, the host's waiting call ends, and the next one gets its own answer.
    const [reply] = await Promise.all([host.call('ButtonAck'), host.post('Cancel')]);
    expect(reply.message.code).toBe('Failure_ActionCancelled');
  };
  const use = async (calls: number) => {
    for (let call = 1; call <= calls; call++) {
      // Of 1,000 calls, 10 pull the cable, 90 are cancelled and 900 ask for the features.
      if (call % 100 === 0) await pullCable();
      else if (call % 10 === 0) await cancel();
      else expect((await host.call('GetFeatures')).type).toBe('Features');
    }
  };

  // A warm-up, so that what is loaded once on first use is already part of the first figure.
  await use(300);
  const programs = [host.device.pid, host.daemon.pid];
  const before = await Promise.all(programs.map(weigh));
  await use(1000);
  const after = await Promise.all(programs.map(weigh));
  // This allows growth of less than 2,000 bytes per call on average.
  for (const [index, bytes] of after.entries()) expect(bytes - before[index]!).toBeLessThan(2_000_000);

  await host.release();
  expect(await host.list()).toMatchObject([{ session: null, debugSession: null }]);
});
