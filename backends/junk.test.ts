/*
 * Feeds damaged answers of servers to the functions that read them and checks that whatever they
 * let through is still sound. The reading of the undamaged answer serves as the model. Each
 * spoiled copy is then read the same way and its result compared with the model field by field.
 * Refusing an answer with a CustomError is fine, while any other error counts as a finding.
 */
import { spoil } from '@orvel/simulator';
import { expect, test } from 'vitest';
import { CustomError } from './CustomError.ts';
import { transformAccountInfo } from './tallymoor/transformAccountInfo.ts';
import { transformAccountUtxo } from './tallymoor/transformAccountUtxo.ts';
import { transformFees } from './tallymoor/transformFees.ts';
import { transformBalanceHistory, transformTicker } from './tallymoor/transformRates.ts';
import { transformServerInfo } from './tallymoor/transformServerInfo.ts';
import { removeEmpty } from './workers/removeEmpty.ts';
import { getAccountInfo } from './workers/ripple/getAccountInfo.ts';

/**
 * Serves as an output as it stands, and as an input once a txid, vout and sequence are added.
 */
const place = (address: string) => ({ n: 0, value: '70', addresses: [address], isAddress: true, hex: '51' });
const block = { blockTime: 1_600_000_000, blockHeight: 7, blockHash: 'b7', lockTime: 0 };
/**
 * The sums needn't add up (70 goes in, 140 comes out), for only the kind of each field is
 * compared.
 */
const payment = {
  txid: 'a1',
  ...block,
  vin: [{ ...place('own'), txid: 'a0', vout: 1, sequence: 5 }],
  vout: [place('shop'), place('change')],
  value: '140',
  fees: '10',
  hex: 'c0ffee',
};
/**
 * The same payment with what an Ethereum indexer adds, so the readers of token transfers and gas
 * get spoiled fields too.
 */
const call = {
  ...payment,
  tokenTransfers: [
    { from: 'own', to: 'shop', token: '0xc', name: 'Coin', symbol: 'C', decimals: 6, value: '7' },
  ],
  ethereumSpecific: { status: 1, nonce: 3, gasLimit: 21000, gasUsed: 21000, gasPrice: '5', data: '0x' },
};
/**
 * The unconfirmed balance is below zero, so a signed amount is among the fields that get spoiled.
 */
const account = { address: 'own', balance: '70', unconfirmedBalance: '-5', txs: 1, unconfirmedTxs: 1 };
const page = { page: 1, itemsOnPage: 25, totalPages: 1 };
/**
 * The path ends in chain and number: '0/0' is a receiving address, '1/0' one for change.
 */
const derived = (path: string) => ({
  type: 'XPUBAddress',
  name: 'own',
  path: `m/84'/0'/0'/${path}`,
  transfers: 1,
  balance: '7',
  totalSent: '0',
  totalReceived: '7',
});
/**
 * Used both as the account's own contract and as an entry of its token list.
 */
const token = { type: 'ERC20', name: 'Coin', symbol: 'C', contract: '0xc', balance: '5', decimals: 6 };

/**
 * Each answer stands beside the function that reads it. The parameter is typed never so that
 * readers of different answers fit into one record.
 */
const ANSWERS: Record<string, [answer: object, read: (answer: never) => unknown]> = {
  'an account of bitcoin': [
    { ...account, ...page, tokens: [derived('0/0'), derived('1/0')], transactions: [payment] },
    transformAccountInfo,
  ],
  'an account of Ethereum': [
    {
      ...account,
      ...page,
      nonce: '4',
      nonTokenTxs: 0,
      erc20Contract: token,
      tokens: [token],
      transactions: [call],
    },
    transformAccountInfo,
  ],
  'unspent outputs': [
    [
      {
        txid: 'a1',
        vout: 0,
        value: '70',
        height: 7,
        address: 'own',
        path: "m/84'/0'/0'/0/0",
        confirmations: 1,
        coinbase: true,
      },
    ],
    transformAccountUtxo,
  ],
  'a server': [
    {
      name: 'Bitcoin',
      shortcut: 'BTC',
      testnet: false,
      version: 'v1',
      decimals: 8,
      bestHeight: 7,
      bestHash: 'b7',
    },
    transformServerInfo,
  ],
  fees: [[{ feePerUnit: '1000', feePerTx: '5', feeLimit: '21000' }, { feePerUnit: '900' }], transformFees],
  rates: [{ ts: 1_600_000_000, rates: { usd: 5 } }, transformTicker],
  'a balance over time': [
    [{ time: 1_600_000_000, txs: 1, received: '7', sent: '5', sentToSelf: '1', rates: { usd: 5 } }],
    transformBalanceHistory,
  ],
  'an account of XRP': [
    {
      account_info: {
        account_data: { Balance: '70', Sequence: 7, OwnerCount: 1 },
        queue_data: { txn_count: 1 },
      },
      account_tx: {
        transactions: [
          {
            tx: {
              TransactionType: 'Payment',
              hash: 'A1',
              Account: 'rOwn',
              Destination: 'rThem',
              date: 7,
              ledger_index: 5,
              Amount: '1000000',
              Fee: '12',
              Flags: 0,
            },
            meta: { TransactionResult: 'tesSUCCESS', delivered_amount: '1000000' },
          },
        ],
      },
    },
    (answers: { account_info: never; account_tx: never }) =>
      getAccountInfo(
        {
          // Both replies come out of one object, so a single spoiled answer covers either of them.
          getAccount: async () => answers.account_info,
          getTransactions: async () => answers.account_tx,
        } as never,
        { BASE: '10', OWNER: '2' },
        { descriptor: 'rOwn', details: 'txs' },
      ),
  ],
};

/** The fields that are of another kind than those of a true record, or that would break a page. */
const findStrange = (value: unknown, model: unknown, name = ''): string[] => {
  // Every entry is measured against the model's first one, so lists may differ in length. The name
  // gets no index, so all entries share one path.
  if (Array.isArray(value) && Array.isArray(model)) {
    return value.flatMap((entry) => findStrange(entry, model[0] ?? entry, name));
  }
  // Only fields present in the value are looked at, so one that was dropped is no finding. A field
  // unknown to the model is compared with itself, which leaves just the checks of range and text.
  if (typeof value === 'object' && value && typeof model === 'object' && model) {
    return Object.entries(value).flatMap(([field, part]) =>
      findStrange(part, (model as Record<string, unknown>)[field] ?? part, `${name}.${field}`),
    );
  }
  // Who pays together with others may get back more than the payment's fee leaves.
  const digits = name.endsWith('.transactions.amount') ? /^-?\d*$/ : /^\d*$/;
  // The kind must match the model's. Numbers lie from -1 to below 2 ** 32, except rates. Texts
  // hold no control characters and no run of 300 characters outside lower-case hex, so long
  // transaction data passes. Where the model has digits, as in '70', the value may be '5' or
  // empty, but not '-5' or 'abc'.
  const isSound =
    typeof value === typeof model &&
    (typeof value !== 'number' || name.includes('.rates') || (value >= -1 && value < 2 ** 32)) &&
    (typeof value !== 'string' || !/\p{C}|[^\da-f]{300}/u.test(value)) &&
    (typeof model !== 'string' || !/^\d+$/.test(model) || digits.test(value as string));
  return isSound ? [] : [`${name} ${JSON.stringify(value).slice(0, 60)}`];
};

test.each(Object.entries(ANSWERS))(
  'whatever stands in a field of %s, what is let in is sound',
  async (_, entry) => {
    const [answer, read] = entry as [object, (answer: unknown) => unknown];
    // Reads a copy, so that the answer spoiled below is still as it was written.
    const model = removeEmpty(await read(structuredClone(answer)));
    const strange: string[] = [];
    for (const [name, spoiled] of spoil(answer)) {
      try {
        const record = removeEmpty(await read(spoiled));
        strange.push(...findStrange(record, model).map((field) => `${name} gives ${field}`));
      } catch (error) {
        // A CustomError is how a reader turns down an answer, as need does in fields.ts. A
        // TypeError, say, means that a spoiled field got further than it should.
        if (!(error instanceof CustomError)) strange.push(`${name} throws ${error}`);
      }
    }
    // Compared as a list, so a failure shows all findings at once rather than the first.
    expect(strange).toEqual([]);
  },
);
