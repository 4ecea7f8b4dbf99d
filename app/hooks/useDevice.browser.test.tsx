/*
 * Renders a small component that prints both forms of `isLocked` and checks its text as lock
 * actions reach the store.
 */
import { expect, test } from 'vitest';
import { lockDevice, lockRouter } from '../actions/orvel/orvelActions.ts';
import { createDevice } from '../testing/records.ts';
import { renderScreen } from '../testing/renderScreen.tsx';
import { useDevice } from './useDevice.ts';

const Lock = () => {
  const { isLocked } = useDevice();
  return <output>{`${isLocked()} ${isLocked(true)}`}</output>;
};

test('a device is locked until its last holder lets go, and never by the router', async () => {
  const { store, getByRole } = await renderScreen(<Lock />, { orvel: { device: createDevice() } });
  // Two device locks and one release leave one holder, so the device is still locked. The router's
  // lock is never released here, so the final `false false` shows that it has no say.
  for (const action of [lockRouter(true), lockDevice(true), lockDevice(true), lockDevice(false)])
    await store.dispatch(action);
  await expect.element(getByRole('status')).toHaveTextContent('true true');
  await store.dispatch(lockDevice(false));
  await expect.element(getByRole('status')).toHaveTextContent('false false');
});

test('an absent device is locked only for those who need it', async () => {
  const { getByRole } = await renderScreen(<Lock />);
  await expect.element(getByRole('status')).toHaveTextContent('true false');
});
