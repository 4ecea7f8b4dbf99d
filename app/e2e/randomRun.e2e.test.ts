/*
 * Takes random steps through the wallet, with payments and disturbances among them, and then
 * compares what the chain received with what was agreed to on the device. A step that fails is
 * passed over, since the page may offer nothing fitting at that moment. What counts is that no
 * error is shown, that everything open can be left again, and that the receiver got only confirmed
 * amounts, none of them twice.
 */
import { RECEIVERS } from '@orvel/simulator';
import { afterEach, expect, test } from 'vitest';
import { createUser } from '../../scripts/e2e/createUser.ts';
import { type StartedApp, startApp } from '../../scripts/e2e/startApp.ts';
import { connect } from '../../simulator/chain/client.ts';
import { createRandom, readSeeds } from '../testing/random.ts';

/** Runs a seed again, or more of them: SEEDS=1,2,3 ./test randomRun */
const SEEDS = readSeeds('1');
const STEPS = 70;
/** What isn't there soon is left out: the run goes on with something else. */
const BRIEFLY = { timeout: 1500 };
/** These would end the run itself, or leave the wallet for a flow of many steps. */
const NEVER =
  /Reset app|Wipe|Tor|Change PIN|Eject|Disable all|Check backup|Up to date|Activate|Enable passphrase|hidden wallet|Language/i;

let app: StartedApp;
afterEach(() => app.stop());

test.for(SEEDS)(
  'random run %i breaks nothing, and pays only what the device confirmed',
  { timeout: 600_000 },
  async (seed) => {
    app = await startApp({ devices: [{ auto: false }] });
    const { page, device, world } = app;
    const user = createUser(app);
    const { random, pick } = createRandom(seed);
    const click = (id: string) => user.get(id).first().click(BRIEFLY);

    /** Every payment has an amount of its own, in satoshis. */
    let amount = 20_000;
    // The amount on the last screen that was agreed to. It counts as confirmed only if the total
    // is agreed to right after it.
    let shownAmount: string | undefined;
    const confirmed = new Set<string>();
    // The screen is read before the button is pressed, because that moves it on. 'Send 0.00020011'
    // gives '20011', which is the amount in satoshis; agreeing to the total then adds it to the
    // confirmed ones. A refusal forgets it.
    const answerDevice = async (agrees: boolean) => {
      const { waits, screen } = await device.state();
      if (!waits) return;
      await device.control(agrees ? 'press' : 'refuse');
      const sent = /^Send 0\.0*(\d+)/.exec(screen[0] ?? '')?.[1];
      if (agrees && screen[0]?.startsWith('Total amount') && shownAmount) confirmed.add(shownAmount);
      shownAmount = agrees ? sent : undefined;
    };

    const DISTURBANCES = {
      async unplug() {
        // The message is waited for only briefly, and the device is plugged in again whether it
        // came or not.
        await device.control('unplug');
        await page
          .getByText('Connect your Vexlon')
          .first()
          .waitFor(BRIEFLY)
          .catch(() => {});
        await device.control('plug');
      },
      async stopDaemon() {
        await app.stopDaemon();
        await app.startDaemon();
      },
      loseAnswer: () => world.chain.control('btc', 'fault', { fault: 'lost', method: 'sendTransaction' }),
      async stopChain() {
        await world.chain.control('btc', 'fault', { fault: 'close' });
        await world.chain.control('btc', 'fault', { fault: 'refuse', times: 2 });
        await world.mine('btc');
      },
      mine: () => world.mine(pick(['btc', 'eth', 'xrp'])),
      reload: () => page.reload(),
    };
    const disturb = () => pick(Object.values(DISTURBANCES))();

    const pay = async (mayBeDisturbed = true) => {
      const timeout = mayBeDisturbed ? { timeout: 5000 } : undefined;
      // 0 and 1 disturb before that answer on the device, 2 and 3 before the sending, and 4 to 6
      // not at all. The -1 never matches, so the first payment goes undisturbed.
      const moment = mayBeDisturbed ? random(7) : -1;
      // Raised before anything can fail, so an abandoned payment's amount isn't used again. The
      // first is 20010, and with the 1 added below the form gets 0.00020011.
      amount += 10;
      for (const id of ['@orvel/menu/wallet-index', '@account-menu/btc/normal/0', '@wallet/menu/wallet-send'])
        await user.get(id).first().click(timeout);
      await user.get('@send/header-dropdown').waitFor(timeout);
      if (await user.get('clear-form').isVisible()) await user.get('clear-form').click(timeout);
      await user.get('outputs[0].address').fill(RECEIVERS.btc, timeout);
      await user.get('outputs[0].amount').fill(`0.000${amount + 1}`, timeout);
      await user.get('@send/review-button').click(timeout);
      for (const step of [0, 1]) {
        await expect.poll(async () => (await device.state()).waits, timeout).toBe('press');
        if (step === moment) await disturb();
        await answerDevice(true);
      }
      if (moment === 2 || moment === 3) await disturb();
      // The second click must not pay again; the test's end would see the same amount twice.
      await user.get('@modal/send').dblclick(timeout);
    };

    const clickAnything = async () => {
      // With a dialog open only the last one is searched, as it covers what lies beneath.
      const scope = (await page.getByRole('dialog').count()) ? page.getByRole('dialog').last() : page;
      const target = pick(await scope.locator('button:enabled:visible, [role=option]:visible').all());
      if (
        !NEVER.test(
          await target.evaluate((element) => `${element.textContent} ${element.ariaLabel}`, null, BRIEFLY),
        )
      )
        await target.click(BRIEFLY);
    };

    // clickAnything is listed three times to be drawn more often. leaveEverything is defined
    // further down, which works because the acts run only later.
    const ACTS = [
      () =>
        click(
          `@orvel/menu/${pick(['orvel-index', 'wallet-index', 'notifications-index', 'settings-index'])}`,
        ),
      () => click(`@account-menu/${pick(['btc', 'eth', 'xrp'])}/normal/0`),
      () => click(`@wallet/menu/wallet-${pick(['send', 'receive', 'coinmarket-buy'])}`),
      async () =>
        pick(await page.locator('input[type=text]:visible, input:not([type]):visible').all()).fill(
          pick(['', '0', '1e9', '-1', '0.1', '😀', '<b>']),
          BRIEFLY,
        ),
      () => page.keyboard.press('Escape'),
      () => answerDevice(random(2) === 0),
      clickAnything,
      clickAnything,
      clickAnything,
      disturb,
      async () => {
        await leaveEverything();
        await pay();
      },
    ];

    /** Whatever is open can be left with the device's and the page's own controls. */
    const leaveEverything = async () => {
      // Repeated until no modal is open, no lock is held and the device is connected and loaded.
      // Each lock adds an entry to the list, so a single one keeps it from matching.
      const leave = async () => {
        await answerDevice(false);
        await page.keyboard.press('Escape');
        const wayOut = page
          .getByRole('button', { name: /^(Use Vexlon here|Cancel|Close|Refresh|Take me back to Orvel)$/ })
          .last();
        if (await wayOut.isVisible()) await wayOut.click(BRIEFLY).catch(() => {});
        return user.read(({ modal, orvel }) => [
          modal.context,
          ...orvel.locks,
          orvel.device?.connected && orvel.loaded,
        ]);
      };
      await expect.poll(leave, { timeout: 60_000, interval: 300 }).toEqual(['@modal/context-none', true]);
    };

    await user.seeWallet('Standard wallet');
    // One payment that has to succeed, so there is something to compare at the end even if all
    // later ones are abandoned.
    await pay(false);
    await app.see('BTC sent from');
    for (let step = 0; step < STEPS; step++) {
      const act = pick(ACTS);
      await act().catch(() => {});
      expect(await page.getByTestId('@orvel/error').allTextContents(), `step ${step}`).toEqual([]);
      // After steps 9, 19 and so on up to 69, the last one.
      if (step % 10 === 9) await leaveEverything();
    }

    // Faults that are still set would hit the test's own question to the indexer too.
    await world.chain.control('btc', 'heal');
    const indexer = await connect(`${world.backends.btc}/websocket`);
    const ask = () =>
      indexer.ask('getAccountInfo', { descriptor: RECEIVERS.btc, details: 'txs', pageSize: 1000 });
    const { transactions } = (await ask()) as {
      transactions: { vout: { value: string; addresses: string[] }[] }[];
    };
    indexer.close();
    const paid = transactions.flatMap(({ vout }) =>
      vout.filter(({ addresses }) => addresses.includes(RECEIVERS.btc)).map(({ value }) => value),
    );
    // An empty list would pass both of the checks that follow.
    expect(paid.length).toBeGreaterThan(0);
    expect(paid.filter((value) => !confirmed.has(value))).toEqual([]);
    expect(new Set(paid).size).toBe(paid.length);
    expect(app.errors).toEqual([]);
  },
);
