/*
 * Drives the form for adding a token in a real browser page, against a wallet that holds one
 * Ethereum account. The backend's answers are held back until a test releases them, so their order
 * can be chosen freely.
 */
import type { Response } from '@orvel/connect';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { failure, success } from '../../testing/createTestStore.ts';
import { createAccount } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { showAccount } from '../../testing/showAccount.ts';
import { AddToken } from './AddToken.tsx';

const contract = (digit: string) => `0x${digit.repeat(40)}`;
const token = (digit: string, symbol?: string) => ({
  type: 'ERC20',
  address: contract(digit),
  name: 'A token',
  symbol,
  decimals: 0,
  balance: '0',
});

const show = async () => {
  // The open requests by contract address, each with the function that answers it.
  const asked = new Map<string, (response: Response<unknown>) => void>();
  const account = createAccount({
    symbol: 'eth',
    networkType: 'ethereum',
    misc: { nonce: '0' },
    page: undefined,
    tokens: [token('a', 'old')],
  });
  const { store } = await renderScreen(
    <AddToken type="add-token" onCancel={() => {}} />,
    showAccount(account),
    {
      answers: {
        getAccountInfo: ({ contractFilter }) => new Promise((answer) => asked.set(contractFilter, answer)),
      },
    },
  );
  const type = (text: string) => page.getByRole('textbox').fill(text);
  const ask = async (digit: string) => {
    await type(contract(digit));
    // Typing doesn't promise an immediate request, so this waits until one has come in.
    await expect.poll(() => asked.has(contract(digit))).toBe(true);
    return asked.get(contract(digit))!;
  };
  return { store, type, ask, asked, add: page.getByRole('button', { name: 'Add token' }) };
};

test('an answer that a later input has overtaken adds nothing', async () => {
  const { store, ask, add } = await show();
  // Both requests are open before either is answered.
  const [first, second] = [await ask('1'), await ask('2')];
  second(success({ tokens: [token('2', 'TWO')] }));
  await expect.element(add).toBeEnabled();
  // The late answer comes while the second token is on offer; the click must still add that one,
  // stored with its symbol in lower case.
  first(success({ tokens: [token('1', 'ONE')] }));
  await add.click();
  expect(store.getState().wallet.accounts[0]?.tokens.map(({ symbol }) => symbol)).toEqual(['old', 'two']);
});

test('what is no new token is refused with its reason', async () => {
  const { type, ask, asked, add } = await show();
  const isRefused = async (reason: string) => {
    await expect.element(page.getByText(reason)).toBeVisible();
    await expect.element(add).toBeDisabled();
  };
  await type('0x12');
  await isRefused('Invalid address');
  // The account has this address in lower case, so the comparison must ignore case.
  await type(contract('A'));
  await isRefused('Token address is already added');
  // Neither input was worth a request.
  expect(asked.size).toBe(0);
  // An answer without a symbol doesn't make a token.
  (await ask('1'))(success({ tokens: [token('1')] }));
  await isRefused("This doesn't look like a valid token");
  // The next reason reads the same as the last, so the field is emptied in between.
  await type('');
  (await ask('3'))(success({}));
  await isRefused("This doesn't look like a valid token");
  (await ask('2'))(failure('No backend'));
  await isRefused('Action failed: No backend');
});
