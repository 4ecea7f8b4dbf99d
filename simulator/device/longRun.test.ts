import { readFileSync } from 'node:fs';
import { expect, onTestFinished, test } from 'vitest';
import { startHost, waitFor, words } from './testHost.ts';

const address = {
  address_n: [44, 1, 0].map((level) => level + 0x80000000).concat(0, 0),
  coin_name: 'Testnet',
};

const megabytes = (pid: number) =>
  Number(/VmRSS:\s+(\d+)/.exec(readFileSync(`/proc/${pid}/status`, 'utf8'))![1]) / 1024;

test('outlives 1,000 calls with cancels and pulled cables', { timeout: 120_000 }, async () => {
  const host = await startHost({ seed: words });
  onTestFinished(host.stop);

  const pullCable = async () => {
    await host.call('GetAddress', { ...address, show_display: true });
    const waiting = host.call('ButtonAck');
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
      if (call % 100 === 0) await pullCable();
      else if (call % 10 === 0) await cancel();
      else expect((await host.call('GetFeatures')).type).toBe('Features');
    }
  };

  await use(300);
  const programs = [host.device.pid, host.daemon.pid];
  const before = programs.map(megabytes);
  await use(1000);
  for (const [index, pid] of programs.entries()) expect(megabytes(pid) - before[index]!).toBeLessThan(15);

  await host.release();
  expect(await host.list()).toMatchObject([{ session: null, debugSession: null }]);
});
