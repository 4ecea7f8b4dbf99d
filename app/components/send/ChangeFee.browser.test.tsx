/*
 * Drives the fee bump screen against a faked wallet: open renders ChangeFee for one old
 * transaction and answers its compose requests from a small balance sum, so the tests know
 * beforehand who gets how much. The outcome is read in two places, the card of decreased outputs
 * and the params of the signing call. Signing is answered with a cancellation, and the tests go on
 * with the same form afterwards.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { type Answer, failure, success } from '../../testing/createTestStore.ts';
import { createAccount, createTransaction } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { sendState } from '../../testing/sendState.ts';
import { ChangeFee } from './ChangeFee.tsx';

const A = 'bc1qw508d6qejxtdg4y5r3zarvary0c5xw7kv8f3t4';
const B = '1BvBMSEYstWetqTFn5Au4m4GFg7xJaNVN2';

/** Pays 10,000 and 20,000 sat at 12 sat/B, and has 100 bytes. */
const tx = createTransaction({
  type: 'sent',
  fee: '0.000012',
  blockHeight: -1,
  rbfParams: {
    txid: 'tx',
    utxo: [],
    outputs: [
      { type: 'payment', address: A, amount: '10000', formattedAmount: '0.0001' },
      { type: 'opreturn', dataAscii: 'a', dataHex: '61' },
      { type: 'payment', address: B, amount: '20000', formattedAmount: '0.0002' },
    ],
    feeRate: '12',
    baseFee: 1200,
  },
});

/** @param spare what the account has beyond the old payment and its fee */
const open = async (spare: number, finalize = false, chainedTxs: WalletTransaction[] = []) => {
  // Prices each asked level from the old fee: 100 sat/B gives 1,200 + (100 - 12) * 100 = 10,000
  // sat. baseFee and baseRate are taken from the request, so a wrong one would show up as wrong
  // amounts.
  const composeTransaction: Answer = ({ outputs, feeLevels, baseFee, baseRate }) =>
    success(
      (feeLevels as { feePerUnit: string }[]).map(({ feePerUnit }) => {
        const asked = outputs as { type: string; address?: string; amount?: string }[];
        const fee = baseFee + (Number(feePerUnit) - baseRate) * 100;
        // 31,200 is both payments plus the old fee. An output without an amount counts as 0, so
        // with a send-max output the rest is what that receiver can get: 36,200 - 10,000 - 20,000
        // = 6,200.
        const rest = asked.reduce((left, { amount = 0 }) => left - Number(amount), 31_200 + spare - fee);
        // A rest of exactly 0 still passes.
        if (rest < 0) return { type: 'error', error: 'NOT-ENOUGH-FUNDS' };
        const max = asked.some(({ type }) => type === 'send-max') ? `${rest}` : undefined;
        // The send-max output has no amount of its own and takes max. The data output has no
        // address and drops out.
        const paid = asked.flatMap(({ address, amount = max }) => (address ? [{ address, amount }] : []));
        const transaction = { inputs: [], outputs: paid, outputsPermutation: [0, 2] };
        return {
          type: 'final',
          totalSpent: '0',
          fee: `${fee}`,
          feePerByte: `${fee / 100}`,
          bytes: 100,
          max,
          transaction,
        };
      }),
    );
  const account = createAccount({ utxo: [], addresses: { used: [], unused: [], change: [] } });
  const screen = await renderScreen(
    <div style={{ width: 675, padding: 40, background: 'var(--BG_WHITE)' }}>
      <ChangeFee tx={tx} finalize={finalize} chainedTxs={chainedTxs} showChained={() => {}} />
    </div>,
    sendState([account]),
    { answers: { composeTransaction, signTransaction: () => failure('tx-cancelled') } },
  );
  const signedAmounts = async () => {
    await page.getByTestId('@send/replace-tx-button').click();
    // A test may sign several times, and the newest call is the one to look at.
    const { params } = screen.store.calls.findLast(({ method }) => method === 'signTransaction')!;
    return (params as { outputs: { amount: string }[] }).outputs.map(({ amount }) => amount);
  };
  return { ...screen, signedAmounts };
};

const level = (name: string) => page.getByRole('radio', { name, exact: true });
const decreased = () => page.getByTestId('@send/decreased-outputs');

test('a receiver gets less only while the chosen fee needs it, and never more than before', async () => {
  const { signedAmounts, picture } = await open(5000);
  await expect.element(page.getByText('22 sat/B')).toBeVisible();
  await level('Custom').click();
  await page.getByTestId('feePerUnit').fill('100');
  await expect.element(decreased()).toHaveTextContent('0.000062');
  expect(await signedAmounts()).toEqual(['6200', '20000']);
  // Now B bears the fee: 36,200 - 10,000 - 10,000 = 16,200, and A is back at its full 10,000.
  await page.getByText(B).click();
  await expect.element(decreased()).toHaveTextContent('0.000162');
  expect(await signedAmounts()).toEqual(['10000', '16200']);
  await picture('bump-decreased');

  // A fee of 1,500 leaves 36,200 - 1,500 - 30,000 = 4,700, so nobody has to get less, although B
  // was chosen before.
  await page.getByTestId('feePerUnit').fill('15');
  expect(await signedAmounts()).toEqual(['10000', '20000']);
  await expect.element(decreased()).not.toBeInTheDocument();
  // The old rate itself is refused; the range starts one above it.
  await page.getByTestId('feePerUnit').fill('12');
  await expect.element(page.getByText('Enter a fee between 13 and 2000')).toBeVisible();
});

test('without a choice, the dearest level that the account can pay is taken', async () => {
  const child = createTransaction({ txid: 'ab'.repeat(32), type: 'sent', amount: '0.002' });
  const { signedAmounts, picture, store } = await open(700, true, [child]);
  // 31,900 - 30,000 = 1,900 sat are there for the fee, which is enough for 19 sat/B: 1,200 + 7 *
  // 100.
  await expect.element(level('Economy')).toBeChecked();
  expect(await signedAmounts()).toEqual(['10000', '20000']);
  expect(store.calls.find(({ method }) => method === 'composeTransaction')?.params).toMatchObject({
    sequence: 0,
  });
  // A dearer level can still be picked by hand. The first receiver then drops to 8,700, as the fee
  // is 31,900 - 20,000 - 8,700 = 3,200.
  await level('High').click();
  await expect.element(decreased()).toHaveTextContent('0.000087');
  await picture('bump-finalize');
});
