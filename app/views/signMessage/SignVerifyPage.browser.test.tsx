/*
 * Runs the page with a device that always answers "SIGNED" and checks how the form guards its
 * signature, its address and its defaults. `show` renders one account and returns the store, whose
 * `calls` tell what reached the device. Locators come from the global `page`, so they can be
 * shared by all tests.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { Account } from '../../state/wallet/Account.ts';
import { success } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { showAccount } from '../../testing/showAccount.ts';
import { SignVerifyPage } from './SignVerifyPage.tsx';

const ADDRESSES = [
  'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu',
  'bc1qnjg0jd8228aq7egyzacy8cys3knf9xvrerkf9g',
];
/**
 * Gives two lists of one address each: index 0 counts as used, index 1 as unused, and the index
 * also ends the path.
 */
const [used, unused] = ADDRESSES.map((address, index) => [
  { address, path: `m/84'/0'/0'/0/${index}`, transfers: 0, balance: '0', sent: '0', received: '0' },
]);
const bitcoin = createAccount({ addresses: { used: used!, unused: unused!, change: [] } });

const field = (name: string) => page.getByTestId(`@sign-verify/${name}`);
const copy = page.getByRole('button', { name: 'Copy' });

/**
 * Both signing methods give the same answer, so an account of either network type can be shown.
 */
const show = (account: Account) => {
  const sign = () => success({ signature: 'SIGNED' });
  const answers = { signMessage: sign, ethereumSignMessage: sign, verifyMessage: () => success({}) };
  return renderScreen(<SignVerifyPage />, showAccount(account), { answers });
};

test('a signature stays only as long as what was signed', async () => {
  const { store } = await show(bitcoin);
  const choose = async (index: number) => {
    await field('sign-address/input').click();
    await field(`sign-address/option/m/84'/0'/0'/0/${index}`).click();
  };
  // With no address chosen, submitting marks the field and calls nothing.
  await field('submit').click();
  await expect.element(page.getByRole('combobox')).toBeInvalid();
  expect(store.calls).toEqual([]);

  // Starts at 1 so that `choose(0)` below is a real change.
  await choose(1);
  const changes = [
    () => field('message').fill('ab'),
    () => page.getByRole('switch').click(),
    () => choose(0),
  ];
  // Every round signs again, as the change of the round before has emptied the signature. "ab" is
  // valid both as text and as hexadecimal, so the second change does not block the third signing.
  for (const change of changes) {
    await field('submit').click();
    await expect.element(field('signature')).toHaveValue('SIGNED');
    await expect.element(copy).toBeVisible();
    await change();
    await expect.element(field('signature')).toHaveValue('');
    await expect.element(copy).not.toBeInTheDocument();
  }
  // The last signing came before `choose(0)`, so it still has path 1, along with the message and
  // hex format of the first two changes.
  expect(store.calls.at(-1)?.params).toMatchObject({
    path: "m/84'/0'/0'/0/1",
    message: 'ab',
    hex: true,
    coin: 'btc',
  });
});

test('verifying needs an address of the coin', async () => {
  const { store } = await show(bitcoin);
  await field('navigation/verify').click();
  await field('select-address').fill('0x9858EfFD232B4033E47d90003D41EC34EcaEda94');
  // Moving on to this field blurs the address, which is enough to show its error without
  // submitting. The line break at the end is trimmed before the call.
  await field('signature').fill('SIGNED\n');
  await expect.element(page.getByText('Invalid address')).toBeVisible();
  await field('select-address').fill(ADDRESSES[0]!);
  await field('submit').click();
  await expect
    .poll(() => store.calls)
    .toMatchObject([{ params: { address: ADDRESSES[0], signature: 'SIGNED' } }]);
});

test('another tab starts empty, but for the one address of an Ethereum account', async () => {
  const descriptor = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
  const { store } = await show(
    createAccount({
      symbol: 'eth',
      networkType: 'ethereum',
      misc: { nonce: '0' },
      page: undefined,
      descriptor,
      path: 'm/60',
    }),
  );
  await field('message').fill('Hello');
  await field('navigation/verify').click();
  await expect.element(field('select-address')).toHaveValue('');
  await field('navigation/sign').click();
  // "Hello" went with the first form, so the empty message is signed, with the path from the
  // defaults.
  await field('submit').click();
  await expect
    .poll(() => store.calls)
    .toMatchObject([{ method: 'ethereumSignMessage', params: { path: 'm/60', message: '' } }]);
});
