/*
 * Feeds transactions with spoilt fields through the backends' readers and draws whatever comes
 * out, to show that no odd answer breaks the screens. One sample answer per kind of network is
 * varied by spoil, read, converted to a wallet transaction and rendered in the list item and the
 * detail components. A component that throws fails the test, and so does a telltale word in the
 * text.
 */
import { ripple, tallymoor } from '@orvel/backends';
import { spoil } from '@orvel/simulator/spoil';
import { expect, test } from 'vitest';
import { TransactionItem } from '../../components/transactions/TransactionItem.tsx';
import type { Account } from '../../state/wallet/Account.ts';
import { createAccount } from '../../testing/records.ts';
import { renderScreen } from '../../testing/renderScreen.tsx';
import { showAccount } from '../../testing/showAccount.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { toWalletTransaction } from '../../utils/transaction/toWalletTransaction.ts';
import { AmountDetails } from './detail/AmountDetails.tsx';
import { BasicDetails } from './detail/BasicDetails.tsx';
import { IODetails } from './detail/IODetails.tsx';

const place = (address: string, value = '70') => ({
  n: 0,
  value,
  addresses: [address],
  isAddress: true,
  hex: '51',
});
/**
 * The sums agree: 150 goes in, 70 and 70 come out, 10 is the fee. The second output gets its own
 * n, because IODetails uses n as key. A height of -1 makes it pending.
 */
const payment = {
  txid: 'a1',
  blockTime: 1_600_000_000,
  blockHeight: -1,
  vin: [{ ...place('own', '150'), txid: 'a0', vout: 1, sequence: 5 }],
  vout: [place('shop'), { ...place('own'), n: 1 }],
  value: '140',
  fees: '10',
  hex: 'c0ffee',
};
/**
 * The same payment once mined, with a token transfer and gas data added; its height must follow
 * the spread to replace the -1.
 */
const call = {
  ...payment,
  blockHeight: 7,
  blockHash: 'b7',
  tokenTransfers: [
    { from: 'own', to: 'shop', token: '0xc', name: 'Coin', symbol: 'C', decimals: 6, value: '7' },
  ],
  ethereumSpecific: { status: 1, nonce: 3, gasLimit: 21000, gasUsed: 21000, gasPrice: '5', data: '0x' },
};
const ledgerPayment = {
  TransactionType: 'Payment',
  hash: 'A1',
  Account: 'own',
  Destination: 'rThem',
  date: 7,
  ledger_index: 5,
  Amount: '1000000',
  Fee: '12',
  meta: { TransactionResult: 'tesSUCCESS', delivered_amount: '1000000' },
};

/**
 * The fields in which the accounts differ by network; the test spreads them over a common account.
 */
const ACCOUNTS = {
  btc: { networkType: 'bitcoin' },
  eth: { networkType: 'ethereum', misc: { nonce: '0' } },
  xrp: { networkType: 'ripple', misc: { sequence: 1, reserve: '0' } },
} as const;

// Each row holds a symbol, a sound answer and the reader for it. The parameter is typed never
// since a spoilt answer fits no declared type.
test.each([
  ['btc', payment, (tx: never) => tallymoor.transformTransaction('own', undefined, tx)],
  ['eth', call, (tx: never) => tallymoor.transformTransaction('own', undefined, tx)],
  ['xrp', ledgerPayment, (tx: never) => ripple.transformTransaction('own', tx)],
] as const)(
  'whatever stands in a field of a transaction of %s, it can be drawn',
  async (symbol, answer, read) => {
    const account = createAccount({ symbol, descriptor: 'own', ...ACCOUNTS[symbol] } as Partial<Account>);
    // Many variants read the same in the end. Keyed by their JSON, equal ones collapse into one
    // entry, which keeps the page small. A reader may also turn an answer down by returning
    // undefined, and such a variant is not drawn.
    const distinct = new Map(
      Array.from(spoil(answer), ([, spoilt]) => read(spoilt as never))
        .filter((transaction) => transaction !== undefined)
        .map((transaction) => [JSON.stringify(transaction), toWalletTransaction(transaction, account)]),
    );
    const transactions = [...distinct.values()];
    // Guards against an empty success: if the readers turned down nearly everything, the check of
    // the text would prove little.
    expect(transactions.length).toBeGreaterThan(5);
    const { container } = await renderScreen(
      transactions.map((tx, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: most of them have one id
        <section key={i}>
          <TransactionItem transaction={tx} isPending={false} accountKey={account.key} />
          <BasicDetails
            tx={tx}
            network={getNetwork(symbol)!}
            blockHeight={9}
            explorerUrl="https://e.example/"
          />
          <AmountDetails tx={tx} network={getNetwork(symbol)!} />
          <IODetails tx={tx} network={getNetwork(symbol)!} />
        </section>
      )),
      showAccount(account, { transactions }),
    );
    // Catches values that slipped through unformatted, such as a failed calculation, an object
    // turned into text, an invalid date or the height -1 of a pending transaction.
    expect(container.textContent).not.toMatch(/NaN|undefined|null|object|Invalid|-1\b/);
  },
);
