/*
 * Plays a user who trades against the test world: takes an offer, confirms it, pays and handles
 * the provider's pages, by dispatching the app's own actions. startTrader makes the browser and
 * desktop surroundings, starts a wallet on them and hands both to createTrader. The roads open the
 * account and fetch offers before they commit to one, except spending, which listens for a
 * checkout message instead. A trade's key then goes to `finish`, which mines until the partner
 * reports success. The opened pages, the desktop's listener and the end flag are shared between
 * these steps.
 */
import { vi } from 'vitest';
import { changeAccountVisibility } from '../actions/account/accountActions.ts';
import { goto } from '../actions/router/goto.ts';
import { goToPayment, openPaymentGateway } from '../actions/trade/buyActions.ts';
import { confirmTrade, watchApproval } from '../actions/trade/exchangeActions.ts';
import { keepOrder, resumeOrder } from '../actions/trade/openOrders.ts';
import { payTrade } from '../actions/trade/payTrade.ts';
import { followReturn } from '../actions/trade/providerPages.ts';
import { fetchQuotes, saveQuoteRequest } from '../actions/trade/quoteActions.ts';
import { requestSellTrade } from '../actions/trade/requestSellTrade.ts';
import { listenToCheckouts } from '../actions/trade/spendActions.ts';
import { saveComposedTransactionInfo } from '../actions/trade/tradeActions.ts';
import { watchTrade } from '../actions/trade/watchTrade.ts';
import type { DesktopApi, DesktopEvents } from '../services/DesktopApi.ts';
import type { Account } from '../state/wallet/Account.ts';
import type { CoinmarketTrade, FlowType } from '../state/wallet/CoinmarketState.ts';
import type { QuoteRequest, TradeData } from '../state/wallet/partnerRecords.ts';
import { getAccountMark } from '../utils/trade/getAccountMark.ts';
import { isQuoteInvalid } from '../utils/trade/quotes.ts';
import { readReturnPath } from '../utils/trade/returnPath.ts';
import { getAccountParams, getUnusedAddressFromAccount } from '../utils/trade/tradeAssets.ts';
import {
  isFinalStatus,
  isWatched,
  selectIsPaid,
  selectOpenOrder,
  selectTrade,
} from '../utils/trade/tradeSelectors.ts';
import { type StartedWallet, startWallet } from './startWallet.ts';

const SHOP = 'https://shop.voucher.example';

/** The system's browser and the desktop shell, as far as trading needs them. They outlast the program's page. */
const createSurroundings = () => {
  // Holds one listener, the last registered under whatever event name, so a new page's listener
  // takes the old one's place. Before any registration checkOut does nothing.
  let hear: ((message: DesktopEvents['spend/message']) => unknown) | undefined;
  const opened: string[] = [];
  vi.stubGlobal('open', (url: string) => void opened.push(url));
  const desktop = {
    on: (_: string, listener: typeof hear) => {
      hear = listener;
    },
    removeAllListeners: () => {},
    appFocus: () => {},
    expectReturn: () => {},
    getHttpReceiverAddress: async (route: string) => `http://127.0.0.1:21335${route}`,
  } as unknown as DesktopApi;
  return { desktop, opened, checkOut: (data: string) => hear?.({ origin: SHOP, data }) };
};

type Surroundings = ReturnType<typeof createSurroundings>;

/** Somebody who trades without the screens, and presses again what has failed. */
export const createTrader = (wallet: StartedWallet, surroundings: Surroundings) => {
  const { opened, checkOut } = surroundings;
  const { dispatch, getState, world } = wallet;
  // Set by `end`, and read by the timer in `pay`, which could otherwise outlive the page.
  let isOver = false;
  // The user sends whatever is up for review.
  wallet.subscribe(() => {
    const { modal } = getState();
    if (modal.context === '@modal/context-user' && modal.payload.type === 'review-transaction') {
      modal.payload.decision.resolve(true);
    }
  });

  // Throws, so its type is never and callers can return it. The last toast goes into the message
  // as a clue to the cause.
  const fail = (text: string) => {
    throw new Error(`${text}: ${wallet.toasts.map(({ entry }) => JSON.stringify(entry)).at(-1)}`);
  };

  /** Presses a button until something comes of it. */
  const press = async <Result>(work: () => Promise<Result | undefined>): Promise<Result> => {
    // Any falsy result, such as undefined or 0, counts as a failed press and is tried again, three
    // times in all. An empty list is truthy and ends the loop, and an error thrown by the work
    // isn't caught.
    for (let presses = 0; presses < 3; presses++) {
      const result = await work();
      if (result) return result;
    }
    return fail('Nothing comes of it');
  };

  const open = async (account: Account) => {
    dispatch(changeAccountVisibility(account));
    await dispatch(goto('wallet-index', getAccountParams(account)));
  };

  // Looks the account up again by key, since the record passed in may be older than the state's.
  const current = ({ key }: Account) => getState().wallet.accounts.find((known) => known.key === key)!;

  /** Does on the provider's page that was opened last what it asks for, and comes back. */
  const submitPage = async () => {
    // Popping the page uses it up, so `opened` holds just the pages not yet submitted.
    const url = new URL(opened.pop()!);
    // Without a `page` parameter the last part of the path names the page: /pay/login gives
    // 'login'.
    const page = url.searchParams.get('page') ?? url.pathname.split('/').at(-1)!;
    const back = new URL(await world.partner.submit({ fields: { page } }));
    const target = readReturnPath(back.searchParams.get('p')!.replace('/coinmarket-redirect/', ''));
    await dispatch(followReturn(target!));
  };

  const takeOffer = async (
    type: FlowType,
    account: Account,
    exchange: string,
    request: QuoteRequest,
    token?: string,
  ): Promise<TradeData> => {
    const owner = getAccountMark(account);
    await open(account);
    dispatch(saveQuoteRequest(request, owner));
    const composed = { fee: '', feePerByte: '' };
    dispatch(saveComposedTransactionInfo({ owner, token, selectedFee: 'normal', composed }));
    const quotes = await press(() => dispatch(fetchQuotes(type, account, request)));
    const quote = quotes.flat().find((offer) => offer.exchange === exchange);
    return quote && !isQuoteInvalid(type, request, quote)
      ? quote
      : fail(`No offer: ${JSON.stringify(quotes)}`);
  };

  const pay = async (type: 'sell' | 'exchange', account: Account, trade: TradeData) => {
    // A payment of XRP is sent only once a ledger has it.
    const ledgers = setInterval(() => {
      // Covers a payment that never settles after the page has ended, when the finally below isn't
      // reached.
      if (isOver) clearInterval(ledgers);
      else if (account.symbol === 'xrp') void world.mine('xrp');
    }, 200);
    try {
      return await press(async () => {
        // Pressed twice, as a nervous hand does.
        const payOnce = () => dispatch(payTrade({ type, trade, account: current(account) }));
        // Both presses start before either has finished. If both give a result, it was paid twice;
        // if neither does but the state has the trade as paid, another press would pay it again.
        // One result is the good case, and none with nothing paid lets `press` try again.
        const [sent, more] = (await Promise.all([payOnce(), payOnce()])).filter((result) => !!result);
        if (more || (!sent && selectIsPaid(getState(), type, trade))) fail('Paid twice');
        return sent;
      });
    } finally {
      clearInterval(ledgers);
    }
  };

  /** Up to the swap's first transaction. */
  const openSwap = async (account = wallet.account('eth')) => {
    const { address } = account.tokens.find(({ symbol }) => symbol === 'usdt')!;
    const request = { send: 'USDT20', receive: 'DAI', sendStringAmount: '30.5', dex: 'enable' } as const;
    const quote = await takeOffer('exchange', account, 'poolside', request, address);
    const receiveAddress = account.descriptor;
    // Earlier swaps still take what was allowed for them.
    const isTaking = getState().wallet.coinmarket.trades.some(
      (trade) => trade.data.isDex && isWatched(trade),
    );
    // With no swap under way the allowance goes back to 0, so that one left by a finished swap
    // doesn't carry over.
    if (!isTaking) await world.partner.allow(receiveAddress, 'USDT20', '0');
    const confirm = (changes: TradeData) => press(() => dispatch(confirmTrade(account, changes)));
    return { account, confirm, order: await confirm({ ...quote, receiveAddress }) };
  };

  /** Goes on with an order that couldn't be paid when it was made. */
  const payLater = async (type: 'sell' | 'exchange', account: Account, key: string) => {
    // vi.waitFor runs this again after each throw, so it polls until the order has left CREATING.
    await vi.waitFor(async () => {
      await dispatch(watchTrade(key, 0));
      if (selectTrade(getState(), key)?.data.status === 'CREATING') throw new Error('Not ready');
    });
    dispatch(saveComposedTransactionInfo({}));
    // resumeOrder shows its success in the state: as long as there is no open order of this type,
    // the button is pressed again.
    const order = await press(async () => {
      await dispatch(resumeOrder(account, selectTrade(getState(), key)!));
      return selectOpenOrder(getState(), type);
    });
    return pay(type, account, order.data);
  };

  /** Each leads up to the payment, and gives the trade's key. */
  const roads = {
    // Bitcoin is sent for ether and any other coin for bitcoin, so sender and receiver are on
    // different chains. An order already in CONFIRM is paid at once; one in another status is kept
    // and paid through payLater.
    async exchange(account = wallet.account('xrp')) {
      const request = {
        send: account.symbol.toUpperCase(),
        receive: account.symbol === 'btc' ? 'ETH' : 'BTC',
        sendStringAmount: { btc: '0.00213457', eth: '0.0712345678' }[account.symbol as string] ?? '61.234567',
        dex: 'enable',
      } as const;
      const quote = await takeOffer('exchange', account, 'driftline', request);
      const receiver = wallet.account(account.symbol === 'btc' ? 'eth' : 'btc');
      const receiveAddress = getUnusedAddressFromAccount(receiver).address;
      const order = await press(() => dispatch(confirmTrade(account, { ...quote, receiveAddress })));
      if (order.status === 'CONFIRM') return (await pay('exchange', account, order)).orderId!;
      return (await payLater('exchange', account, dispatch(keepOrder(account, order)))).orderId!;
    },
    async swap(payer = wallet.account('eth')) {
      const { account, confirm, order } = await openSwap(payer);
      let trade = order;
      if (trade.status === 'APPROVAL_REQ') trade = await confirm({ ...trade, approvalType: 'INFINITE' });
      // Each round moves the approval on: APPROVAL_REQ is paid, a block is mined, and a changed
      // status is confirmed with the trade. If watchApproval still gives the old status, the next
      // round mines again without confirming. The swap itself is paid once the status no longer
      // starts with APPROVAL_.
      while (trade.status?.startsWith('APPROVAL_')) {
        if (trade.status === 'APPROVAL_REQ') trade = await pay('exchange', account, trade);
        await world.mine('eth');
        const { approvalSendTxHash: txid } = trade;
        await wallet.until(() =>
          wallet.transactions('eth').some((known) => known.txid === txid && known.blockHeight! > 0),
        );
        const { status } = await dispatch(watchApproval(account, trade, 0));
        // approvalType is cleared so that the INFINITE from the first confirmation isn't sent
        // again.
        if (status && status !== trade.status)
          trade = await confirm({ ...trade, status, approvalType: undefined });
      }
      return (await pay('exchange', account, trade)).orderId!;
    },
    async sell(account = wallet.account('btc')) {
      const request = {
        amountInCrypto: true,
        cryptoCurrency: account.symbol.toUpperCase(),
        fiatCurrency: 'USD',
        cryptoStringAmount: account.symbol === 'btc' ? '0.00213457' : '0.0712345678',
      };
      const quote = await takeOffer('sell', account, 'larkpay', request);
      const bankAccount = quote.bankAccounts?.find(({ verified }) => verified);
      const sale = await press(() => dispatch(requestSellTrade(account, request, { ...quote, bankAccount })));
      return (await pay('sell', account, sale)).orderId!;
    },
    async buy(account = wallet.account('btc')) {
      const request = {
        wantCrypto: false,
        fiatCurrency: 'USD',
        receiveCurrency: account.symbol.toUpperCase(),
        fiatStringAmount: '120',
      };
      const count = () => getState().wallet.coinmarket.trades.length;
      // Counted once, before any page is submitted. If the first page is a login, the count stays
      // the same, undefined is returned and `press` starts over with new offers; once a submitted
      // page has added a trade, its key is returned.
      const before = count();
      // Each login leads back to new offers.
      return press(async () => {
        const quote = await takeOffer('buy', account, 'mintgate', request);
        const addressVerified = getUnusedAddressFromAccount(current(account)).address!;
        dispatch({ type: '@coinmarket-buy/verify_address', addressVerified });
        await press(async () => {
          await dispatch(goToPayment(account, quote, addressVerified));
          // 0 means that no page was opened, and presses again.
          return opened.length;
        });
        await submitPage();
        return count() > before ? getState().wallet.coinmarket.trades.at(-1)!.key : undefined;
      });
    },
    // The random number keeps default purchases apart from each other, while repeated presses of
    // one purchase send the same data.
    async spend(account = wallet.account('btc'), data = `Books ${Math.random()}`) {
      await open(account);
      const provider = { name: 'giftgrove', voucherSiteOrigin: SHOP };
      const stop = dispatch(listenToCheckouts({ account, provider }));
      const before = getState().wallet.coinmarket.trades.length;
      try {
        return await press(async () => {
          await checkOut(data);
          const { trades } = getState().wallet.coinmarket;
          return trades.length > before ? trades.at(-1)!.key : undefined;
        });
      } finally {
        stop();
      }
    },
  };

  /** Takes up a trade from the history, as far as the user has to do something about it. */
  const takeUp = async ({ tradeType, key, txid, fee }: CoinmarketTrade, account: Account) => {
    await open(account);
    await dispatch(watchTrade(key, 0));
    // Read after watchTrade, so the status is the refreshed one, while `txid` and `fee` come from
    // the record passed in.
    const { data } = selectTrade(getState(), key)!;
    if (tradeType === 'buy' && data.status === 'SUBMITTED') {
      await dispatch(openPaymentGateway(account, selectTrade(getState(), key)!));
      await submitPage();
    } else if ((tradeType === 'sell' || tradeType === 'exchange') && fee && !txid) {
      if (!isFinalStatus(tradeType, data.status)) await payLater(tradeType, account, key);
    }
  };

  return {
    ...wallet,
    surroundings,
    // Comes after the spread to replace the wallet's own `end`, which it still calls.
    end: () => {
      isOver = true;
      wallet.end();
    },
    submitPage,
    takeOffer,
    openSwap,
    pay,
    roads,
    takeUp,
    /** Finds blocks and watches, until the partner calls the trade a success. */
    finish: (key: string) =>
      vi.waitFor(
        async () => {
          await Promise.all((['btc', 'eth', 'xrp'] as const).map((coin) => world.mine(coin)));
          await dispatch(watchTrade(key, 0));
          const order = (await world.partner.orders()).find(({ id }) => id === key);
          // The throw makes vi.waitFor try again; at the time limit this message tells the status
          // the order was stuck in.
          if (order?.status !== 'SUCCESS') throw new Error(`${order?.kind} ${key} is in ${order?.status}`);
          return order;
        },
        { timeout: 20_000 },
      ),
  };
};

/**
 * Options are spread last, so passing `services` replaces the desktop too and has to bring one for
 * checkouts to be heard. The wallet keeps the merged options, so a page reopened from it gets the
 * same surroundings.
 */
export const startTrader = async (options?: Parameters<typeof startWallet>[0]) => {
  const surroundings = createSurroundings();
  const wallet = await startWallet({
    scene: 'usual',
    networks: ['btc', 'eth', 'xrp'],
    services: { desktop: surroundings.desktop },
    ...options,
  });
  return createTrader(wallet, surroundings);
};
