/*
 * Drives a simulated device through random locks, pulled cables and button presses while a loop
 * beside it types what the device asks for. The loop also collects each recovery error that it
 * sees, and the run fails if there was any, as the words typed are right. After the random steps
 * the wallet is led out of whatever state it is in, until no prerequisite is left and discovery is
 * completed.
 */
import { SCENE_SEED } from '@orvel/simulator';
import { expect, onTestFinished, test } from 'vitest';
import { authorizeDevice } from '../actions/device/authorizeDevice.ts';
import { toggleRememberDevice } from '../actions/device/deviceActions.ts';
import { unlockDevice } from '../actions/device/unlockDevice.ts';
import { checkSeed, rerun } from '../actions/recovery/recoveryActions.ts';
import { closeModalApp } from '../actions/router/closeModalApp.ts';
import { goto } from '../actions/router/goto.ts';
import { DiscoveryStatus } from '../tables/ACTION_TYPES.ts';
import { LOCK_ROUTER } from '../tables/LOCKS.ts';
import { createRandom, readSeeds } from '../testing/random.ts';
import { startWallet } from '../testing/startWallet.ts';
import { getPrerequisite } from '../utils/device/getPrerequisite.ts';
import { getDiscoveryForDevice } from '../utils/discovery/getDiscovery.ts';

/** Runs a seed again, or more of them: SEEDS=1,2,3 ./test randomLocks */
const SEEDS = readSeeds('3');
const STEPS = 25;

const PIN = '1234';
const WORDS = SCENE_SEED.split(' ');
const MESSAGES = ['GetFeatures', 'Initialize', 'GetAddress', 'GetPublicKey', 'RecoveryDevice'];

test.for(SEEDS)(
  'random run %i: a device that locks itself and loses its cable never fails a right seed, and works in the end',
  { timeout: 300_000 },
  async (seed) => {
    const { random, pick } = createRandom(seed);
    const wallet = await startWallet({
      device: { pin: PIN },
      state: { analytics: { confirmed: true } },
    });
    onTestFinished(() => wallet.stop());
    const { dispatch, getState, host } = wallet;
    const { device } = host;
    const log: string[] = [];
    const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
    // The router lock doesn't count, as an open foreground application holds it even when no work
    // is going on.
    const isBusy = () => getState().orvel.locks.some((lock) => lock !== LOCK_ROUTER);

    /** Types what the device asks for; its buttons it presses itself. */
    const answer = async () => {
      const { waits, recovery_word_pos } = await device.state();
      // Keyed by what the device waits for; any other value finds no text and nothing is typed. A
      // wrong PIN is given only when `random(5)` is 0. Word positions count from 1, so position 3
      // takes `WORDS[2]`.
      const texts = {
        pin: random(5) ? PIN : '99',
        count: `${WORDS.length}`,
        word: WORDS[recovery_word_pos! - 1]!,
      };
      const text = texts[waits as keyof typeof texts];
      if (!text) return;
      log.push(`types ${text}`);
      // The cable may have been pulled a moment ago.
      await device.control('type', text).catch(() => undefined);
    };
    // Filled after each answer, since an error may be gone again by the end of the run.
    const verdicts = new Set<string | undefined>();
    let isThere = true;
    // Has to run beside the steps: the work they start can't go on until the device gets its
    // answers.
    const answering = (async () => {
      while (isThere) {
        await answer();
        verdicts.add(getState().recovery.error);
        await pause(20);
      }
    })();

    const ACTS = {
      lock: () => device.control('lock'),
      lockAtMessage: () => device.control('lock', pick(MESSAGES)),
      async pullCable() {
        await device.control('unplug');
        await pause(random(800));
        await device.control('plug');
      },
      async remember() {
        const selected = getState().orvel.device;
        if (selected?.state) await dispatch(toggleRememberDevice(selected));
      },
    };
    /** Their buttons are disabled while the device works or is away. */
    const BUTTONS = {
      async checkSeed() {
        await dispatch(goto('recovery-index'));
        // Not awaited, as the check lasts until its words are typed, and the next steps are meant
        // to fall into the middle of it.
        void dispatch(checkSeed());
      },
      openSettings: () => dispatch(goto('settings-device')),
      openDashboard: () => dispatch(goto('orvel-index')),
      async enterPin() {
        void dispatch(unlockDevice(getState().orvel.device!));
      },
    };

    await dispatch(goto('wallet-index'));
    for (let step = 0; step < STEPS; step++) {
      const canPress = !isBusy() && getState().orvel.device?.connected;
      // Buttons are an option only for an idle, connected device, and even then `random(2)`
      // decides. The other acts can come at any time.
      const [name, act] = pick(Object.entries(canPress && random(2) ? BUTTONS : ACTS));
      log.push(name);
      // A pulled cable is thereby plugged in again before the next step.
      await act();
      await pause(random(700));
    }

    log.push('lets it finish');
    const settle = (look: () => unknown, wanted: unknown) =>
      expect.poll(look, { timeout: 60_000, interval: 100, message: log.join('\n') }).toEqual(wanted);
    // The closing actions need an idle and connected device, so the last act has to run out first.
    await settle(() => [isBusy(), getState().orvel.device?.connected], [false, true]);
    await dispatch(closeModalApp());
    await dispatch(goto('orvel-index'));
    // This poll acts as well as looks. Each idle round takes at most one step towards a usable
    // wallet, and a later round sees its effect, so a second wrong PIN is simply followed by
    // another attempt.
    await settle(() => {
      const { orvel, router } = getState();
      const need = getPrerequisite(getState());
      if (!isBusy()) {
        // After a wrong PIN the window offers to go on.
        if (need === 'device-recovery-mode') void dispatch(rerun());
        else if (router.app === 'recovery') void dispatch(closeModalApp());
        else if (orvel.device?.authFailed) void dispatch(authorizeDevice());
      }
      return [isBusy(), need, getDiscoveryForDevice(getState())?.status];
    }, [false, undefined, DiscoveryStatus.COMPLETED]);
    // Ends the loop and waits for its last round, so that the verdicts are complete before they
    // are compared.
    isThere = false;
    await answering;
    expect([...verdicts], log.join('\n')).toEqual([undefined]);
  },
);
