/*
 * Plays labeling through on the store, with simulated drives behind the providers and a fixed
 * answer for the device's master key. openComputer gives a store that has connected a drive and
 * done its first load; createComputer with the provider details of another store stands for a
 * restart. The computers share one key and one set of drives, so they read and write the same
 * encrypted files, which lets the tests bring about conflicts, outages and ended sign-ins. Each
 * test gets a new world, and refreshes come only when a test advances the clock or asks for one.
 */
import type { Response } from '@orvel/connect';
import { type StartedWorld, startWorld } from '@orvel/simulator';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { MetadataProviderType } from '../../services/labeling/AbstractMetadataProvider.ts';
import type { MetadataAddPayload, MetadataProviderDetails } from '../../state/MetadataState.ts';
import { createDrives } from '../../testing/createDrives.ts';
import { createState } from '../../testing/createState.ts';
import { createTestStore, success } from '../../testing/createTestStore.ts';
import { createAccount, createDevice } from '../../testing/records.ts';
import { encryptAesGcm } from '../../utils/labeling/labelCipher.ts';
import { deriveFileKeys } from '../../utils/labeling/labelKeys.ts';
import { onCancel } from '../modal/modalActions.ts';
import { addMetadata } from './addMetadata.ts';
import { copyOutputLabels } from './copyOutputLabels.ts';
import { fetchMetadata, REFRESH_INTERVAL } from './fetchMetadata.ts';
import { areLabelsPending, initMetadata } from './initMetadata.ts';
import { disableMetadata } from './metadataActions.ts';
import { connectProvider, disconnectProvider, getProvider } from './providerActions.ts';

/**
 * This code is among the REFUSALS of initMetadata, so it switches labeling off. A failure with
 * another code, or with none, wouldn't.
 */
const REFUSED: Response<never> = {
  success: false,
  payload: { error: 'Action cancelled by user', code: 'Failure_ActionCancelled' },
};
/**
 * The same for every computer by default, so that all of them derive the same file names and can
 * decrypt each other's files.
 */
const MASTER_KEY = 'a1'.repeat(32);
const ACCOUNT = createAccount({ visible: false });
const { deviceState, key: accountKey } = ACCOUNT;
/**
 * The account's file as it is listed on a drive. The app passes the name to the provider without
 * the extension, which matters in holdRead.
 */
const FILE = `${deriveFileKeys(MASTER_KEY, 'xpub').fileName}.mtdt`;

const wallet = (value: string): MetadataAddPayload => ({
  type: 'walletLabel',
  deviceState,
  defaultValue: deviceState,
  value,
});
const account = (value: string): MetadataAddPayload => ({
  type: 'accountLabel',
  accountKey,
  defaultValue: 'm',
  value,
});
/**
 * An empty value removes the label.
 */
const address = (value: string): MetadataAddPayload => ({
  type: 'addressLabel',
  accountKey,
  defaultValue: 'bc1',
  value,
});
/**
 * The default value follows the form that copyOutputLabels builds, the transaction id and the
 * output index joined by a hyphen.
 */
const output = (value: string): MetadataAddPayload => ({
  type: 'outputLabel',
  accountKey,
  defaultValue: 'tx-1',
  txid: 'tx',
  outputIndex: 1,
  value,
});

let world: StartedWorld;
let drives: ReturnType<typeof createDrives>;
beforeEach(async () => {
  world = await startWorld({ scene: 'empty', port: 0, servicesPort: 0 });
  drives = createDrives(world.services);
  // Only the intervals are faked, since fetchMetadata refreshes by them. Timeouts stay real, so
  // that requests and polling go on as usual.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
});
afterEach(() => {
  // Also discards the intervals that are still set, so that no refresh of this test runs into the
  // next.
  vi.useRealTimers();
  return world.stop();
});

const createComputer = (
  provider?: MetadataProviderDetails,
  key: Response<object> = success({ value: MASTER_KEY }),
) => {
  // The same device is both the selected one and in the list: initMetadata starts from the first,
  // while findAccountDevice looks through the second.
  const device = createDevice({ state: deviceState });
  const state = createState({
    orvel: { device, online: true },
    devices: [device],
    wallet: { accounts: [ACCOUNT] },
    metadata: { provider },
  });
  const store = createTestStore(
    { cipherKeyValue: () => key },
    { state, services: { createProvider: drives.createProvider } },
  );
  return {
    ...store,
    labels: () => store.getState().wallet.accounts[0]!.metadata,
    // A toast without an error text would appear as undefined, so a comparison with an empty list
    // also rules out toasts of other kinds.
    errors: () => store.toasts.map(({ entry }) => (entry as { error?: string }).error),
  };
};

const openComputer = async (type: MetadataProviderType) => {
  const computer = createComputer();
  // The provider comes first. Without one, initMetadata would open the picker and wait for an
  // answer that nobody gives.
  expect(await computer.dispatch(connectProvider(type, new AbortController().signal))).toBe(true);
  expect(await computer.dispatch(initMetadata())).toBe(true);
  return computer;
};

/** The next download answers with what it has read, but only when the test says so. */
const holdRead = (computer: ReturnType<typeof createComputer>) => {
  const provider = computer.dispatch(getProvider())!;
  // Bound before the spy takes its place, so that the held download still does a real read.
  const read = provider.getFileContents.bind(provider);
  return new Promise<() => void>((onRead) => {
    const spy = vi.spyOn(provider, 'getFileContents').mockImplementation(async (id) => {
      const answer = await read(id);
      // `id` has no extension, hence startsWith. Reads of the wallet's file pass through and leave
      // the spy in place.
      if (!FILE.startsWith(id)) return answer;
      // Removed at the first match, so that later reads of the file aren't held.
      spy.mockRestore();
      // Hands the resolver of this inner promise to the outer one. The test thus gets a function
      // once the read is done, and the answer is held until the test calls it.
      await new Promise<void>(onRead);
      return answer;
    });
  });
};

describe.each(['fileSystem', 'dropbox', 'google'] as const)('%s', (type) => {
  test('of two quick fee bumps, the second gets the labels that the first is still getting', async () => {
    const here = await openComputer(type);
    await here.dispatch(addMetadata(output('Rent')));
    const [[txid, labels]] = Object.entries(here.labels().outputLabels) as [[string, Record<string, string>]];
    const index = Number(Object.keys(labels)[0]);
    // `index` is 1, the output that was labelled. The list [1] says that output 0 of the new
    // transaction was output 1 of the old, so "Rent" moves to index 0.
    const bump = (from: string, to: string) => here.dispatch(copyOutputLabels(from, to, [index]));
    // "first" has no labels yet when the second copy is requested. It finds them only because
    // copyOutputLabels lets it wait for the copy before.
    await Promise.all([bump(txid, 'first'), here.dispatch(copyOutputLabels('first', 'second', [0]))]);
    expect(here.labels().outputLabels).toMatchObject({ first: { 0: 'Rent' }, second: { 0: 'Rent' } });
  });

  test('labels saved at once, and on two computers, are all there after a restart', async () => {
    const [here, there] = [await openComputer(type), await openComputer(type)];
    expect(await there.dispatch(addMetadata(address('Anna')))).toBe(true);
    // The account and output labels share a file, so these two saves queue, while the wallet label
    // has a file of its own. The account's file already holds "Anna" from the other computer,
    // which a save without a fresh read would lose.
    const saves = [wallet('Family'), account('Home'), output('Rent')].map((edit) =>
      here.dispatch(addMetadata(edit)),
    );
    expect(await Promise.all(saves)).toEqual([true, true, true]);

    // Only the provider details are taken over, so the labels found below must come from the
    // drive.
    const restarted = createComputer(here.getState().metadata.provider);
    await restarted.dispatch(initMetadata());
    for (const { labels, getState } of [here, restarted]) {
      expect(getState().orvel.device?.metadata).toMatchObject({ walletLabel: 'Family' });
      expect(labels()).toMatchObject({
        accountLabel: 'Home',
        addressLabels: { bc1: 'Anna' },
        outputLabels: { tx: { 1: 'Rent' } },
      });
    }
    // Address and output labels are kept in the account's file, so two files are all that may
    // exist.
    const walletFile = `${deriveFileKeys(MASTER_KEY, 'wallet').fileName}.mtdt`;
    expect(Object.keys(await drives.files(type)).sort()).toEqual([FILE, walletFile].sort());

    const { log, metadata } = here.getState();
    // The filter leaves out a token that a provider doesn't have.
    for (const secret of [MASTER_KEY, here.labels().aesKey, metadata.provider?.token].filter(Boolean))
      expect(JSON.stringify(log)).not.toContain(secret);
  });

  // Each cause strikes after a first save has succeeded, and the text is what the message must
  // contain.
  const troubles: [name: string, cause: () => Promise<unknown>, text: RegExp][] = [
    [
      'a wrong key',
      async () => drives.put(type, FILE, Buffer.from(await encryptAesGcm({}, MASTER_KEY)).toString('hex')),
      /another key/,
    ],
    [
      'a cut file',
      async () => drives.put(type, FILE, (await drives.files(type))[FILE]!.slice(0, -6)),
      /damaged/,
    ],
    ['a full disk', () => drives.fill(type), /is full/],
  ];
  // These troubles need a token or a server, which a local folder doesn't have.
  if (type !== 'fileSystem') {
    troubles.push(
      ['an expired token', () => world.services.control(type, 'forgetTokens'), /has expired/],
      ['a drive that is down', () => world.services.fault({ path: '/', fault: 'error', status: 503 }), /503/],
      ['a broken connection', () => world.services.fault({ path: '/', fault: 'reset' }), /doesn't answer/],
    );
  }
  test.each(troubles)('a save that meets %s says so, and leaves the file', async (_, cause, text) => {
    const { dispatch, errors, labels } = await openComputer(type);
    await dispatch(addMetadata(account('Home')));
    await cause();
    // Taken after the cause, since some causes replace the file themselves.
    const before = await drives.files(type);
    expect(await dispatch(addMetadata(address('Anna')))).toBe(false);
    expect(errors()).toEqual([expect.stringMatching(/^Failed to save labeling data: /)]);
    expect(errors()[0]).toMatch(text);
    expect(labels().addressLabels).toEqual({});
    expect(await drives.files(type)).toEqual(before);
  });

  if (type === 'fileSystem') return;
  test('"Disconnect" revokes the token; an outage leaves the drive connected', async () => {
    const [first, second] = [await openComputer(type), await openComputer(type)];
    // The fault meets a single request: the first save fails, and the same save then succeeds.
    await world.services.fault({ path: '/', fault: 'error' });
    expect(await first.dispatch(addMetadata(account('Home')))).toBe(false);
    expect(await first.dispatch(addMetadata(account('Home')))).toBe(true);
    // One token for each computer, so disconnecting the second must leave the first one's alone.
    expect(await world.services.control(type, 'countTokens')).toBe(2);
    await second.dispatch(disconnectProvider());
    expect(await world.services.control(type, 'countTokens')).toBe(1);
    // Only the first goes on refreshing.
    expect(vi.getTimerCount()).toBe(1);
  });

  test.each([429, 503, 'reset'] as const)(
    'one file that meets %s leaves the drive and all labels, and is there at the next try',
    async (trouble) => {
      const before = await openComputer(type);
      await before.dispatch(addMetadata(account('Home')));
      await before.dispatch(addMetadata(wallet('Family')));
      // Only downloads are hit. The provider's details still arrive, and that is why the failed
      // first load is reported instead of being taken for a drive out of reach.
      const path = type === 'dropbox' ? '/2/files/download' : '/drive/v3/files/';
      const fail = () =>
        world.services.fault({
          path,
          ...(trouble === 'reset' ? { fault: 'reset' } : { fault: 'error', status: trouble }),
        });
      const { dispatch, errors, getState, labels } = createComputer(before.getState().metadata.provider);
      const readLabels = () => [getState().orvel.device?.metadata, labels()];

      await fail();
      expect(await dispatch(initMetadata())).toBe(true);
      expect(errors()).toEqual([expect.stringMatching(/^Failed to load labeling data: /)]);
      const { metadata } = getState().orvel.device!;
      const shown = [metadata.status === 'enabled' && metadata.walletLabel, labels().accountLabel];
      // The files of the wallet and the account load in parallel and one of them meets the fault.
      // Which one isn't fixed, so exactly one label is expected.
      expect(shown.filter(Boolean)).toHaveLength(1);
      // The failure has marked the wallet as unread, so selecting it loads again although the
      // clock hasn't moved.
      dispatch({ type: '@orvel/select-device', payload: { ...getState().orvel.device!, connected: false } });
      const all = [{ walletLabel: 'Family' }, { accountLabel: 'Home' }];
      await expect.poll(readLabels).toMatchObject(all);

      // This time it isn't the first load, so the labels stay and no second message appears.
      await fail();
      await dispatch(fetchMetadata(deviceState));
      expect(readLabels()).toMatchObject(all);
      expect(getState().metadata.provider).toBeDefined();
      expect(errors()).toHaveLength(1);
    },
  );

  test('a sign-in that the drive has ended is given up, and the labels stay', async () => {
    // Four computers meet the end of the sign-in differently. This one has read its labels and
    // gives up the drive silently. `restarted` hears of it at its first load, `saving` with its
    // edit, and `late` because it has never read its labels.
    const computer = await openComputer(type);
    await computer.dispatch(addMetadata(account('Home')));
    const restarted = createComputer(computer.getState().metadata.provider);
    const saving = await openComputer(type);
    const late = createComputer(computer.getState().metadata.provider);
    // Meets the first load of `late`, which stays silent about a drive that is out of reach but
    // keeps the wallet marked as unread.
    await world.services.fault({ path: '/', fault: 'reset' });
    await late.dispatch(initMetadata());
    expect(late.errors()).toEqual([]);
    await world.services.control(type, 'forgetTokens');
    await late.dispatch(fetchMetadata(deviceState));
    await computer.dispatch(fetchMetadata(deviceState));
    await restarted.dispatch(initMetadata());
    await saving.dispatch(addMetadata(account('House')));
    expect(computer.errors()).toEqual([]);
    for (const [{ errors }, act] of [
      [late, 'load'],
      [restarted, 'load'],
      [saving, 'save'],
    ] as const)
      expect(errors()).toEqual([expect.stringMatching(`^Failed to ${act} labeling data: .*has expired`)]);
    // "House" was never stored, so the computer that tried to save it still shows "Home".
    for (const { labels } of [computer, saving]) expect(labels().accountLabel).toBe('Home');
    for (const { getState } of [computer, restarted, saving])
      expect(getState().metadata.provider).toBeUndefined();
  });
});

test('two computers that begin at the same time on Google Drive lose no label, and can remove each', async () => {
  const [here, there] = [await openComputer('google'), await openComputer('google')];
  // Stays on while both computers save, so that the loads below have to cope with whatever files
  // this leaves on the drive.
  await world.services.control('google', 'listLate', true);
  for (const [{ dispatch }, edits] of [
    [here, [address('Anna'), output('Rent'), account('Home')]],
    [there, [output('Lease'), account('House')]],
  ] as const)
    for (const edit of edits) expect(await dispatch(addMetadata(edit))).toBe(true);
  await world.services.control('google', 'listLate', false);

  // The edits run one after the other, `here` before `there`. "House" and "Lease" are therefore
  // newer than "Home" and "Rent", while "Anna" was saved by `here` alone and must survive.
  const all = { accountLabel: 'House', addressLabels: { bc1: 'Anna' }, outputLabels: { tx: { 1: 'Lease' } } };
  await here.dispatch(fetchMetadata(deviceState));
  expect(here.labels()).toMatchObject(all);
  expect(await there.dispatch(addMetadata(address('')))).toBe(true);
  await here.dispatch(fetchMetadata(deviceState));
  for (const { labels } of [here, there]) expect(labels()).toMatchObject({ ...all, addressLabels: {} });
  // Needed besides the check above, because an empty object in toMatchObject fits any object, even
  // one with labels left in it.
  expect(here.labels().addressLabels).toEqual({});
});

test('a slow refresh doesn’t undo an edit', async () => {
  const computer = await openComputer('fileSystem');
  // Set up before the refresh, so that its download is the one that is held.
  const held = holdRead(computer);
  const refresh = computer.dispatch(fetchMetadata(deviceState));
  const release = await held;
  // Queued behind the held refresh. If it overtook that, the older contents would be shown over
  // "Home" after the release.
  const save = computer.dispatch(addMetadata(account('Home')));
  // Long enough for a save that doesn't queue to get through.
  await computer.dispatch(addMetadata(wallet('One')));
  await computer.dispatch(addMetadata(wallet('Two')));
  release();
  await Promise.all([refresh, save]);
  expect(computer.labels().accountLabel).toBe('Home');
});

test('labels that a drive out of reach has kept back are there when the wallet is selected again', async () => {
  const before = await openComputer('fileSystem');
  await before.dispatch(addMetadata(account('Home')));
  const { dispatch, getState, labels } = createComputer(before.getState().metadata.provider);
  // getProvider gives the instance that the load will use too, so the spy takes effect there. Only
  // the first call fails; with it no file is listed, and the wallet counts as unread.
  vi.spyOn(dispatch(getProvider())!, 'getProviderDetails').mockResolvedValueOnce({
    success: false,
    code: 'OTHER_ERROR',
    error: 'Offline',
  });
  await dispatch(initMetadata());
  expect(labels().accountLabel).toBeFalsy();
  // Made from the device in the state, which holds the master key by now. Loading labels needs no
  // connected device.
  const device = { ...getState().orvel.device!, connected: false };
  dispatch({ type: '@orvel/select-device', payload: device });
  await expect.poll(() => labels().accountLabel).toBe('Home');
});

test('a load that ends after labeling was switched off is dropped', async () => {
  const computer = await openComputer('fileSystem');
  await computer.dispatch(addMetadata(account('Home')));
  const held = holdRead(computer);
  const load = computer.dispatch(fetchMetadata(deviceState));
  const release = await held;
  // The download has already been read at this point, so only the check after the read can keep it
  // out of the state.
  computer.dispatch(disableMetadata());
  release();
  await load;
  expect(computer.labels()).toMatchObject({ accountLabel: '', aesKey: '' });
  // The refresh that is due finds labeling inactive and clears its own interval. It does so before
  // its first await, so the count can be read right away.
  vi.advanceTimersByTime(REFRESH_INTERVAL);
  expect(vi.getTimerCount()).toBe(0);
});

test('a refresh brings the other computer’s labels; a failed one is silent, a failed first load isn’t', async () => {
  const here = await openComputer('fileSystem');
  const there = await openComputer('fileSystem');
  await there.dispatch(addMetadata(account('Home')));
  // Sets off the refresh of both computers, as they share the faked clock.
  vi.advanceTimersByTime(REFRESH_INTERVAL);
  await expect.poll(() => here.labels().accountLabel).toBe('Home');

  // A single byte, which can't be decrypted.
  await drives.put('fileSystem', FILE, '00');
  await here.dispatch(fetchMetadata(deviceState));
  expect([here.errors(), here.labels().accountLabel]).toEqual([[], 'Home']);

  const restarted = createComputer({ type: 'fileSystem', isCloud: false });
  // True in spite of the damaged file: the set-up counts as done as long as the provider is still
  // connected.
  expect(await restarted.dispatch(initMetadata())).toBe(true);
  expect(restarted.errors()).toEqual([expect.stringMatching(/^Failed to load labeling data: .*damaged/)]);
});

test('a remembered wallet loads its labels when it is selected without its device', async () => {
  const before = await openComputer('fileSystem');
  await before.dispatch(addMetadata(account('Home')));
  // The device brings its master key along from the earlier state, so the store below needs no
  // answer for cipherKeyValue.
  const device = { ...before.getState().orvel.device!, connected: false, remember: true };
  const state = createState({
    devices: [device],
    wallet: { accounts: [ACCOUNT] },
    metadata: before.getState().metadata,
  });
  const { dispatch, getState } = createTestStore(
    {},
    { state, services: { createProvider: drives.createProvider } },
  );
  dispatch({ type: '@orvel/select-device', payload: device });
  await expect.poll(() => getState().wallet.accounts[0]!.metadata.accountLabel).toBe('Home');
});

test('a refusal on the device switches labeling off, and only the user asks again', async () => {
  const { dispatch, getState, calls } = createComputer(undefined, REFUSED);
  expect(await dispatch(initMetadata())).toBe(false);
  expect(getState().metadata).toMatchObject({ enabled: false, initiating: false });
  // After the refusal the status is "cancelled", and only force asks the device again. Three
  // set-ups thus make two requests, the first and the last.
  await dispatch(initMetadata());
  await dispatch(initMetadata(true));
  expect(calls.filter(({ method }) => method === 'cipherKeyValue')).toHaveLength(2);
});

test('a failure that is no refusal is shown, and leaves labeling on', async () => {
  // Without a code this is a mere failure: the status stays "disabled", and the wallet is noted
  // among the failed requests.
  const error = { success: false as const, payload: { error: 'Passphrase is incorrect' } };
  const { dispatch, getState, errors } = createComputer(undefined, error);
  expect(await dispatch(initMetadata())).toBe(false);
  expect(errors()).toEqual([expect.stringContaining('Passphrase is incorrect')]);
  expect(getState().metadata).toMatchObject({ enabled: true, initiating: false });
  expect(getState().devices[0]!.metadata.status).toBe('disabled');
  // The accounts don't wait for it.
  expect(areLabelsPending(getState, deviceState)).toBe(false);
});

test('a save without a provider asks for one, and says so when the picker is closed', async () => {
  const { dispatch, getState, errors } = createComputer();
  // Not awaited yet, since the save goes on only when the picker has been answered.
  const save = dispatch(addMetadata(account('Home')));
  await expect.poll(() => getState().modal).toMatchObject({ payload: { type: 'metadata-provider' } });
  dispatch(onCancel());
  expect(await save).toBe(false);
  expect(getState().metadata).toMatchObject({ enabled: true, initiating: false });
  // The key was fetched before the picker opened, so the file is known, and the missing provider
  // is reported as a failed save.
  expect(errors()).toEqual([expect.stringContaining('Failed to save')]);
});
