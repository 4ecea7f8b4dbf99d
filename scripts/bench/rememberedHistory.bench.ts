/*
 * Loads all transactions of a large account, has the wallet remembered, and then times two things:
 * how long a newly mined payment takes to reach the page's store, and how long the restarted
 * program needs to show its dashboard. The preparation is awaited by counting, first the
 * transactions in the state and then the stored rows, because both measurements are meant for a
 * complete history.
 */
import type { AppState } from '../../app/state/AppState.ts';
import { countStored, readStore } from '../e2e/pageStore.ts';
import { startMeasuring } from './startMeasuring.ts';

/** What a remembered account with 10,000 transactions, all of them loaded, costs at a confirmation and a restart. */
const { app, measure, find } = await startMeasuring({ scene: 'large' });

/**
 * Takes the longest list of any account, counting only filled places, since a list may have gaps
 * where pages aren't loaded. Without any list the maximum is -Infinity, which simply keeps the
 * caller waiting.
 */
const countLoaded = () =>
  readStore(app.page, ({ wallet }: AppState) =>
    Math.max(...Object.values(wallet.transactions.transactions).map((list) => list.filter(Boolean).length)),
  );
/**
 * Asks again 200 ms after each "no", so a measured time can be late by about that much. It has no
 * time limit of its own.
 */
const until = async (isDone: () => Promise<boolean>) => {
  while (!(await isDone())) await app.page.waitForTimeout(200);
};

try {
  await app.page.getByRole('button', { name: 'My accounts' }).click();
  await find('@account-menu/xrp/normal/0').click();
  await find('@wallet/discovery-progress-bar').waitFor({ state: 'detached' });
  await find('@account-menu/btc/normal/0').click();
  await find('@transactions/pagination').waitFor();
  // This search makes the application load the whole history, not just the pages looked at; it is
  // cleared again once everything is there.
  await find('@wallet/accounts/search-transactions').fill('> 0');
  await until(async () => (await countLoaded()) >= 10_000);
  await find('@wallet/accounts/search-transactions').fill('');
  await find('@menu/switch-device').click();
  await app.page.getByRole('switch').click();
  await until(async () => (await countStored(app.page, 'txs')) >= 10_000);
  await app.page.keyboard.press('Escape');
  await app.page.waitForTimeout(5000);

  const before = await countStored(app.page, 'txs');
  const address = await readStore(
    app.page,
    ({ wallet }: AppState) =>
      wallet.accounts.find(({ symbol, accountType }) => symbol === 'btc' && accountType === 'normal')!
        .addresses!.unused[0]!.address,
  );
  await app.world.pay('btc', address, '100000');
  await app.page.waitForTimeout(3000);
  await measure('confirmation', async () => {
    await app.world.mine('btc');
    await until(async () => (await countStored(app.page, 'txs')) > before);
  });

  await app.restart();
  await measure('restart to dashboard', () => find('@dashboard/graph').waitFor(), { fromPageStart: true });
} finally {
  await app.stop();
}
