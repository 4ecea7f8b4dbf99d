/*
 * Runs each kind of worker in a real browser and checks that its errors reach the page with code
 * and message.
 */
import { expect, test } from 'vitest';
import { RippleWorker, TallymoorWorker } from './factories.ts';
import { Veskar } from './Veskar.ts';

test.each([TallymoorWorker, RippleWorker])('the page starts a worker that answers', async (worker) => {
  const veskar = new Veskar({ name: 'BTC', worker, server: [] });
  await expect(veskar.connect()).rejects.toMatchObject({
    code: 'veskar/connect',
    message: 'Endpoint not set',
  });
  // Settings are handed over at a start, so the new server counts only after dispose.
  veskar.settings.server.push('http://127.0.0.1:1/btc');
  veskar.dispose();
  await expect(veskar.connect()).rejects.toThrow('All backends are down');
  veskar.dispose();
});
