/*
 * Pays trades from a started wallet with a simulated device, chain and partner, and checks that a
 * payment leaves once, or not at all when something is wrong. A loop in the background records and
 * presses each screen of the device, and a subscriber accepts each review, so a test has only to
 * call `pay` or `hear`. The tests share one wallet: `screens` is emptied before each, while
 * toasts, trades and orders pile up. Tests therefore remember a count first and look at what came
 * after it.
 */
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { DesktopApi, DesktopEvents } from '../../services/DesktopApi.ts';
import { SwapryAPI } from '../../services/SwapryAPI.ts';
import type { ComposedTransactionInfo } from '../../state/wallet/CoinmarketState.ts';
import type { TradeData } from '../../state/wallet/partnerRecords.ts';
import type { Change } from '../../storage/DatabaseSchema.ts';
import type { IndexedDbStorage } from '../../storage/IndexedDbStorage.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import { type StartedWallet, startWallet } from '../../testing/startWallet.ts';
import { Decimal } from '../../utils/amount/Decimal.ts';
import { getAccountMark } from '../../utils/trade/getAccountMark.ts';
import { getAccountParams } from '../../utils/trade/tradeAssets.ts';
import { selectTrade } from '../../utils/trade/tradeSelectors.ts';
import { refreshAccount } from '../account/refreshAccount.ts';
import { goto } from '../router/goto.ts';
import { confirmTrade } from './exchangeActions.ts';
import { payTrade } from './payTrade.ts';
import { fetchQuotes, saveQuoteRequest } from './quoteActions.ts';
import { listenToCheckouts } from './spendActions.ts';
import { createTrade, saveComposedTransactionInfo, setShowLeaveModal, updateTrade } from './tradeActions.ts';
import { watchTrade } from './watchTrade.ts';

/**
 * The listener that was registered last through the desktop stub below. Calling it stands for a
 * message from the shop's page, so `openShop` has to come first.
 */
let hear: (message: DesktopEvents['spend/message']) => Promise<void>;
const desktop = {
  on: (_: string, listener: typeof hear) => {
    hear = listener;
  },
  removeAllListeners: () => {},
  appFocus: () => {},
} as unknown as DesktopApi;

/**
 * A log of the changes given to the database, in their order, so that its last entry tells what
 * was written most recently at any moment of a payment.
 */
const written: Change[] = [];
const db = {
  write: async (changes: Change[]) => written.push(...(await changes)),
} as unknown as IndexedDbStorage;

let wallet: StartedWallet;
/** What the device has shown while it waited for its button. */
let screens: string[];
/**
 * The running loop. It is kept so that the end of the tests can wait for it.
 */
let presser: Promise<void>;
let isOver = false;

beforeAll(async () => {
  // With `auto` off the device waits for its button at each screen, which gives the loop below the
  // time to read what is shown.
  wallet = await startWallet({
    scene: 'usual',
    networks: ['btc', 'eth', 'xrp'],
    device: { auto: false },
    state: { orvel: { storageLoaded: true } },
    services: { desktop, db },
  });
  // Asks the device for its state until the tests are over, with a pause of 20 ms whenever it
  // isn't waiting.
  const press = async () => {
    while (!isOver) {
      const { waits, screen } = await wallet.host.device.state();
      if (!waits) await new Promise((resolve) => setTimeout(resolve, 20));
      else {
        // Recorded before the press, since the press moves the device on and the screen would be
        // lost.
        screens.push(...screen);
        await wallet.host.device.control('press');
      }
    }
  };
  presser = press();
  // The user sends whatever is up for review.
  wallet.subscribe(() => {
    const { modal } = wallet.getState();
    if (modal.context === '@modal/context-user' && modal.payload.type === 'review-transaction') {
      modal.payload.decision.resolve(true);
    }
  });
  await wallet.discover();
});
beforeEach(() => {
  screens = [];
});
afterAll(async () => {
  // The flag comes first, or the loop would never end and the next line would wait forever. The
  // wallet stops last, as the loop still talks to its device until then.
  isOver = true;
  await presser;
  await wallet.stop();
});

const select = (symbol: NetworkSymbol) =>
  wallet.dispatch(goto('wallet-index', getAccountParams(wallet.account(symbol))));
const lastOrder = async () => (await wallet.world.partner.orders()).at(-1)!;

/**
 * Takes an exchange from the offers to a confirmed order, by the steps of the pages: it selects
 * the account, stores the request and the fee, fetches the offers and confirms the one of the
 * named provider. Gives the order and a function that pays it.
 */
const openExchange = async (
  symbol: NetworkSymbol,
  send: string,
  amount: string,
  fee?: ComposedTransactionInfo,
  exchange = 'driftline',
) => {
  await select(symbol);
  const account = wallet.account(symbol);
  const receive = exchange === 'poolside' ? 'DAI' : 'XMR';
  const request = { send, receive, sendStringAmount: amount, dex: 'enable' } as const;
  wallet.dispatch(saveQuoteRequest(request));
  const composed = { fee: '', feePerByte: '' };
  // The fields of `fee` come last, so a test can replace the level, the composed fee or add a
  // token, and the rest keeps these defaults.
  wallet.dispatch(
    saveComposedTransactionInfo({
      owner: getAccountMark(account),
      selectedFee: 'normal',
      composed,
      ...fee,
    }),
  );
  const quotes = await wallet.dispatch(fetchQuotes('exchange', account, request));
  const quote = quotes!.flat().find((offer) => offer.exchange === exchange);
  // The result is undefined when the order is refused at this point, so a test that expects
  // refusals has to look at `trade` before it pays.
  const trade = await wallet.dispatch(
    confirmTrade(account, { ...quote, receiveAddress: account.descriptor }),
  );
  // Each call pays the same confirmed order unless another is given, which lets a test try to pay
  // it twice.
  const pay = (paid = trade as TradeData) =>
    wallet.dispatch(payTrade({ type: 'exchange', trade: paid, account }));
  return { trade, pay };
};

/**
 * Each round mines a block, asks the partner once and looks at the status. A failed expectation
 * starts the next round, for 20 seconds at most.
 */
const finish = (symbol: 'btc' | 'eth' | 'xrp', key = '') =>
  vi.waitFor(
    async () => {
      await wallet.world.mine(symbol);
      await wallet.dispatch(watchTrade(key, 0));
      expect(selectTrade(wallet.getState(), key)?.data.status).toBe('SUCCESS');
    },
    { timeout: 20_000 },
  );

test("a coin is paid once, and the device shows the provider's address, the amount and the chosen fee", async () => {
  const fee = { selectedFee: 'custom', composed: { fee: '', feePerByte: '10' } } as const;
  const { trade, pay } = await openExchange('btc', 'BTC', '0.002', fee);
  // Two payments start at the same time and a third follows when they are over. One of the three
  // may give a result; the others come to nothing.
  const results = await Promise.all([pay(), pay()]);
  expect([...results, await pay()].filter(Boolean)).toHaveLength(1);
  expect(screens.join('\n')).toContain(trade!.sendAddress);
  // The fee follows from the chosen rate: 0.0000141 BTC is 1,410 satoshi, or 141 virtual bytes at
  // 10 each. The `s` flag lets the pattern reach over the line breaks between screens.
  expect(screens.join('\n')).toMatch(/0\.002 BTC.*0\.0000141 BTC/s);
  expect(wallet.getState().router.route?.name).toBe('wallet-coinmarket-exchange-detail');
  await finish('btc', trade!.orderId);
  expect((await lastOrder()).payments).toMatchObject([{ amount: '200000' }]);
});

// The arrival is placed at two moments of the payment: while the device signs, and while the
// partner is asked after that. In both the signed transaction has to be dropped.
test.each(['device', 'partner'])(
  'a trade whose lost payment arrives while the %s is asked is not paid again',
  async (asked) => {
    const { trade, pay } = await openExchange('btc', 'BTC', '0.002');
    // Stores the trade as paid by another transaction, as if an earlier payment had turned up.
    const arrive = () => {
      const paid = createTrade([], 'exchange', trade!, wallet.account('btc'));
      wallet.dispatch(updateTrade({ ...paid, txid: `lost ${asked}` }));
    };
    const { connect } = wallet.host;
    const sign = connect.signTransaction.bind(connect);
    const watch = SwapryAPI.prototype.watchExchangeTrade;
    vi.spyOn(connect, 'signTransaction').mockImplementation((params) => {
      if (asked === 'device') arrive();
      return sign(params);
    });
    // A plain function and not an arrow, because the original method needs the client as its
    // `this`.
    vi.spyOn(SwapryAPI.prototype, 'watchExchangeTrade').mockImplementation(function (
      this: SwapryAPI,
      ...args
    ) {
      // The partner is also asked before signing. `screens` has entries once the device was used,
      // so the payment arrives during the later question and not the earlier one.
      if (asked === 'partner' && screens.length) arrive();
      return watch.apply(this, args);
    });
    onTestFinished(() => void vi.restoreAllMocks());
    expect(await pay()).toBeUndefined();
    expect(wallet.toasts.at(-1)!.entry).toMatchObject({ error: { id: 'TR_TRADE_PAID' } });
    // The partner has the order but no payment for it, so the signed transaction never left.
    expect((await lastOrder()).payments).toEqual([]);
  },
);

test.each(['CONVERTING', 'SUCCESS'])(
  'an order of which the partner says %s is not paid again',
  async (status) => {
    const { pay } = await openExchange('btc', 'BTC', '0.002');
    // The order was confirmed as usual. It is the question just before the payment that now finds
    // it paid, so the device isn't asked at all.
    await wallet.world.services.fault({ path: '/api/exchange/watch', fault: 'wrong', set: { status } });
    expect(await pay()).toBeUndefined();
    await wallet.world.services.heal();
    expect(wallet.toasts.at(-1)!.entry).toMatchObject({ error: { id: 'TR_TRADE_PAID' } });
    expect(screens).toEqual([]);
  },
);

test('orders to which two providers have given the same number are both paid and kept', async () => {
  // The third round repeats the number of the first provider. It must not add a record, while the
  // second provider's order with that number is a trade of its own.
  for (const exchange of ['driftline', 'steadyswap', 'driftline']) {
    const fault = { fault: 'wrong', set: { orderId: '7' } } as const;
    await wallet.world.services.fault({ path: '/api/exchange/trade', ...fault });
    const { pay } = await openExchange('btc', 'BTC', '0.002', {}, exchange);
    await pay();
  }
  const trades = wallet.getState().wallet.coinmarket.trades.filter(({ data }) => data.orderId === '7');
  expect(trades.map(({ data }) => data.exchange)).toEqual(['driftline', 'steadyswap']);
  // Two trades with a transaction and a key each give 2 × 2 = 4 different values. A shared key or
  // transaction would leave fewer.
  expect(new Set(trades.flatMap(({ txid, key }) => [txid, key])).size).toBe(4);
});

test('a token is exchanged, in the amount that was typed', async () => {
  // The address of the token goes along with the fee, so that the token is sent and not the coin
  // of its account.
  const token = wallet.account('eth').tokens.find(({ symbol }) => symbol === 'usdt')!.address;
  const { trade, pay } = await openExchange('eth', 'USDT20', '40.512346', { token });
  await pay();
  await finish('eth', trade!.orderId);
  // The token has six decimals, so 40.512346 becomes 40,512,346 units, without rounding.
  expect((await lastOrder()).payments).toMatchObject([{ amount: '40512346' }]);
});

test("a trade that was left while the partner is asked about it isn't signed", async () => {
  const { pay } = await openExchange('btc', 'BTC', '0.002');
  await wallet.world.services.fault({ path: '/api/exchange/watch', fault: 'late', ms: 500 });
  // Not awaited, so that the page changes during the 500 ms in which the partner's answer is held
  // back.
  const paid = pay();
  await wallet.dispatch(goto('wallet-receive', getAccountParams(wallet.account('btc'))));
  expect(await paid).toBeUndefined();
  expect(screens).toEqual([]);
});

test('the coin is swapped without an approval, and stays sent whatever the partner answers', async () => {
  const { trade, pay } = await openExchange('eth', 'ETH', '0.1', {}, 'poolside');
  // Set after the order was confirmed, so the changed answers meet the payment and what follows
  // it, not the confirmation.
  await wallet.world.services.fault({
    path: '/api/exchange/trade',
    fault: 'wrong',
    set: { status: 'CONFIRM', receiveStringAmount: '0.01' },
  });
  const toasts = wallet.toasts.length;
  await wallet.world.services.fault({
    path: '/api/exchange/watch',
    fault: 'wrong',
    set: { status: 'CONFIRM' },
  });
  // For this swap the transaction is found in `receiveTxHash` of the result. The record must name
  // the same one as its `txid`.
  const { receiveTxHash: txid } = (await pay())!;
  // The partner still answers CONFIRM, as if nothing had been sent. Taking that over would offer
  // the payment a second time, so the record has to stay at CONFIRMING.
  await wallet.dispatch(watchTrade(trade!.orderId!, 0));
  expect(selectTrade(wallet.getState(), trade!.orderId)).toMatchObject({
    txid,
    data: { status: 'CONFIRMING' },
  });
  await finish('eth', trade!.orderId);
  expect(wallet.toasts.slice(toasts).filter(({ entry }) => entry.type === 'error')).toEqual([]);
});

// Each row changes one field of the confirmed order: the coin, the address, the tag, the amount or
// the receiver. An XRP destination tag is a number of 32 bits, so text doesn't fit, and neither
// does 4294967296, which is one more than the largest.
test.each([
  { send: 'BTC' },
  { sendAddress: 'rBroken' },
  { partnerPaymentExtraId: 'memo' },
  { partnerPaymentExtraId: '4294967296' },
  { sendStringAmount: '1000' },
  { receiveAddress: 'elsewhere' },
])('a partner that answers %o gets nothing, and the user is told', async (set) => {
  const toasts = wallet.toasts.length;
  await wallet.world.services.fault({ path: '/api/exchange/trade', fault: 'wrong', set });
  const { trade, pay } = await openExchange('xrp', 'XRP', '100');
  // Some answers may be refused when the order is confirmed and others when it is paid. Either way
  // the result is undefined, and one error is shown in all.
  expect(trade && (await pay())).toBeUndefined();
  expect(wallet.toasts.slice(toasts).filter(({ entry }) => entry.type === 'error')).toHaveLength(1);
  expect(screens).toEqual([]);
  expect((await lastOrder()).payments).toEqual([]);
});

const origin = 'https://shop.voucher.example';
/**
 * Selects the account and starts to listen for the shop's messages. The result is the function
 * that stops listening, which each test calls before it ends.
 */
const openShop = async () => {
  await select('btc');
  const provider = { name: 'giftgrove', voucherSiteOrigin: origin };
  return wallet.dispatch(listenToCheckouts({ account: wallet.account('btc'), provider }));
};

test('a checkout is paid once however often it is heard, and only from the shop', async () => {
  const stop = await openShop();
  // The slash at the end makes this another origin than the shop's, so the message must not lead
  // to an order.
  await hear({ origin: `${origin}/`, data: 'Travel 1' });
  await Promise.all([hear({ origin, data: 'Books 1' }), hear({ origin, data: 'Books 1' })]);
  // A later repeat would get an order of its own from the partner. It must be known by the
  // checkout itself, not by the payment id.
  const set = { paymentId: 'another' };
  await wallet.world.services.fault({ path: '/api/sell/voucher/trade', fault: 'wrong', set });
  await hear({ origin, data: 'Books 1' });
  await wallet.world.services.heal();
  // From the account as it is after the first payment.
  await hear({ origin, data: 'Coffee 2' });
  stop();
  const vouchers = (await wallet.world.partner.orders()).filter(({ kind }) => kind === 'voucher');
  // One payment each for Books 1 and Coffee 2. The list holds just these two because no test
  // before this one has bought a voucher, so the order of the tests matters here.
  expect(vouchers.map(({ payments }) => payments.length)).toEqual([1, 1]);
});

test('a checkout that comes while something else is being paid is told once, and can be paid afterwards', async () => {
  const stop = await openShop();
  const toasts = wallet.toasts.length;
  const setPaying = (isPaying: boolean) =>
    wallet.dispatch({ type: '@coinmarket-common/set_paying', isPaying });
  setPaying(true);
  for (let posts = 0; posts < 3; posts++) await hear({ origin, data: 'Coffee 8' });
  // The array must match in length too, so three posts have led to one message.
  expect(wallet.toasts.slice(toasts)).toMatchObject([{ entry: { error: { id: 'TR_SPEND_BUSY' } } }]);
  setPaying(false);
  await hear({ origin, data: 'Coffee 8' });
  stop();
  // `[{}]` asks for exactly one payment and leaves its contents open.
  expect(await lastOrder()).toMatchObject({ kind: 'voucher', payments: [{}] });
});

test.each([true, false])(
  'later, an equal checkout is paid if the user calls it a new purchase: %s',
  async (isNew) => {
    const stop = await openShop();
    const checkout = { origin, data: `Travel ${isNew}` };
    await hear(checkout);
    // The mocked clock reads this variable, so time moves when `hearAfter` adds minutes to it and
    // stands still otherwise.
    let now = Date.now();
    vi.spyOn(Date, 'now').mockImplementation(() => now);
    onTestFinished(() => void vi.restoreAllMocks());
    const hearAfter = (minutes: number, data = checkout.data) => {
      now += minutes * 60_000;
      return hear({ origin, data });
    };
    // Clears the fault before it and sets the payment id that the partner gives next.
    const answerWith = async (paymentId: string) => {
      await wallet.world.services.heal();
      const fault = { fault: 'wrong', set: { paymentId } } as const;
      await wallet.world.services.fault({ path: '/api/sell/voucher/trade', ...fault });
    };
    // The subscriber runs at each change of the store while the question is open. The set makes it
    // answer each question once, and its size tells how many were asked.
    const questions = new Set();
    const answer = wallet.subscribe(async () => {
      const { modal } = wallet.getState();
      if (modal.context !== '@modal/context-user' || modal.payload.type !== 'coinmarket-spend-again') return;
      const { decision } = modal.payload;
      if (questions.has(decision)) return;
      questions.add(decision);
      // The order that the question was about ends before the user answers.
      await answerWith(`fresh ${isNew}`);
      decision.resolve(isNew);
    });
    const { trades } = wallet.getState().wallet.coinmarket;
    // The trades that were added since the first purchase, found by the length of the list at that
    // time.
    const findPaid = () => wallet.getState().wallet.coinmarket.trades.slice(trades.length);
    const toasts = wallet.toasts.length;

    // One order is never paid twice, whatever the user says, and a shop may go on about it.
    await hearAfter(5);
    // The partner now names an order that has been paid already. Even a checkout with a different
    // text must not pay it again.
    await answerWith(trades.at(-1)!.key);
    await hearAfter(0, 'Paid');
    // Nine more posts, half a minute apart, cover 4.5 minutes. They must bring neither a payment
    // nor a second message.
    for (let posts = 0; posts < 9; posts++) await hearAfter(0.5);
    expect(findPaid()).toEqual([]);
    expect(wallet.toasts.slice(toasts)).toMatchObject([{ entry: { error: { id: 'TR_SPEND_PAID' } } }]);

    // Now the order is a different one for the same text, so the user is asked whether it is a new
    // purchase.
    await answerWith(`another ${isNew}`);
    await hearAfter(5);
    for (let posts = 0; posts < 9; posts++) await hearAfter(0.5);
    await wallet.world.services.heal();
    answer();
    stop();
    expect(questions.size).toBe(1);
    // The payment goes to the order made after the answer, `fresh`, and not to `another`, which
    // the question was about. With a no, nothing is added.
    expect(findPaid().map(({ key }) => key)).toEqual(isNew ? [`fresh ${isNew}`] : []);
  },
);

test.each([
  { fault: 'lost' },
  { fault: 'junk' },
  { fault: 'wrong', set: { cryptoCurrency: 'ETH' } },
  { fault: 'wrong', set: { destinationAddress: 'bc1broken' } },
  { fault: 'wrong', set: { cryptoAmount: '-0.001' } },
  { fault: 'wrong', set: { paymentId: null } },
] as const)('a checkout that meets %j says so, and is paid once when it is repeated', async (fault) => {
  const stop = await openShop();
  // The text contains the fault, so each row is a checkout of its own and isn't taken for a repeat
  // of the one before.
  const checkout = { origin, data: `Coffee ${JSON.stringify(fault)}` };
  const toasts = wallet.toasts.length;
  await wallet.world.services.fault({ path: '/api/sell/voucher/trade', ...fault });
  await hear(checkout);
  expect(wallet.toasts.slice(toasts).filter(({ entry }) => entry.type === 'error')).toHaveLength(1);
  expect(screens).toEqual([]);

  // The payment itself succeeds, but telling the partner of it fails. The second `hear` below must
  // not take that for an unpaid checkout.
  await wallet.world.services.fault({ path: '/api/sell/voucher/confirm', fault: 'reset' });
  await hear(checkout);
  await hear(checkout);
  stop();
  const order = await lastOrder();
  expect(order).toMatchObject({ status: 'SEND_CRYPTO', payments: [{}] });
  // The partner is told again until it knows.
  const error = { id: 'TR_TRADE_SENT_UNCONFIRMED' };
  await vi.waitFor(() => expect(wallet.toasts.at(-1)?.entry).toMatchObject({ error }));
  // Watching the trade tells the partner again, and this time the order ends well.
  await wallet.dispatch(watchTrade(order.id, 0));
  expect((await lastOrder()).status).toBe('SUCCESS');
});

test("a checkout isn't paid from another wallet than the one that opened the shop", async () => {
  const stop = await openShop();
  const account = wallet.account('btc');
  const orders = await wallet.world.partner.orders();
  // The account differs in its device state alone. The same coin and the same descriptor are not
  // enough for a checkout to be paid.
  wallet.dispatch(setShowLeaveModal(true, { ...account, deviceState: 'hidden@A:1' }));
  await hear({ origin, data: 'Travel 3' });
  wallet.dispatch(setShowLeaveModal(false, account));
  stop();
  expect(await wallet.world.partner.orders()).toEqual(orders);
  expect(wallet.toasts.at(-1)?.entry).toMatchObject({ error: { id: 'TR_TRADE_OTHER_WALLET' } });
});

test('a trade is in the database before its payment leaves, and is taken out when that is refused', async () => {
  const { trade, pay } = await openExchange('xrp', 'XRP', '100');
  const key = trade!.orderId;
  let writtenAtPush: unknown;
  // Looks at the database log at the very moment of sending, then refuses. Were the trade written
  // after that, a wallet closed in between would not know what it had paid for.
  vi.spyOn(wallet.host.connect, 'pushTransaction').mockImplementationOnce(async () => {
    writtenAtPush = written.at(-1);
    return { success: false, payload: { error: 'Refused', code: 'veskar/unknown' } };
  });
  expect(await pay()).toBeUndefined();
  expect(writtenAtPush).toMatchObject({ op: 'put', value: { key, txid: expect.any(String) } });
  expect(written.at(-1)).toMatchObject({ op: 'delete', key });
  expect(selectTrade(wallet.getState(), key)).toBeUndefined();
});

// The two codes differ in what is known. Without a connection nothing was sent, and the trade is
// dropped. After a timeout the transaction may have arrived, so the trade keeps its `txid` and is
// marked open.
test.each([
  ['veskar/connect', undefined],
  ['veskar/websocket_timeout', { txid: expect.any(String), isOpen: true }],
])('after %s at each attempt, the trade is %o', async (code, paid) => {
  const { trade, pay } = await openExchange('btc', 'BTC', '0.002');
  const lost = { success: false, payload: { error: 'Closed', code } } as const;
  const push = vi.spyOn(wallet.host.connect, 'pushTransaction').mockResolvedValue(lost);
  const sent = await pay();
  // For the first row `paid` is undefined and so is the expected trade; for the second the listed
  // fields must be there.
  expect(selectTrade(wallet.getState(), trade!.orderId)).toEqual(paid && expect.objectContaining(paid));
  expect(!!sent).toBe(!!paid);
  push.mockRestore();
  if (!paid) return;
  // A payment in doubt counts as paid, so the same order can't be paid a second time before that
  // is settled.
  expect(await pay()).toBeUndefined();
  await wallet.dispatch(refreshAccount(wallet.account('btc')));
  await vi.waitFor(() => expect(selectTrade(wallet.getState(), trade!.orderId)?.isOpen).toBeUndefined());
  await finish('btc', trade!.orderId);
});

test('a payment that has failed in its block before the server answers pays no trade', async () => {
  const { trade, pay } = await openExchange('eth', 'ETH', '0.01');
  const { connect } = wallet.host;
  const push = connect.pushTransaction.bind(connect);
  // The transaction is really sent, but its answer is held back. Meanwhile a block is mined, the
  // server reports status 0, which means failure on Ethereum, and the account is refreshed. The
  // failure is thus known before the payment is reported as sent.
  vi.spyOn(connect, 'pushTransaction').mockImplementationOnce(async (params) => {
    const answer = await push(params);
    const field = 'data.transactions.0.ethereumSpecific.status';
    const failure = { fault: 'alter', method: 'getAccountInfo', field, value: 0, times: 100 };
    await wallet.world.chain.control('eth', 'fault', failure);
    await wallet.world.mine('eth');
    await wallet.dispatch(refreshAccount(wallet.account('eth')));
    return answer;
  });
  onTestFinished(async () => void (await wallet.world.chain.control('eth', 'heal')));
  await pay();
  const paid = selectTrade(wallet.getState(), trade!.orderId);
  // The failed transaction is taken off the trade, which can then be paid again.
  expect(paid).toMatchObject({ txid: undefined, isUnpaid: true });
});

test("a trade that can't be stored is not paid", async () => {
  const { trade, pay } = await openExchange('btc', 'BTC', '0.002');
  const pushes = () => wallet.calls.filter(({ method }) => method === 'pushTransaction').length;
  const before = pushes();
  // The write fails before anything is sent. The trade could not be found again after a new start,
  // so the payment has to stop here.
  const write = vi.spyOn(db, 'write').mockRejectedValue(new Error('The disk is full'));
  expect(await pay()).toBeUndefined();
  write.mockRestore();
  expect(pushes()).toBe(before);
  expect(selectTrade(wallet.getState(), trade!.orderId)).toBeUndefined();
  // The account must not keep the transaction as one that is leaving, either. The list may be
  // missing altogether, hence the loose check.
  expect(wallet.account('btc').recent?.some(({ isLeaving }) => isLeaving)).toBeFalsy();
});

test('all of the coin is paid at the rate of the form, when fees have risen since', async () => {
  await select('eth');
  const { availableBalance } = wallet.account('eth');
  // The whole balance less the fee of the form: 21,000 gas at 20 gwei is 420,000 gwei, or 0.00042
  // ETH.
  const amount = new Decimal(availableBalance)
    .minus(21_000 * 20e9)
    .shiftedBy(-18)
    .toFixed();
  const composed = { fee: '', feePerByte: '20', feeLimit: '21000' };
  const { trade, pay } = await openExchange('eth', 'ETH', amount, { composed });
  // Replaces the fee levels in the store by one at the given rate, turned from gwei into wei.
  const estimate = (gwei: number) => {
    const { eth } = wallet.getState().wallet.fees;
    const levels = [{ label: 'normal', feePerUnit: String(gwei * 1e9), blocks: -1 } as const];
    wallet.dispatch({ type: '@blockchain/update-fee', payload: { eth: { ...eth!, levels } } });
  };
  // No block would take it.
  estimate(21);
  expect(await pay()).toBeUndefined();
  expect(screens).toEqual([]);
  // The network now asks for less than the form, yet the rate of the form has to stay. Paying 19
  // gwei would leave 21,000 × 1 gwei, or 0.000021 ETH, on the account, and the balance below would
  // not reach 0.
  estimate(19);
  await pay();
  await finish('eth', trade!.orderId);
  await vi.waitFor(() => expect(wallet.account('eth').balance).toBe('0'));
});
