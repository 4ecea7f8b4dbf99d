import { SCENE_SEED } from '@orvel/simulator';
import { afterEach, expect, test } from 'vitest';
import { createUser } from '../../scripts/e2e/createUser.ts';
import { type StartedApp, startApp } from '../../scripts/e2e/startApp.ts';
import type { DesktopApi } from '../services/DesktopApi.ts';
import { personWith } from '../testing/person.ts';

/** More runs: DEVICE_SEEDS=1,2,3 ./test deviceRun */
const SEEDS = (process.env.DEVICE_SEEDS ?? '1').split(',').map(Number);
/** One of so many screens is disturbed before the user goes on. */
const CALM = 3;

let app: StartedApp;
afterEach(() => app.stop());

const createRandom = (seed: number) => (below: number) => {
  seed = (Math.imul(seed, 1_664_525) + 1_013_904_223) >>> 0;
  return Math.floor((seed / 2 ** 32) * below);
};

interface Screen {
  /** Of all screens of its flow only this one shows it. */
  text: string | RegExp;
  /** What the user does there; the flow's last screen has nothing to do. */
  goOn?(): Promise<unknown>;
  /** Nothing happens to the device here. */
  isCalm?: true;
}

interface Flow {
  open?(): Promise<unknown>;
  screens: Screen[];
  /** What the page says to somebody who has plugged in another device. */
  stranger: string | RegExp;
}

/** What may be said of the user's own device only. */
const VERDICTS = /Wallet backup complete|Backup failed|PIN set|Your backup is correct|Do you have your seed/;

test.for(SEEDS)(
  'device run %i: swaps, pulled cables and returns leave every step its way on',
  { timeout: 600_000 },
  async (seed) => {
    app = await startApp({
      scene: 'empty',
      firstRun: true,
      devices: [{ firmware: '2.3.1', seed: undefined, label: undefined, auto: false }],
    });
    const { device, page } = app;
    const user = createUser(app);
    const person = personWith(device);
    const random = createRandom(seed);

    const click = (name: string | RegExp) =>
      page
        .getByRole('button', { name, exact: typeof name === 'string' })
        .last()
        .click();
    const find = (text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();
    const tickAll = async () => {
      for (const item of await page.getByTestId(/@backup\/check-item/).all()) await item.click();
    };

    let stranger: unknown;
    let isReturnDue = false;
    const DISTURBANCES = {
      async swap(flow: Flow) {
        await device.control('swap', stranger ? undefined : { seed: SCENE_SEED, label: 'Other' });
        stranger ??= await device.kept();
        await find(flow.stranger).waitFor();
        expect(await find(VERDICTS).count()).toBe(0);
        expect(await device.kept()).toEqual(stranger);
        await device.control('swap');
      },
      async pullCable() {
        await device.control('unplug');
        await expect.poll(() => user.read(({ orvel }) => !!orvel.device?.connected)).toBe(false);
        await device.control('plug');
      },
      /** A provider's page leads back: that may not break off what is open. */
      async comeBack() {
        const link = await page.evaluate(async () => {
          const { desktopApi } = window as unknown as { desktopApi: DesktopApi };
          const path = encodeURIComponent('/coinmarket-redirect/detail/btc/normal/0/x');
          const address = `${await desktopApi.getHttpReceiverAddress('/buy-redirect')}?p=${path}`;
          desktopApi.expectReturn(address);
          // Its answer shows that the message before it has arrived.
          await desktopApi.getTorAddress();
          return address;
        });
        expect(await (await fetch(link)).text()).toContain('You may now close this window.');
        isReturnDue = true;
      },
    };

    /** All of them come before one comes again. */
    let left: (keyof typeof DISTURBANCES)[] = [];
    const disturb = async (flow: Flow, text: string | RegExp) => {
      if (!left.length) left = Object.keys(DISTURBANCES) as typeof left;
      const [name] = left.splice(random(left.length), 1);
      console.info(`${name} at "${text}"`);
      await DISTURBANCES[name!](flow);
    };

    /** Goes from screen to screen, whichever it is led to, until the last one. */
    const play = async (flow: Flow) => {
      await flow.open?.();
      for (;;) {
        let screen: Screen | undefined;
        const look = async () => {
          const shown = await Promise.all(flow.screens.map(({ text }) => find(text).count()));
          screen = flow.screens[shown.findLastIndex((count) => count > 0)];
          return !!screen;
        };
        await expect.poll(look, { timeout: 45_000 }).toBe(true);
        const { text, goOn, isCalm } = screen!;
        if (!goOn) return;
        if (!isCalm && random(CALM) === 0) {
          await disturb(flow, text);
          await expect.poll(() => user.read(({ orvel }) => orvel.device?.label)).not.toBe('Other');
          await expect.poll(() => user.read(({ orvel }) => !!orvel.device?.connected)).toBe(true);
          await expect.poll(look, { timeout: 45_000 }).toBe(true);
          if (screen!.text !== text) continue;
        }
        await goOn();
        await find(text).waitFor({ state: 'hidden' });
      }
    };

    await play({
      stranger: 'You are using a different Vexlon',
      screens: [
        { text: 'Anonymous data collection', goOn: () => click('Confirm'), isCalm: true },
        { text: 'Security check', goOn: () => click('Setup Vexlon'), isCalm: true },
        { text: 'New firmware is ready', goOn: () => click('Skip update') },
        { text: 'restore one from a backup', goOn: () => click('Create new wallet') },
        {
          text: 'Standard seed backup',
          goOn: () => Promise.all([click(/Standard seed backup/), person.press()]),
        },
        { text: 'almost ready', goOn: () => click('Create backup') },
        {
          text: 'Click to confirm',
          async goOn() {
            await tickAll();
            await click('Begin backup');
            for (let word = 1; word <= 12; word++) await person.press();
          },
        },
        { text: 'Wallet backup complete', goOn: () => click('Continue to PIN') },
        { text: 'Set a PIN', goOn: () => click('Skip').then(() => click('Skip PIN')) },
        { text: 'Activate Coins', goOn: () => click('Complete setup') },
        { text: 'Setup complete!', goOn: () => click('Access Orvel') },
        { text: /^Dashboard$/ },
      ],
    });
    expect(await device.kept()).toMatchObject({ needs_backup: false, unfinished_backup: false });
    // The device is at work until its wallet is open.
    await user.get('@passphrase-type/standard').click();
    if (isReturnDue) await page.waitForURL(/coinmarket/);
    expect(app.errors).toEqual([]);
  },
);
