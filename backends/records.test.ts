/*
 * Checks how answers of indexers and of XRP Ledger servers become the records that the page gets.
 * Small helpers fill in the fields a case doesn't care about, call the transforming function and
 * press the result into short texts. One table then lists name, actual and expected value. The
 * actual values are computed while the table is built, so an error thrown by a helper stops the
 * whole file and not just its own case.
 */
import { expect, test } from 'vitest';
import type {
  AccountAddress,
  AccountAddresses,
  TallymoorAccount,
  TallymoorToken,
  TallymoorTransaction,
} from './records.ts';
import {
  type LedgerTransaction,
  transformTransaction as transformPayment,
} from './ripple/transformTransaction.ts';
import { transformAccountInfo } from './tallymoor/transformAccountInfo.ts';
import { transformAccountUtxo } from './tallymoor/transformAccountUtxo.ts';
import { transformTransaction } from './tallymoor/transformTransaction.ts';
import { removeEmpty } from './workers/removeEmpty.ts';

/** An account as a worker posts it, from what the indexer says of it. */
const account = (fields: Partial<TallymoorAccount>) =>
  removeEmpty(transformAccountInfo({ address: 'xpub', balance: '0', txs: 0, unconfirmedTxs: 0, ...fields }));
/**
 * The balance plus what is on its way: '2000' and '-500' give '1500'. A missing or unreadable
 * second amount counts as nothing. The sum has to be exact for amounts that a float would round,
 * hence the case with 28 digits.
 */
const available = (balance: string, unconfirmedBalance?: string) =>
  account({ balance, unconfirmedBalance }).availableBalance;

/** By chain and number. */
const derived = (place: string, transfers?: number) => ({
  type: 'XPUBAddress',
  name: 'address',
  path: `m/44'/0'/0'/${place}`,
  transfers,
});
/**
 * Lists the addresses by group, each cut to chain and number: "m/44'/0'/0'/0/2" splits into six
 * parts, and those from the fifth on give '0/2'. In the case with the gap, fresh addresses end at
 * 0/23, twenty after the used 0/3. The used 0/70 is kept but doesn't move that end, and 1/873205
 * is left out although it has a transfer.
 */
const paths = (tokens: TallymoorToken[]) =>
  Object.fromEntries(
    Object.entries(account({ tokens }).addresses!).map(([list, addresses]) => [
      list,
      addresses.map(({ path }: AccountAddress) => path.split('/').slice(4).join('/')),
    ]),
  );
/**
 * As the indexer writes it, with the token's address in the field contract.
 */
const coin = { type: 'ERC20', name: 'Coin', symbol: 'C', contract: '0xc', balance: '5', decimals: 6 };
/**
 * The same token as the page gets it, where contract has become address.
 */
const coinInfo = { type: 'ERC20', name: 'Coin', symbol: 'C', address: '0xc', balance: '5', decimals: 6 };

/**
 * Balances and path are mere filling; the cases tell these apart by address and by the list they
 * stand in.
 */
const own = (address: string) => ({
  address,
  path: '',
  transfers: 1,
  balance: '0',
  sent: '0',
  received: '0',
});
/**
 * The account's own addresses. Names used below that are missing here, such as 'shop' and 'them',
 * belong to others. The list matters too: an output to 'change' is left out of the targets of a
 * payment, unless all the coins went to change.
 */
const addresses: AccountAddresses = {
  change: [own('change'), own('change2')],
  used: [own('used')],
  unused: [own('fresh')],
};
/**
 * An input or an output. Without a value it is the sender of an Ethereum transaction, whose amount
 * stands in the transaction itself.
 */
const entry = (address: string, value?: string) => ({ addresses: [address], isAddress: true, value });
/**
 * Moves 7 of a token. Cases override the value with '0' or the type with 'ERC721', and neither of
 * these may show up as a token moved.
 */
const transfer = (from: string, to: string) => ({ from, to, token: '0xc', symbol: 'C', value: '7' });
/**
 * The fee is 10 unless a case says otherwise. Fields of the case come last and so win over the
 * defaults.
 */
const view = (tx: Partial<TallymoorTransaction>) =>
  removeEmpty(transformTransaction('xpub', addresses, { txid: 'id', value: '0', fees: '10', ...tx })!);

/** Type, amount, total, fee, then the targets ("!" marks the account's own) and the transfers of tokens. */
const seen = (tx: Partial<TallymoorTransaction>) => {
  // For inputs of 300 and 200 with outputs of 400 to the shop and 90 to change, the first line is
  // 'sent 400 410 10': 400 reach the shop, and with the fee of 10 the account is 410 poorer.
  // Moving coins within the account costs just the fee, so it reads 'self 10 10 10'. Ether still
  // on its way has no fee yet, so the limit stands in: 21000 * 20000000000 = 420000000000000.
  const { type, amount, totalSpent, fee, targets, tokens } = view(tx);
  return [
    [type, amount, totalSpent, fee].join(' '),
    ...targets.map((target) => `${target.addresses} ${target.amount}${target.isAccountTarget ? '!' : ''}`),
    ...tokens.map((token) => `${token.type} ${token.amount} ${token.symbol}`),
  ];
};
/**
 * Makes one input for each sequence. A single one below 0xfffffffe is enough to allow a
 * replacement, so 0xfffffffd beside 0xffffffff gives true. If none does, the result is undefined
 * and not false.
 */
const isReplaceable = (...sequences: (number | undefined)[]) =>
  view({ vin: sequences.map((sequence) => ({ ...entry('used', '1'), sequence })) }).rbf;

/** The same for a payment on the XRP Ledger. */
const paid = (fields: Partial<LedgerTransaction>) => {
  // By default the account rOwn pays rThem; cases swap the two to receive, or name two others to
  // stay out of it.
  const payment = { TransactionType: 'Payment', hash: 'HASH', Account: 'rOwn', Destination: 'rThem' };
  // A field given as undefined also replaces its default, which is how the deleted account loses
  // its Amount. With the flag for partial payments, 0x20000, the delivered amount counts and not
  // the promised one: 7, and 7 + 12 = 19 in total. Without a delivered amount it is 0, and only
  // the fee of 12 is spent.
  const tx = { ...payment, date: 7, ledger_index: 5, Amount: '1000000', Fee: '12', ...fields };
  // The total holds the fee also for a payment received, as in 'recv 1000000 1000012 12'. A
  // transaction that doesn't concern the account, or is no payment, still gives a record, with
  // type 'unknown' and zeros.
  const { type, amount, totalSpent, fee, targets } = transformPayment('rOwn', tx)!;
  return [
    [type, amount, totalSpent, fee].join(' '),
    ...targets.map((target) => `${target.addresses} ${target.amount}`),
  ];
};
/**
 * Amounts in XRP are texts, those in an issued currency are objects like this one. Its value must
 * not be taken for XRP, so the payment shows an amount of 0.
 */
const euros = { currency: 'EUR', issuer: 'rBank', value: '5' };

// Casts to never let a case hand over what the types forbid, since servers mix numbers and texts:
// a balance of 2000 has to come out as '2000', and a count of '60' as 60. Other counts are
// derived: 60 transactions, 50 of them without tokens, leave 10 with tokens. An account is empty
// only if it has no transactions, none waiting and nothing on its way; if the count is missing, it
// isn't taken for empty. An output without a height gets -1, and the hex 'c0ffee' makes a size of
// 3 bytes.
test.each<[name: string, actual: unknown, expected: unknown]>([
  ['what goes out is not to spend any more', available('2000', '-500'), '1500'],
  ['nothing on its way', available('2000', '0'), '2000'],
  ['no word of what is on its way', available('2000'), '2000'],
  ['no number on its way', available('2000', 'soon'), '2000'],
  [
    'a balance beyond any float',
    available('9007199254740993000000000001', '2'),
    '9007199254740993000000000003',
  ],

  ['an account that was never used', account({}).empty, true],
  ['an account that is about to get something', account({ unconfirmedBalance: '100' }).empty, false],
  ['an account with a waiting transaction', account({ unconfirmedTxs: 1 }).empty, false],
  ['an account that was emptied', account({ txs: 2 }).empty, false],
  ['an account without a count', account({ txs: undefined }).empty, false],

  [
    'what the indexer leaves out is absent',
    account({}),
    {
      descriptor: 'xpub',
      balance: '0',
      availableBalance: '0',
      empty: true,
      history: { total: 0, unconfirmed: 0 },
    },
  ],
  [
    'a page, a nonce, and the token that the address is',
    account({
      page: 2,
      itemsOnPage: 25,
      totalPages: 3,
      nonce: '0',
      txs: 60,
      nonTokenTxs: 50,
      erc20Contract: { contract: '0xc', name: 'Coin' },
    }),
    expect.objectContaining({
      page: { index: 2, size: 25, total: 3 },
      misc: { nonce: '0', erc20Contract: { type: 'ERC20', address: '0xc', name: 'Coin', decimals: 0 } },
      history: { total: 60, tokens: 10, unconfirmed: 0 },
    }),
  ],

  [
    'numbers that are texts, and the other way round',
    account({
      ...{ balance: 2000, unconfirmedBalance: -500, txs: '60', unconfirmedTxs: '1', nonce: 7 },
      ...{ page: '1', itemsOnPage: '25', totalPages: '3', tokens: [{ ...coin, balance: 5, decimals: '6' }] },
    } as never),
    {
      descriptor: 'xpub',
      balance: '2000',
      availableBalance: '1500',
      empty: false,
      tokens: [coinInfo],
      history: { total: 60, unconfirmed: 1 },
      misc: { nonce: '7' },
      page: { index: 1, size: 25, total: 3 },
    },
  ],
  [
    'outputs of an address that was asked for itself',
    removeEmpty(transformAccountUtxo([{ txid: 'id', vout: 0, value: '7', confirmations: 0 } as never])),
    [{ txid: 'id', vout: 0, amount: '7', blockHeight: -1, confirmations: 0 }],
  ],

  [
    'tokens of other types, and no addresses',
    account({ tokens: [{ type: 'ERC721', name: 'Cat' }, coin] }),
    { ...account({}), tokens: [coinInfo] },
  ],
  [
    'addresses by chain and use',
    paths([derived('0/2'), derived('0/1', 0), derived('0/0', 2), derived('1/0', 0)]),
    { change: ['1/0'], used: ['0/0'], unused: ['0/1'] },
  ],
  [
    'change and fresh addresses behind a gap in the list, or further from the last used one than a wallet looks',
    paths([
      ...Array.from({ length: 40 }, (_, number) => derived(`0/${number}`, number === 3 ? 1 : 0)),
      derived('0/70', 2),
      ...[0, 1, 873205].map((number) => derived(`1/${number}`, Number(number > 1))),
    ]),
    {
      change: ['1/0', '1/1'],
      used: ['0/3', '0/70'],
      unused: Array.from({ length: 24 }, (_, number) => `0/${number}`).filter((place) => place !== '0/3'),
    },
  ],

  ['no outputs, written as null', transformAccountUtxo(null as never), []],

  [
    'a payment with change',
    seen({
      vin: [entry('used', '300'), entry('used', '200')],
      vout: [entry('shop', '400'), entry('change', '90')],
    }),
    ['sent 400 410 10', 'shop 400'],
  ],
  [
    'a payment received',
    seen({ vin: [entry('them', '500')], vout: [entry('fresh', '400'), entry('them', '90')] }),
    ['recv 400 400 10', 'fresh 400!'],
  ],
  [
    'a payment to oneself',
    seen({ vin: [entry('used', '500')], vout: [entry('fresh', '400'), entry('change', '90')] }),
    ['self 10 10 10', 'fresh 400!'],
  ],
  [
    'coins moved to change only',
    seen({ vin: [entry('used', '500')], vout: [entry('change', '400'), entry('change2', '90')] }),
    ['self 10 10 10', 'change 400!', 'change2 90!'],
  ],
  [
    'an output that names a key among others',
    seen({
      vin: [entry('them', '500')],
      vout: [{ ...entry('used', '400'), addresses: ['used', 'them'] }],
      value: '400',
    }),
    ['unknown 400 400 10'],
  ],
  [
    "somebody else's business",
    seen({ vin: [entry('them', '500')], vout: [entry('shop', '490')], value: '490' }),
    ['unknown 490 490 10'],
  ],
  [
    'tokens received',
    seen({
      vin: [entry('them')],
      vout: [entry('0xc', '0')],
      value: '3',
      tokenTransfers: [transfer('them', 'used'), transfer('them', 'shop')],
    }),
    ['recv 0 3 10', 'recv 7 C'],
  ],
  [
    'tokens sent',
    seen({
      vin: [entry('used')],
      vout: [entry('0xc', '0')],
      value: '0',
      tokenTransfers: [transfer('used', 'shop')],
      ethereumSpecific: { status: 1, gasUsed: 5, gasPrice: '2', gasLimit: 9 },
    }),
    ['sent 0 10 10', 'sent 7 C'],
  ],
  [
    "tokens sent by a call of the account's own code",
    seen({ vin: [entry('used')], vout: [entry('used', '0')], tokenTransfers: [transfer('used', 'shop')] }),
    ['self 10 10 10', 'sent 7 C'],
  ],
  [
    'an approved token that a contract has moved',
    seen({ vin: [entry('them')], vout: [entry('0xc', '0')], tokenTransfers: [transfer('used', 'shop')] }),
    ['recv 0 0 10', 'sent 7 C'],
  ],
  [
    "a stranger's transfer of nothing to a look-alike address",
    seen({
      vin: [entry('them')],
      vout: [entry('0xc', '0')],
      tokenTransfers: [{ ...transfer('used', 'sh0p'), value: '0' }],
    }),
    ['unknown 0 0 10'],
  ],
  [
    'a collectible with its number',
    seen({
      vin: [entry('them')],
      vout: [entry('0xc', '0')],
      tokenTransfers: [{ ...transfer('them', 'used'), type: 'ERC721', value: '4832' } as never],
    }),
    ['unknown 0 0 10'],
  ],
  [
    'ether on its way, which costs its limit at most',
    seen({
      vin: [entry('used')],
      vout: [entry('shop', '70')],
      value: '70',
      fees: '0',
      ethereumSpecific: { status: -1, gasPrice: '20000000000', gasLimit: 21000 },
    }),
    ['sent 70 70 420000000000000', 'shop 70'],
  ],
  [
    'a failed call whose numbers are texts',
    view({ ethereumSpecific: { status: '0', nonce: '1', gasLimit: '9', gasUsed: '5', gasPrice: 2 } as never })
      .ethereumSpecific,
    { status: 0, nonce: 1, gasLimit: 9, gasUsed: 5, gasPrice: '2' },
  ],
  [
    'a payment beyond any float',
    seen({ vin: [entry('used', '900719925474099300001')], vout: [entry('shop', '900719925474099299991')] }),
    ['sent 900719925474099299991 900719925474099300001 10', 'shop 900719925474099299991'],
  ],

  ['one input that allows a replacement', isReplaceable(0xfffffffd, 0xffffffff), true],
  ['inputs that allow none', isReplaceable(0xfffffffe, 0xffffffff, undefined), undefined],
  [
    'a transaction with nothing in it',
    view({}).details,
    { vin: [], vout: [], size: 0, totalInput: '0', totalOutput: '0' },
  ],
  ['the size of a transaction', view({ hex: 'c0ffee' }).details.size, 3],

  ['XRP sent', paid({}), ['sent 1000000 1000012 12', 'rThem 1000000']],
  [
    'XRP received',
    paid({ Account: 'rThem', Destination: 'rOwn' }),
    ['recv 1000000 1000012 12', 'rOwn 1000000'],
  ],
  [
    'a part of what was promised',
    paid({ Flags: 0x20000, meta: { TransactionResult: 'tesSUCCESS', delivered_amount: '7' } }),
    ['sent 7 19 12', 'rThem 7'],
  ],
  [
    'the rest of an account that was closed',
    paid({
      TransactionType: 'AccountDelete',
      Account: 'rThem',
      Destination: 'rOwn',
      Amount: undefined,
      meta: { TransactionResult: 'tesSUCCESS', delivered_amount: '8000000' },
    }),
    ['recv 8000000 8000012 12', 'rOwn 8000000'],
  ],
  ['a promise that nobody has confirmed', paid({ Flags: 0x20000 }), ['sent 0 12 12', 'rThem 0']],
  [
    'a payment that failed',
    paid({ meta: { TransactionResult: 'tecPATH_DRY', delivered_amount: '1000000' } }),
    ['sent 0 12 12', 'rThem 0'],
  ],
  [
    'a payment between others that crossed an offer of the account',
    paid({ Account: 'rThem', Destination: 'rShop' }),
    ['unknown 0 0 0'],
  ],
  ['a payment in euros', paid({ Amount: euros }), ['sent 0 0 12', 'rThem 0']],
  ['an offer', paid({ TransactionType: 'OfferCreate' }), ['unknown 0 0 0']],
])('%s', (_, actual, expected) => {
  // A field that is undefined equals one that is absent here, so the cases can't tell these two
  // apart.
  expect(actual).toEqual(expected);
});
