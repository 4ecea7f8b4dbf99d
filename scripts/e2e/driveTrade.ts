import { expect } from 'vitest';
import { checkPage } from './checkPage.ts';
import type { StartedApp } from './startApp.ts';

export const PATIENCE = { timeout: 45_000 };

/** Open trades are asked about every 30 s, which no story should sit through. */
const hurryWatchers = () => {
  const own = window.setInterval;
  window.setInterval = ((work: () => void, ms?: number) => own(work, ms === 30_000 ? 700 : ms)) as typeof own;
};

/** The steps that the stories of trading share. */
export const driveTrade = (app: StartedApp) => {
  const byId = (id: string) => app.page.getByTestId(id);
  const press = (name: string | RegExp) =>
    app.page.getByRole('button', { name, exact: true }).filter({ visible: true }).first().click();
  let followed = 0;

  return {
    byId,
    press,
    async open(tab: 'buy' | 'sell' | 'exchange' | 'spend', symbol = 'btc') {
      await app.page.addInitScript(hurryWatchers);
      await app.page.evaluate(hurryWatchers);
      // No page is left while the device is asked for its wallet.
      await expect
        .poll(() => press('My accounts').then(() => byId('@account-menu/search-input').count()), PATIENCE)
        .toBe(1);
      await byId(`@account-menu/${symbol}/normal/0`).click();
      await press('Trade');
      await byId(`@trade/tab/wallet-coinmarket-${tab}`).click();
      await byId('@wallet/discovery-progress-bar').waitFor({ state: 'detached' });
    },
    async choose(select: string, value: string) {
      await byId(`${select}/input`).click();
      await byId(`${select}/option/${value}`).click();
    },
    async takeOffer(provider: string, picture?: string) {
      await byId(`@trade/offer/${provider}`)
        .first()
        .getByRole('button', { name: /^(Get this|Register)/ })
        .click();
      await app.page.getByRole('checkbox').click();
      if (picture) await checkPage(app, picture);
      await byId('@trade/terms/confirm').click();
    },
    /** Opens the next page that the application has handed to the system's browser. */
    async follow() {
      await expect.poll(() => app.opened().length, PATIENCE).toBeGreaterThan(followed);
      return app.browse(app.opened()[followed++]!, await app.world.partner.browserArguments());
    },
    /** Presses twice, as a nervous hand does, and sends what the device has signed. */
    async pay() {
      await byId('@trade/pay').dblclick();
      await byId('@modal/send').click();
    },
    /** Finds blocks until the page shows this. */
    async mineUntil(coin: Parameters<StartedApp['world']['mine']>[0], text: string) {
      await expect
        .poll(() => app.world.mine(coin).then(() => app.page.getByText(text).count()), {
          ...PATIENCE,
          interval: 1000,
        })
        .toBeGreaterThan(0);
    },
    lastOrder: async () => (await app.world.partner.orders()).at(-1)!,
  };
};
