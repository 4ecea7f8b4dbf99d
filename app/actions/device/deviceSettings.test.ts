/*
 * Checks what changing settings, setting a PIN, wiping and resetting leave in the store: toasts,
 * wallet records, the selected device and the open app. `start` builds a store from answers named
 * by connect method and from records, the first of which is selected. In the later wipe tests
 * device events are sent from within an answer or around it, because the wallet has to cope with
 * either order.
 */
import { expect, test } from 'vitest';
import { createState } from '../../testing/createState.ts';
import { type Answer, createTestStore, failure, success } from '../../testing/createTestStore.ts';
import { createDevice, createFeatures, createReport } from '../../testing/records.ts';
import { goto } from '../router/goto.ts';
import type { Thunk } from '../Thunk.ts';
import { applySettings } from './applySettings.ts';
import { changePin } from './changePin.ts';
import { resetDevice } from './resetDevice.ts';
import { wipeDevice } from './wipeDevice.ts';

/**
 * An empty list leaves `devices[0]` undefined, which gives a store without a selected device.
 */
const start = (answers: Record<string, Answer>, devices = [createDevice()]) => {
  const store = createTestStore(answers, { state: createState({ devices, orvel: { device: devices[0] } }) });
  return { ...store, getToasts: () => store.toasts.map(({ entry }) => entry.type) };
};

test.each<[string, Thunk<Promise<unknown>>, string[]]>([
  ['applySettings', applySettings({ label: 'New' }), ['settings-applied']],
  ['changePin', changePin(), ['pin-changed']],
  ['wipeDevice', wipeDevice(), ['device-wiped']],
  ['resetDevice', resetDevice(), []],
])('%s tells how it went, and does nothing without a device', async (method, thunk, toasts) => {
  const good = start({ [method]: () => success({}) });
  await good.dispatch(thunk);
  // `resetDevice` expects an empty list: its success isn't announced by a toast.
  expect(good.getToasts()).toEqual(toasts);

  const bad = start({ [method]: () => failure('Cancelled') });
  const { devices } = bad.getState();
  await bad.dispatch(thunk);
  expect(bad.toasts).toMatchObject([{ entry: { type: 'error', error: 'Cancelled' } }]);
  // A refusal must leave the records untouched, those of a refused wipe included.
  expect(bad.getState().devices).toEqual(devices);

  const none = start({}, []);
  // Falsy covers both kinds of result without a device, such as undefined from `applySettings` and
  // false from `changePin`.
  expect(await none.dispatch(thunk)).toBeFalsy();
  expect([none.calls, none.toasts]).toEqual([[], []]);
});

test('two different PINs open their dialog in place of a toast', async () => {
  // The error text is empty on purpose: the code alone has to lead to the dialog.
  const store = start({
    changePin: () => ({ success: false, payload: { error: '', code: 'Failure_PinMismatch' } }),
  });
  await store.dispatch(changePin());
  expect(store.getState().modal).toMatchObject({ payload: { type: 'pin-mismatch' } });
  expect(store.toasts).toEqual([]);
});

test('a wipe forgets every wallet of its device, and none of another', async () => {
  // The wallets are remembered, so the wipe has to drop even records that are marked to be kept.
  const wallets = [1, 2, 3].map((instance) =>
    createDevice({ instance, state: `w${instance}@A:${instance}`, remember: true }),
  );
  const store = start({ wipeDevice: () => success({}) }, [
    ...wallets,
    createDevice({ id: 'B', path: '2', state: 'w@B:1' }),
  ]);
  await store.dispatch(wipeDevice());
  // Records without a state fall out of this list, so it names opened wallets, not devices.
  expect(store.getState().devices.flatMap(({ state }) => state ?? [])).toEqual(['w@B:1']);
});

test.each(['its answer', 'a lost answer'])(
  'a wiped device that is still plugged in is set up anew, after %s',
  async (what) => {
    const report = createReport({
      id: 'NEW',
      mode: 'initialize',
      features: { initialized: false, device_id: 'NEW' },
    });
    const wallets = [1, 2].map((instance) =>
      createDevice({
        instance,
        state: `w${instance}@A:${instance}`,
        useEmptyPassphrase: instance === 1,
        features: createFeatures({ passphrase_protection: true }),
      }),
    );
    const store = start(
      {
        wipeDevice: () => {
          // The report under the new id comes before the answer in both cases. The device has then
          // plainly been wiped, so even 'session not found' must end in the 'device-wiped' toast.
          store.dispatch({ type: 'device-changed', payload: report });
          return what === 'its answer' ? success({}) : failure('session not found');
        },
        getFeatures: () => success(report.features),
      },
      wallets,
    );
    await store.dispatch(wipeDevice());
    expect(store.getToasts()).toEqual(['device-wiped']);
    await expect.poll(() => store.getState().orvel.device).toMatchObject({ id: 'NEW', connected: true });
    // Both old wallets are gone, and one record without a wallet takes their place.
    expect(store.getState().devices.map(({ id, state }) => [id, state])).toEqual([['NEW', undefined]]);
    expect(store.getState().router.app).toBe('onboarding');
  },
);

test.each(['during', 'after'])(
  'a device that leaves %s its wipe and comes back empty is shown in place of its remembered wallet',
  async (when) => {
    const device = createDevice({ state: 'w@A:1', remember: true });
    const empty = { mode: 'initialize', features: { initialized: false } } as const;
    const unplug = () => store.dispatch({ type: 'device-disconnect', payload: createReport() });
    const store = start(
      {
        wipeDevice: () => {
          // With 'during', the disconnect reaches the store before the failed answer. With
          // 'after', it follows once the user has gone to another page.
          if (when === 'during') unplug();
          return failure('device disconnected during action');
        },
        getFeatures: () => failure('Device not found'),
      },
      [device],
    );
    const plug = (id: string, path: string) =>
      store.dispatch({ type: 'device-connect', payload: createReport({ ...empty, id, path }) });
    plug('B', '3');
    // An empty device that is plugged in before the wipe doesn't take the selection from the
    // remembered wallet.
    expect(store.getState().orvel.device?.id).toBe('A');
    await store.dispatch(goto('settings-device'));
    await store.dispatch(wipeDevice());
    await store.dispatch(goto('orvel-index'));
    if (when === 'after') unplug();
    // The id differs from that of the remembered wallet, so only the wipe before it explains why
    // this device gets selected.
    plug('NEW', '2');
    await expect.poll(() => store.getState().orvel.device?.id).toBe('NEW');
  },
);

// Each row holds the major version, the options and the expected strength. The last one brings its
// own strength of 192, which must reach the device unchanged.
test.each([
  [1, {}, 256],
  [2, { backup_type: 1 }, 128],
  [2, { strength: 192 }, 192],
])('model %i with %o makes a seed of %i bits', async (major_version, options, strength) => {
  const store = start({ resetDevice: () => success({}) }, [
    createDevice({ features: createFeatures({ major_version }) }),
  ]);
  expect(await store.dispatch(resetDevice(options))).toMatchObject({ success: true });
  expect(store.calls[0]?.params).toMatchObject({
    strength,
    skip_backup: true,
    passphrase_protection: true,
    ...options,
  });
  // The reset turned passphrases on, so the record must now be a hidden wallet with number 1, not
  // the standard one.
  expect(store.getState().devices).toMatchObject([{ useEmptyPassphrase: false, walletNumber: 1 }]);
});
