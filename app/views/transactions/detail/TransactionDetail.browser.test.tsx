/*
 * Opens the transaction dialog in a browser over a prepared store and checks what it shows and how
 * it moves between details and fee form. The helpers build small transactions that spend one
 * another by id, so a chain is made by naming the id that is spent. The dialog gets its
 * transaction as a prop and the rest from the store, which is why each test passes both.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import type { WalletTransaction } from '../../../state/wallet/WalletTransaction.ts';
import { createAccount, createTransaction } from '../../../testing/records.ts';
import { renderScreen } from '../../../testing/renderScreen.tsx';
import { showAccount } from '../../../testing/showAccount.ts';
import { TransactionDetail } from './TransactionDetail.tsx';

/**
 * As an input it carries the id of the transaction it spends; as an output it is made without one.
 */
const entry = (txid?: string) => ({
  n: 0,
  txid,
  isAddress: true,
  value: '0.5',
  addresses: ['bc1qsj4pdh05f6m79ggmw2patp4t00ynwq0mnz2847'],
});

/**
 * Pending and replaceable unless told otherwise: a block height of -1 and rbf set. The extra
 * fields are spread last, so a test can override any default. Input less output is 0.5001 - 0.5 =
 * 0.0001, the fee.
 */
const spending = (txid: string, spent: string, fields: Partial<WalletTransaction> = {}) =>
  createTransaction({
    txid,
    type: 'sent',
    blockHeight: -1,
    rbf: true,
    targets: [{ ...entry(), amount: '0.5' }],
    details: { vin: [entry(spent)], vout: [entry()], size: 141, totalInput: '0.5001', totalOutput: '0.5' },
    ...fields,
  });

const show = (tx: WalletTransaction, wallet: NonNullable<Parameters<typeof showAccount>[1]>['wallet']) =>
  renderScreen(
    <TransactionDetail type="transaction-detail" tx={tx} onCancel={() => {}} />,
    showAccount(createAccount(), { wallet }),
  );

test('chained transactions are listed over all accounts, each once and only to be looked at', async () => {
  const tx = spending('first', 'old');
  // The chain runs first, second, third. The second stands under both accounts and the third under
  // the other one only, so the expected list needs both a search over all accounts and the removal
  // of duplicates.
  const transactions = {
    one: [spending('second', 'first'), tx],
    two: [
      spending('third', 'second', { descriptor: 'other' }),
      spending('second', 'first', { descriptor: 'other' }),
    ],
  };
  const { picture } = await show(tx, { transactions: { transactions } });
  // A fee of 0.0001 is 10,000 sat; over a size of 141 that makes 70.9, shown as 71.
  await expect.element(page.getByRole('dialog')).toHaveTextContent(/Unconfirmed.*71 sat\/B.*Not Final/);
  await page.getByText('Inputs, Outputs').click();
  await picture('transaction-detail-io');
  await page.getByText('Chained transactions').click();
  const rows = page.getByRole('article');
  // The last part of each link is the transaction id. The opened transaction is in the store as
  // well but must not be listed among its own successors.
  expect(rows.elements().map((row) => row.closest('a')?.href.split('/').at(-1))).toEqual(['second', 'third']);
  expect(rows.getByRole('button').all()).toEqual([]);
  await picture('transaction-detail-chained');
});

test('a mined transaction is confirmed even before a backend has told the height', async () => {
  // The past rate belongs to the transaction, the present one to the coin in the store. They
  // differ so that mixed up columns would show.
  const tx = spending('mined', 'old', { blockHeight: 700_000, rates: { usd: 10_000 } });
  const coins = [{ symbol: 'btc', current: { symbol: 'btc', ts: Date.now(), rates: { usd: 40_000 } } }];
  const { picture } = await show(tx, { blockchain: { btc: { blockHeight: 0 } }, fiat: { coins } });
  // The two words stand side by side only if no count of confirmations comes between them: the
  // first is the state, the second the title of the time below.
  await expect
    .element(page.getByRole('dialog'))
    .toHaveTextContent(/Sent BTCConfirmedConfirmed.*RBF statusFinal/);
  await page.getByText('Show FIAT').click();
  // The fee of 0.0001 is worth $1.00 at the old rate of 10,000 and $4.00 at the present 40,000.
  await expect
    .element(page.getByRole('row', { name: /^Fee/ }))
    .toHaveTextContent(/0\.0001.btc\$1\.00\$4\.00/);
  await picture('transaction-detail-fiat');
});

test('after finalizing was begun and left, a fee bump is a replacement again', async () => {
  const address = entry().addresses[0]!;
  const outputs = [{ type: 'payment', address, amount: '50000000', formattedAmount: '0.5' } as const];
  // The dialog offers the buttons for bumping and finalizing only when rbfParams is set.
  const tx = spending('first', 'old', {
    rbfParams: { txid: 'first', utxo: [], outputs, feeRate: '71', baseFee: 10_000 },
  });
  const { picture, store } = await show(tx, {
    transactions: { transactions: { one: [spending('second', 'first')] } },
  });
  const click = (name: string) => page.getByRole('button', { name }).click();
  await click('Finalize transaction');
  await expect.element(page.getByText('will turn RBF')).toBeVisible();
  await picture('transaction-detail-finalize');
  // Leaves the form for the tab of chained transactions, where the one spending this transaction
  // appears as an article.
  await click('See details');
  await expect.element(page.getByRole('article')).toBeVisible();
  await click('Bump fee');
  await expect.element(page.getByText('Replace transaction').first()).toBeVisible();
  // Proves that the choice to finalize did not outlive the way back to the details.
  await expect.element(page.getByText('will turn RBF')).not.toBeInTheDocument();

  // A block has it meanwhile: whoever signed now would do so in vain.
  const mined = { ...tx, blockHeight: 700_000, rbfParams: undefined };
  // Has the same id as the opened transaction, so the dialog takes it up in place of its prop.
  // With no rbfParams left the form must close without a click.
  await store.dispatch({ type: '@transaction/add', account: createAccount(), transactions: [mined] });
  await expect.element(page.getByText('Replace transaction')).not.toBeInTheDocument();
});
