/*
 * Leads a simulated device through the set-up, and then through backup, check and update, while
 * swaps, pulled cables and other disturbances come in between. startRun starts the application and
 * returns the helpers; play recognises the screen that is shown, perhaps disturbs it, does its
 * step and looks again. Which screens are disturbed, and how, is drawn from the seed. Each test
 * ends by comparing what the device has kept and by expecting no errors from the application.
 */
import { SCENE_SEED } from '@orvel/simulator';
import { afterEach, expect, test } from 'vitest';
import { createUser } from '../../scripts/e2e/createUser.ts';
import { type AppOptions, type StartedApp, startApp } from '../../scripts/e2e/startApp.ts';
import type { DesktopApi } from '../services/DesktopApi.ts';
import { personWith } from '../testing/person.ts';
import { createRandom, readSeeds } from '../testing/random.ts';

/** Runs a seed again, or more of them: SEEDS=1,2,3 ./test deviceRun */
const SEEDS = readSeeds('1');
/** One of so many screens is disturbed before the user goes on. */
const CALM = 3;

/**
 * Set by startRun and stopped after each test, so every seed gets a fresh application.
 */
let app: StartedApp;
afterEach(() => app.stop());

/**
 * play knows a screen by its text alone, and after goOn waits for that text to be hidden. A text
 * that stays visible on the next screen would hold the run up until it fails.
 */
interface Screen {
  /** Of all screens of its flow only this one shows it. */
  text: string | RegExp;
  /** What the user does there; the flow's last screen has nothing to do. */
  goOn?(): Promise<unknown>;
  /** Nothing happens to the device here. */
  isCalm?: true;
}

interface Flow {
  /**
   * Leads to the flow's first screen. It is called when play starts and again after a reload; the
   * set-up has none, as the application opens there by itself.
   */
  open?(): Promise<unknown>;
  screens: Screen[];
  /** What the page says to somebody who has plugged in another device. */
  stranger: string | RegExp;
}

/** What may be said of the user's own device only. */
const VERDICTS = /Wallet backup complete|Backup failed|PIN set|Your backup is correct|Do you have your seed/;

/** A user whose device is swapped, unplugged, locked and more on the way through the program's applications. */
const startRun = async (seed: number, options: AppOptions) => {
  // The options come last, so a test can replace the scene as well.
  app = await startApp({ scene: 'empty', ...options });
  const { device, page } = app;
  const user = createUser(app);
  const { random } = createRandom(seed);

  // A string has to be the button's whole name, while a pattern may match a part. Of several such
  // buttons the last in the document is clicked.
  const click = (name: string | RegExp) =>
    page
      .getByRole('button', { name, exact: typeof name === 'string' })
      .last()
      .click();
  // Hidden matches are dropped first, so a count of 0 means that the user can't see the text.
  const find = (text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();
  const tickAll = async () => {
    // The list is taken once and without waiting, so the boxes must be on the page before this is
    // called.
    for (const item of await page.getByTestId(/@backup\/check-item/).all()) await item.click();
  };

  // What the other device held after the first swap. Every later swap compares with it again, so a
  // change made to that device at any point of the run is noticed.
  let stranger: unknown;
  // Set when a provider's page has led back, and cleared once the page has followed.
  let isReturnDue = false;
  /** Once nothing is open any more, the page of the return is. */
  const followReturn = async () => {
    if (isReturnDue) await page.waitForURL(/coinmarket/);
    isReturnDue = false;
  };
  const DISTURBANCES = {
    async swap(flow: Flow) {
      // Only the first swap describes the other device; later ones pass nothing. The swap at the
      // end brings the user's own device back.
      await device.control('swap', stranger ? undefined : { seed: SCENE_SEED, label: 'Other' });
      stranger ??= await device.kept();
      await find(flow.stranger).waitFor();
      expect(await find(VERDICTS).count()).toBe(0);
      expect(await device.kept()).toEqual(stranger);
      await device.control('swap');
    },
    async pullCable() {
      await device.control('unplug');
      // The application must have noticed that the device is gone before the cable goes in again,
      // or the disturbance could pass unseen.
      await expect.poll(() => user.read(({ orvel }) => !!orvel.device?.connected)).toBe(false);
      await device.control('plug');
    },
    /** A provider's page leads back: that may not break off what is open. */
    async comeBack() {
      // Runs inside the page, where the desktop API is. The path is encoded to fit into one query
      // value: each '/' becomes '%2F'.
      const link = await page.evaluate(async () => {
        const { desktopApi } = window as unknown as { desktopApi: DesktopApi };
        const path = encodeURIComponent('/coinmarket-redirect/detail/btc/normal/0/x');
        const address = `${await desktopApi.getHttpReceiverAddress('/buy-redirect')}?p=${path}`;
        desktopApi.expectReturn(address);
        // Its answer shows that the message before it has arrived.
        await desktopApi.getTorAddress();
        return address;
      });
      // The test fetches the address itself, in place of the user's browser. The page's move is
      // only noted as due here, and followReturn waits for it later.
      expect(await (await fetch(link)).text()).toContain('You may now close this window.');
      isReturnDue = true;
    },
    lock: () => device.control('lock'),
    async reload(flow: Flow) {
      // A reload closes whatever was open. So a return that is due comes first, and only then is
      // the flow opened anew; the other way round, the return could lead away from it.
      await page.reload();
      await followReturn();
      await flow.open?.();
    },
  };
  type Disturbance = keyof typeof DISTURBANCES;

  /** All of them come before one comes again. */
  let left: Disturbance[] = [];
  // Draws without putting back: of three names, an index of 1 takes the second and leaves the
  // first and third for next time. What is left carries over from one flow to the next within a
  // run. The log line tells where a failing seed was disturbed.
  const disturb = async (flow: Flow, text: string | RegExp, names: readonly Disturbance[]) => {
    if (!left.length) left = [...names];
    const [name] = left.splice(random(left.length), 1);
    console.info(`${name} at "${text}"`);
    await DISTURBANCES[name!](flow);
  };

  /** On a busy machine a device may be too slow to be read when it is plugged in. */
  const unread: Screen = {
    text: 'Another session is running',
    goOn: () => click('Use Vexlon here'),
    isCalm: true,
  };

  /** Goes from screen to screen, whichever it is led to, until the last one. */
  const play = async (names: readonly Disturbance[], flow: Flow) => {
    // Put last, so that it wins over a screen of the flow that is visible at the same time.
    const screens = [...flow.screens, unread];
    await flow.open?.();
    for (;;) {
      let screen: Screen | undefined;
      const look = async () => {
        const shown = await Promise.all(screens.map(({ text }) => find(text).count()));
        // The latest visible screen in the list counts: counts of 1, 0 and 1 give the third. With
        // none visible the index is -1, the screen is undefined, and the poll goes on.
        screen = screens[shown.findLastIndex((count) => count > 0)];
        return !!screen;
      };
      await expect.poll(look, { timeout: 45_000 }).toBe(true);
      const { text, goOn, isCalm } = screen!;
      // A screen without a step ends the flow. Closing it is left to the test.
      if (!goOn) return;
      // A calm screen is sorted out before a number is drawn, so it doesn't use up one of the
      // seed's. Of the others about one in three is disturbed.
      if (!isCalm && random(CALM) === 0) {
        await disturb(flow, text, names);
        // The next step must reach the user's own device, so both its label and its connection
        // have to be back first.
        await expect.poll(() => user.read(({ orvel }) => orvel.device?.label)).not.toBe('Other');
        await expect.poll(() => user.read(({ orvel }) => !!orvel.device?.connected)).toBe(true);
        await expect.poll(look, { timeout: 45_000 }).toBe(true);
        // The disturbance may have led to another screen, such as an earlier one. Its step is then
        // looked up from the start of the loop, instead of doing this one in the wrong place.
        if (screen!.text !== text) continue;
      }
      await goOn();
      // Without this wait the loop could find the same screen once more and do its step twice.
      await find(text).waitFor({ state: 'hidden' });
    }
  };
  return { device, page, user, click, find, tickAll, play, followReturn };
};

test.for(SEEDS)(
  'device run %i: swaps, pulled cables and returns leave every step of the set-up its way on',
  { timeout: 600_000 },
  async (seed) => {
    // The device starts without a seed or a label, and doesn't press its own buttons: person does
    // that below.
    const { device, user, click, tickAll, play, followReturn } = await startRun(seed, {
      firstRun: true,
      devices: [{ firmware: '2.3.1', seed: undefined, label: undefined, auto: false }],
    });
    const person = personWith(device);
    await play(['swap', 'pullCable', 'comeBack'], {
      stranger: 'You are using a different Vexlon',
      screens: [
        { text: 'Anonymous data collection', goOn: () => click('Confirm'), isCalm: true },
        { text: 'Security check', goOn: () => click('Setup Vexlon'), isCalm: true },
        { text: 'New firmware is ready', goOn: () => click('Skip update') },
        { text: 'restore one from a backup', goOn: () => click('Create new wallet') },
        {
          text: 'Standard seed backup',
          // The click and the press on the device run side by side, and the step is over when both
          // are done.
          goOn: () => Promise.all([click(/Standard seed backup/), person.press()]),
        },
        { text: 'almost ready', goOn: () => click('Create backup') },
        {
          text: 'Click to confirm',
          async goOn() {
            await tickAll();
            await click('Begin backup');
            // Twelve presses one after another, each waited for before the next.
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
    // Compares only the fields named here; whatever else the device keeps may differ.
    expect(await device.kept()).toMatchObject({ needs_backup: false, unfinished_backup: false });
    // The device is at work until its wallet is open.
    await user.get('@passphrase-type/standard').click();
    await followReturn();
    expect(app.errors).toEqual([]);
  },
);

/**
 * The device is set up with it and the typing loop enters it, so the two can't drift apart.
 */
const PIN = '1234';

test.for(SEEDS)(
  'device run %i: a device that locks itself, is swapped or loses its page is backed up, checked and updated',
  { timeout: 600_000 },
  async (seed) => {
    const { device, page, user, click, find, tickAll, play, followReturn } = await startRun(seed, {
      devices: [{ firmware: '2.3.1', pin: PIN, needsBackup: true, uploadTime: 8000 }],
    });
    // Keeps the typing loop alive. The finally block clears it, also when the test fails.
    let isThere = true;
    const words = SCENE_SEED.split(' ');
    /** The device presses its own buttons, but what it wants to know somebody has to type. */
    const typing = (async () => {
      // Runs beside the flows and looks about every 50 ms whether the device waits for input, so
      // that no screen's step has to care about a PIN that is asked for in between.
      while (isThere) {
        const { waits, recovery_word_pos } = await device.state();
        // Word positions count from 1: position 3 reads index 2. Without a position the lookup
        // gives undefined, which doesn't matter, as the entry is used only when a word is asked
        // for.
        const texts = { pin: PIN, count: `${words.length}`, word: words[recovery_word_pos! - 1]! };
        const text = texts[waits as keyof typeof texts];
        // The cable may have been pulled a moment ago.
        if (text) await device.control('type', text).catch(() => {});
        await new Promise((resolve) => setTimeout(resolve, 50));
      }
    })();

    // Starts from the main menu and waits for the wallet before going to the settings, so it works
    // from a freshly reloaded page too.
    const open = async (button: string) => {
      await page.getByTestId('@orvel/menu/orvel-index').click();
      await user.seeWallet('My wallet');
      await page.getByTestId('@orvel/menu/settings-index').click();
      await page.getByTestId('@settings/menu/settings-device').click();
      await page.getByTestId('@settings/device').getByRole('button', { name: button }).click();
    };
    const names = ['swap', 'pullCable', 'comeBack', 'lock', 'reload'] as const;
    // Lets the installation be interrupted once only; the second attempt has to run through.
    let isCutOff = false;
    try {
      await play(names, {
        open: () => open('Create backup'),
        stranger: 'Reconnect your Vexlon',
        screens: [
          {
            text: 'You have enough time to back up your wallet',
            async goOn() {
              await tickAll();
              await click('Create backup');
            },
          },
          { text: 'Wallet backup complete' },
        ],
      });
      // The flow has ended on its last screen, which play leaves as it is. Only after the dialog
      // is closed can a return that is due be followed.
      await tickAll();
      await click('Close');
      await followReturn();
      await play(names, {
        open: () => open('Check backup'),
        stranger: 'Reconnect your Vexlon',
        screens: [
          {
            text: 'I understand that this only checks my backup',
            async goOn() {
              await find('I understand that this only checks my backup').click();
              await click('Start');
            },
          },
          { text: 'Your backup is correct' },
        ],
      });
      await click('Close');
      await followReturn();
      await play(names, {
        open: () => open('Update'),
        stranger: 'already has the latest firmware',
        screens: [
          { text: 'New firmware is ready', goOn: () => click('Install') },
          { text: 'I accept the risk', goOn: () => click('Enter PIN') },
          {
            text: 'Do you have your seed?',
            async goOn() {
              await find('Yes, I do!').click();
              await click('Continue');
            },
          },
          {
            text: 'Reconnect your Vexlon in bootloader mode',
            async goOn() {
              // The device has to come back in another mode, so here the unplugging belongs to the
              // flow itself.
              await device.control('unplug');
              await device.control('plug', 'bootloader');
              await click('Install');
            },
          },
          {
            text: /^Installing/,
            isCalm: true,
            async goOn() {
              // On the second visit there is nothing to do, and play just waits for the text to
              // go. On the first the cable is pulled, and the device is plugged in again only once
              // the failure is shown.
              if (isCutOff) return;
              isCutOff = true;
              await device.control('unplug');
              await find('Installation failed').waitFor();
              await device.control('plug');
            },
          },
          {
            text: 'Installation failed',
            isCalm: true,
            async goOn() {
              // The cable went in just before, so the retry waits until the application sees the
              // device.
              await expect.poll(() => user.read(({ orvel }) => !!orvel.device?.connected)).toBe(true);
              await click('Retry');
            },
          },
          { text: 'Completed' },
        ],
      });
      await click('Close');
      await followReturn();
      await page.getByTestId('@orvel/menu/orvel-index').click();
      await user.seeWallet('My wallet');
      // The update must have raised the firmware from 2.3.1 to 2.4.3 without touching the seed,
      // and no backup or check may be left half done.
      expect(await device.kept()).toMatchObject({
        firmware: [2, 4, 3],
        words: SCENE_SEED,
        needs_backup: false,
        unfinished_backup: false,
        recovery_mode: false,
      });
      expect(app.errors).toEqual([]);
    } finally {
      isThere = false;
      // Waits for the loop's last pass. Its own failure is dropped, so that it can't replace the
      // error that the test failed with.
      await typing.catch(() => {});
    }
  },
);
