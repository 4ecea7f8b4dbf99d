/*
 * Works with six wallets on two simulated devices, with a simulated chain and drives, and disturbs
 * each piece of work with selections, ejections, pulled cables and delays. What belongs to each
 * wallet is derived from its words and passphrase independently of the store, and labels carry the
 * wallet's name, so anything that lands in the wrong place shows. Dialogs are answered by polling,
 * which nearly every wait depends on. Faults are collected along the way and compared once, after
 * the wallets have settled and been checked.
 */
import { type CoreEventMessage, UI_EVENT } from '@orvel/connect';
import { SCENE_SEED, startDevice } from '@orvel/simulator';
import { HDKey } from '@scure/bip32';
import { mnemonicToSeedSync } from '@scure/bip39';
import { p2pkh, TEST_NETWORK } from '@scure/btc-signer';
import { computeAddress, getBytes, hexlify, verifyMessage } from 'ethers';
import { expect, onTestFinished, test } from 'vitest';
import { authorizeDevice } from '../actions/device/authorizeDevice.ts';
import { createDeviceInstance } from '../actions/device/createDeviceInstance.ts';
import { forgetDevice, toggleRememberDevice } from '../actions/device/deviceActions.ts';
import { selectDevice } from '../actions/device/selectDevice.ts';
import { switchDuplicatedDevice } from '../actions/device/switchDuplicatedDevice.ts';
import { addMetadata } from '../actions/labeling/addMetadata.ts';
import { fetchMetadata } from '../actions/labeling/fetchMetadata.ts';
import { connectProvider } from '../actions/labeling/providerActions.ts';
import { onCancel, onPassphraseSubmit } from '../actions/modal/modalActions.ts';
import { showAddress } from '../actions/receive/showAddress.ts';
import { goto } from '../actions/router/goto.ts';
import { signMessageAction } from '../actions/signMessage/signMessageActions.ts';
import type { ModalState } from '../state/ModalState.ts';
import { createDrives } from '../testing/createDrives.ts';
import { createRandom, readSeeds } from '../testing/random.ts';
import { startWallet } from '../testing/startWallet.ts';
import { getDiscoveryForDevice } from '../utils/discovery/getDiscovery.ts';

/**
 * Runs a seed again, or more of them: SEEDS=1,2,3 ./test randomWallets
 *
 * A seed gives the same choices again, not the same run: device, servers and drives answer when they can. A failure may
 * need many seeds to come back; its log tells what was done.
 */
const SEEDS = readSeeds('8');
const STEPS = 25;

const WORDS = { A: SCENE_SEED, B: 'all all all all all all all all all all all all' };
const PASSPHRASES = ['', 'a', 'b'];

/** Every wallet that the user can open, as its seed says. */
const WALLETS = Object.entries(WORDS).flatMap(([label, words]) =>
  PASSPHRASES.map((passphrase) => {
    // The same words with another passphrase give another root, so two devices and three
    // passphrases make six wallets without an address in common.
    const root = HDKey.fromMasterSeed(mnemonicToSeedSync(words, passphrase));
    return {
      name: `${label}/${passphrase}`,
      label,
      passphrase,
      address: p2pkh(root.derive("m/44'/1'/0'/0/0").publicKey!, TEST_NETWORK).address!,
      ethereum: [0, 1, 2, 3].map((index) =>
        computeAddress(hexlify(root.derive(`m/44'/60'/0'/0/${index}`).publicKey!)),
      ),
    };
  }),
);
/**
 * A wallet's state begins with its address followed by '@', which is enough to find its owner.
 * Without a state there is no match, and callers that may have none must allow for undefined
 * despite the type.
 */
const findWallet = (state = '') => WALLETS.find(({ address }) => state.startsWith(`${address}@`))!;

test.for(SEEDS)(
  'random run %i: whatever is done in the middle of something else, each wallet keeps what is its own',
  { timeout: 600_000 },
  async (seed) => {
    const { random, pick } = createRandom(seed);
    const second = await startDevice({ seed: WORDS.B, label: 'B', passphrase: true, auto: true });
    const wallet = await startWallet({
      networks: ['eth'],
      device: { model: 'ilvar', label: 'A', passphrase: true, others: [second.port] },
      services: { createProvider: (...args) => drives.createProvider(...args) },
    });
    onTestFinished(async () => {
      await Promise.all([wallet.stop(), second.stop()]);
    });
    const { dispatch, getState, world, host } = wallet;
    const drives = createDrives(world.services);
    const physical = [host.device, second];
    const log: string[] = [];
    const faults: string[] = [];
    // Collects instead of throwing, so the run goes on and the other checks still count. The step
    // is the length of the log, not the number of the loop's round, so it points to a line of the
    // log.
    const check = (isRight: boolean, text: string) => {
      if (!isRight) faults.push(`${text} (step ${log.length})`);
    };

    // All but those with the passphrase "b" have been used before: an empty wallet's passphrase is asked for twice.
    for (const { passphrase, ethereum } of WALLETS)
      if (passphrase !== 'b') await world.pay('eth', ethereum[0]!);
    await world.mine('eth');

    // A device may only raise an event on screen if it is the selected one. Events without a
    // device are not judged.
    host.connect.on(UI_EVENT, ({ type, payload }: CoreEventMessage) => {
      const path = payload?.device?.path;
      if (path) check(path === getState().orvel.device?.path, `${type} of a device that isn't on screen`);
    });

    // An open wallet gives a name such as 'A/b'. One without a state is known only by its device
    // and instance, for example 'A/?1'.
    const nameOf = (device = getState().orvel.device) =>
      device?.state ? findWallet(device.state)?.name : `${device?.label}/?${device?.instance}`;

    /** What was typed last for a wallet, which is typed again to confirm it. */
    const typed = new Map<string, string>();
    /** Each question is answered once. */
    let answered: ModalState | undefined;
    const answer = () => {
      const { modal, orvel } = getState();
      const { device } = orvel;
      // Compared by identity: the same modal object is a question already answered, a new object
      // is a new question. It is marked before the answer is dispatched, as that may change the
      // modal at once.
      if (modal === answered) return;
      answered = modal;
      if (modal.context === '@modal/context-device' && modal.windowType === 'ui-request_passphrase') {
        // The instance is part of the key because one device can have several wallets open, each
        // with its own passphrase to confirm.
        const key = `${device?.id} ${device?.instance}`;
        const isConfirming = device?.authConfirm || getDiscoveryForDevice(getState())?.authConfirm;
        const known = findWallet(device?.state)?.passphrase;
        // An open wallet gets the passphrase it was opened with, a confirmation gets what was
        // typed last, and only a new wallet gets a random one. If 'b' was typed for a new, empty
        // wallet, the confirmation types 'b' again; another choice would not confirm it.
        const passphrase = known ?? (isConfirming ? typed.get(key) : undefined) ?? pick(PASSPHRASES);
        typed.set(key, passphrase);
        log.push(`types "${passphrase}" for ${nameOf()}`);
        dispatch(onPassphraseSubmit(passphrase, false));
      } else if (modal.context === '@modal/context-user') {
        // A duplicate is resolved either way at random. An address dialog that can't be cancelled
        // yet is left open, and other dialogs of the user are cancelled.
        const { payload } = modal;
        if (payload.type === 'passphrase-duplicate') {
          log.push('duplicate');
          if (random(2)) void dispatch(switchDuplicatedDevice(payload.device, payload.duplicate));
          else void dispatch(authorizeDevice());
        } else if (payload.type !== 'address' || payload.cancelable) dispatch(onCancel());
      }
    };

    /** Wallets whose label is on the drive. */
    const labelled = new Set<string>();
    const pause = () => new Promise((resolve) => setTimeout(resolve, random(500)));
    // The account with index 0 of the selected wallet, or undefined while none is selected or
    // found. It is looked up anew on each call, as the selection changes during the run.
    const account = () =>
      getState().wallet.accounts.find(
        ({ deviceState, index }) => deviceState === getState().orvel.device?.state && !index,
      );

    /** What takes a while. */
    const WORK = {
      async open() {
        const device = pick(getState().devices);
        if (device?.connected) await dispatch(createDeviceInstance(device));
      },
      async showAddress() {
        // Taken once, before the wait. The selection may change while the device works, and the
        // result still has to belong to the account it was started for.
        const shown = account();
        if (shown) await dispatch(showAddress(shown.path, shown.descriptor));
      },
      async sign() {
        const shown = account();
        const signature = shown && (await dispatch(signMessageAction(shown.path, 'Mine')));
        if (!signature) return;
        // The prefix is removed if present and added again, so both forms of a signature are read.
        // The address recovered from it has to be the account's descriptor.
        const signer = verifyMessage('Mine', hexlify(getBytes(`0x${signature.replace(/^0x/, '')}`)));
        check(signer === shown.descriptor, `${shown.descriptor} is signed for by ${signer}`);
      },
      async label() {
        const shown = account();
        if (!shown) return;
        const { key: accountKey, deviceState } = shown;
        // The label is the wallet's own name, so a label found at another wallet also tells where
        // it came from.
        const value = findWallet(deviceState).name;
        const label = { type: 'walletLabel', deviceState, defaultValue: deviceState, value } as const;
        // Only a label whose saving was reported as done is expected to be shown at the end.
        if (await dispatch(addMetadata(label))) labelled.add(value);
        await dispatch(addMetadata({ type: 'accountLabel', accountKey, defaultValue: '', value }));
      },
    };
    const unplugged = new Set<(typeof physical)[number]>();
    /** What gets in its way. */
    const DISTURBANCES = {
      select: () => dispatch(selectDevice(pick(getState().devices))),
      async eject() {
        const device = pick(getState().devices);
        if (device?.state) await dispatch(forgetDevice(device));
      },
      async remember() {
        const device = pick(getState().devices);
        if (device?.state) await dispatch(toggleRememberDevice(device));
      },
      async pullCable() {
        const device = pick(physical);
        // Nobody pulls a cable that is out.
        if (unplugged.has(device)) return;
        // Marked before the first wait, so that an act started meanwhile finds the cable out. The
        // mark is removed only when the cable is back in.
        unplugged.add(device);
        await device.control('unplug');
        await pause();
        await device.control('plug');
        unplugged.delete(device);
      },
      openWallet: () => dispatch(goto('wallet-index', { symbol: 'eth', accountIndex: random(2) })),
      openDashboard: () => dispatch(goto('orvel-index')),
      openSettings: () => dispatch(goto('settings-index')),
    };
    // Each step draws one new delay and sets it for one of the devices, for the chain's account
    // requests and for the drives, so answers arrive in changing order.
    const slowDown = async () => {
      const ms = random(1000);
      await pick(physical).control('delay', ms);
      await world.chain.control('eth', 'fault', { fault: 'delay', method: 'getAccountInfo', ms });
      await world.services.fault({ path: '/', fault: 'late', ms });
      // A drive has no time for everybody now and then.
      if (random(3) === 0)
        await world.services.fault({ path: '/2/files/', fault: 'error', status: pick([429, 503]) });
    };

    const running = new Set<Promise<unknown>>();
    const act = (acts: Record<string, () => Promise<unknown>>) => {
      const [name, run] = pick(Object.entries(acts));
      log.push(`${name} at ${nameOf()}`);
      // Started without waiting, which is what lets acts overlap. The callback can refer to `done`
      // because it runs only after the assignment, and it keeps `running` down to what is still
      // under way.
      const done = run().finally(() => running.delete(done));
      running.add(done);
    };
    const hasDialog = () => getState().modal.context !== '@modal/context-none';
    // Dialogs are answered within the poll, as the work waited for may be stuck behind one. At
    // rest the list is just `[0, false]`: held locks and missing things are appended, so any of
    // them keeps it waiting and shows up in the failure.
    const settle = (findMissing = (): string[] => []) =>
      expect
        .poll(
          () => {
            answer();
            return [running.size, hasDialog(), ...getState().orvel.locks, ...findMissing()];
          },
          { timeout: 60_000, interval: 100, message: log.join('\n') },
        )
        .toEqual([0, false]);

    await dispatch(goto('wallet-index', { symbol: 'eth', accountIndex: 0 }));
    await settle();
    await dispatch(connectProvider('dropbox', new AbortController().signal));
    for (let step = 0; step < STEPS; step++) {
      await slowDown();
      // Buttons that call the device are disabled while it works, and a dialog covers everything.
      if (!hasDialog() && !getState().orvel.locks.length) act(WORK);
      // Lets the work get under way, or open its dialog, before something gets in its way.
      await pause();
      if (!hasDialog()) act(DISTURBANCES);
      else answer();
      await pause();
      // Most steps go on without settling, so work from several steps can pile up.
      if (random(3) === 0) await settle();
    }
    await settle();
    // Refusals with 429 or 503 are temporary and must not cost the user the connection to the
    // drive.
    check(!!getState().metadata.provider, 'a busy drive was disconnected');
    // What it has refused comes with the next refresh.
    await world.services.heal();
    // Labels are fetched again only after the faults are lifted. Devices without an open wallet
    // have none to fetch.
    await Promise.all(getState().devices.map(({ state }) => state && dispatch(fetchMetadata(state))));
    // Whatever has happened, the wallet on screen can be used. No user ejects one on the page that shows it.
    await dispatch(goto('settings-index'));
    // Opening the page anew, from one without accounts, gives the wallet on screen a fresh start.
    await dispatch(goto('wallet-index', { symbol: 'eth', accountIndex: 0 }));
    await wallet.until(({ orvel }) => orvel.device?.connected);
    // Both have to run together: authorizing may ask for a passphrase, and only `settle` answers
    // dialogs. Awaiting the authorization first could wait without end.
    if (getState().orvel.device?.authFailed) await Promise.all([dispatch(authorizeDevice()), settle()]);
    // Waits for the account and for each saved label. A label is required only of a wallet that is
    // still present, was labelled with success and has its metadata enabled, and only while a
    // provider is connected.
    await settle(() => [
      ...(account() ? [] : ['accounts']),
      ...getState().devices.flatMap(({ state, metadata }) => {
        const { name } = findWallet(state) ?? {};
        const isShown = metadata.status !== 'enabled' || metadata.walletLabel === name;
        return name && labelled.has(name) && getState().metadata.provider && !isShown
          ? [`label of ${name}`]
          : [];
      }),
    ]);

    for (const { state, useEmptyPassphrase, label, metadata } of getState().devices) {
      if (!state) continue;
      // A wallet of seed B has to be listed under the device labelled 'B', and only wallets with
      // an empty passphrase may be marked as such.
      const own = findWallet(state);
      check(own.label === label, `${own.name} is at ${label}`);
      check(useEmptyPassphrase === !own.passphrase, `${own.name} is marked as the wrong kind`);
      // No label is accepted, since saving may have been refused or never tried. Only another
      // wallet's label is a fault.
      const walletLabel = 'walletLabel' in metadata && metadata.walletLabel;
      check(!walletLabel || walletLabel === own.name, `${own.name} is labelled "${walletLabel}"`);
    }
    for (const { deviceState, descriptor, index, metadata } of getState().wallet.accounts) {
      const own = findWallet(deviceState);
      // Each account has to be at the address derived for its own wallet and index. Four are
      // derived, so an index above 3 would also be reported.
      check(own.ethereum[index] === descriptor, `${own.name} has the account ${descriptor}`);
      const { accountLabel } = metadata;
      check(
        !accountLabel || accountLabel === own.name,
        `${own.name}'s account is labelled "${accountLabel}"`,
      );
    }
    // Compared last, so that a failure lists all faults together with the log of what was done.
    expect(faults, log.join('\n')).toEqual([]);
  },
);
