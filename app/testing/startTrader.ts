import { vi } from 'vitest';
import { goto } from '../actions/router/goto.ts';
import { goToPayment } from '../actions/trade/buyActions.ts';
import { confirmTrade, watchApproval } from '../actions/trade/exchangeActions.ts';
import { keepOrder, resumeOrder } from '../actions/trade/openOrders.ts';
import { payTrade } from '../actions/trade/payTrade.ts';
import { fetchQuotes, saveQuoteRequest } from '../actions/trade/quoteActions.ts';
import { requestSellTrade } from '../actions/trade/requestSellTrade.ts';
import { listenToCheckouts } from '../actions/trade/spendActions.ts';
import { saveComposedTransactionInfo } from '../actions/trade/tradeActions.ts';
import { watchTrade } from '../actions/trade/watchTrade.ts';
import type { DesktopApi, DesktopEvents } from '../services/DesktopApi.ts';
import type { Account } from '../state/wallet/Account.ts';
import type { FlowType } from '../state/wallet/CoinmarketState.ts';
import type { QuoteRequest, TradeData } from '../state/wallet/partnerRecords.ts';
import type { NetworkSymbol } from '../tables/NETWORKS.ts';
import { getAccountMark } from '../utils/trade/getAccountMark.ts';
import { isQuoteInvalid } from '../utils/trade/quotes.ts';
import { getAccountParams, getUnusedAddressFromAccount } from '../utils/trade/tradeAssets.ts';
import { selectOpenOrder, selectTrade } from '../utils/trade/tradeSelectors.ts';
import { startWallet } from './startWallet.ts';

const SHOP = 'https://shop.voucher.example';

/** Somebody who trades without the screens. Each road leads up to the payment, and gives the trade's key. */
export const startTrader = async () => {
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

  const wallet = await startWallet({
    scene: 'usual',
    networks: ['btc', 'eth', 'xrp'],
    services: { desktop },
  });
  const { dispatch, getState, world } = wallet;
  // The user sends whatever is up for review.
  wallet.subscribe(() => {
    const { modal } = getState();
    if (modal.context === '@modal/context-user' && modal.payload.type === 'review-transaction') {
      modal.payload.decision.resolve(true);
    }
  });
  await wallet.discover();

  /** Does on the provider's page that was opened last what it asks for. */
  const submitPage = () => {
    const url = new URL(opened.pop()!);
    return world.partner.submit({
      fields: { page: url.searchParams.get('page') ?? url.pathname.split('/').at(-1)! },
    });
  };

  const takeOffer = async (
    type: FlowType,
    symbol: NetworkSymbol,
    exchange: string,
    request: QuoteRequest,
    token?: string,
  ): Promise<[Account, TradeData]> => {
    const account = wallet.account(symbol);
    const owner = getAccountMark(account);
    await dispatch(goto('wallet-index', getAccountParams(account)));
    dispatch(saveQuoteRequest(request, owner));
    const composed = { fee: '', feePerByte: '' };
    dispatch(saveComposedTransactionInfo({ owner, token, selectedFee: 'normal', composed }));
    const quotes = (await dispatch(fetchQuotes(type, account, request)))?.flat() ?? [];
    const quote = quotes.find((offer) => offer.exchange === exchange);
    if (!quote || isQuoteInvalid(type, request, quote))
      throw new Error(`No offer: ${JSON.stringify(quotes)}`);
    return [account, quote];
  };

  const pay = async (type: 'sell' | 'exchange', account: Account, trade?: TradeData) => {
    // A payment of XRP is sent only once a ledger has it.
    const ledgers = account.symbol === 'xrp' ? setInterval(() => world.mine('xrp'), 200) : undefined;
    // Pressed twice, as a nervous hand does.
    const payOnce = () => trade && dispatch(payTrade({ type, trade, account }));
    const results = await Promise.all([payOnce(), payOnce()]);
    clearInterval(ledgers);
    const [sent, ...more] = results.filter((result) => !!result);
    if (more.length) throw new Error('Paid twice');
    if (!sent) throw new Error(`Not paid: ${wallet.toasts.map(({ entry }) => JSON.stringify(entry)).at(-1)}`);
    return sent;
  };

  /** Up to the swap's first transaction. */
  const openSwap = async () => {
    const { address } = wallet.account('eth').tokens.find(({ symbol }) => symbol === 'usdt')!;
    const request = { send: 'USDT20', receive: 'DAI', sendStringAmount: '30.5', dex: 'enable' } as const;
    const [account, quote] = await takeOffer('exchange', 'eth', 'poolside', request, address);
    const receiveAddress = account.descriptor;
    await world.partner.allow(receiveAddress, 'USDT20', '0');
    const confirm = (changes: TradeData) => dispatch(confirmTrade(account, changes));
    return { account, confirm, order: await confirm({ ...quote, receiveAddress }) };
  };

  return {
    ...wallet,
    submitPage,
    openSwap,
    pay,
    roads: {
      async exchange() {
        const request = {
          send: 'XRP',
          receive: 'BTC',
          sendStringAmount: '61.234567',
          dex: 'enable',
        } as const;
        const [account, quote] = await takeOffer('exchange', 'xrp', 'driftline', request);
        const receiveAddress = getUnusedAddressFromAccount(wallet.account('btc')).address;
        let order = await dispatch(confirmTrade(account, { ...quote, receiveAddress }));
        if (order && order.status !== 'CONFIRM') {
          dispatch(keepOrder(account, order));
          const { orderId: key = '' } = order;
          await vi.waitFor(async () => {
            await dispatch(watchTrade(key, 0));
            if (selectTrade(getState(), key)?.data.status !== 'CONFIRM') throw new Error('Not ready');
          });
          dispatch(saveComposedTransactionInfo({}));
          await dispatch(resumeOrder(account, selectTrade(getState(), key)!));
          order = selectOpenOrder(getState(), 'exchange')?.data;
        }
        return (await pay('exchange', account, order)).orderId!;
      },
      async swap() {
        const { account, confirm, order } = await openSwap();
        let trade = order;
        if (trade?.status === 'APPROVAL_REQ') trade = await confirm({ ...trade, approvalType: 'INFINITE' });
        while (trade?.status?.startsWith('APPROVAL_')) {
          if (trade.status === 'APPROVAL_REQ') trade = await pay('exchange', account, trade);
          await world.mine('eth');
          const { approvalSendTxHash: txid } = trade;
          await wallet.until(() =>
            wallet.transactions('eth').some((known) => known.txid === txid && known.blockHeight! > 0),
          );
          const { status } = await dispatch(watchApproval(account, trade, 0));
          if (status && status !== trade.status)
            trade = await confirm({ ...trade, status, approvalType: undefined });
        }
        return (await pay('exchange', account, trade)).orderId!;
      },
      async sell() {
        const request = {
          amountInCrypto: true,
          cryptoCurrency: 'BTC',
          fiatCurrency: 'USD',
          cryptoStringAmount: '0.00213457',
        };
        const [account, quote] = await takeOffer('sell', 'btc', 'larkpay', request);
        const bankAccount = quote.bankAccounts?.find(({ verified }) => verified);
        const sale = await dispatch(requestSellTrade(account, request, { ...quote, bankAccount }));
        return (await pay('sell', account, sale)).orderId!;
      },
      async buy() {
        const request = {
          wantCrypto: false,
          fiatCurrency: 'USD',
          receiveCurrency: 'BTC',
          fiatStringAmount: '120',
        };
        const begin = async () => {
          const [account, quote] = await takeOffer('buy', 'btc', 'mintgate', request);
          const addressVerified = getUnusedAddressFromAccount(account).address!;
          dispatch({ type: '@coinmarket-buy/verify_address', addressVerified });
          await dispatch(goToPayment(account, quote, addressVerified));
          await submitPage();
        };
        const count = () => getState().wallet.coinmarket.trades.length;
        const before = count();
        // Each login leads back to new offers.
        for (let tries = 0; count() === before; tries++) {
          if (tries > 3) throw new Error('The provider wants a login for ever');
          await begin();
        }
        return getState().wallet.coinmarket.trades.at(-1)!.key;
      },
      async spend() {
        const account = wallet.account('btc');
        await dispatch(goto('wallet-index', getAccountParams(account)));
        const provider = { name: 'giftgrove', voucherSiteOrigin: SHOP };
        const stop = dispatch(listenToCheckouts({ account, provider }));
        await hear?.({ origin: SHOP, data: `Books ${Math.random()}` });
        stop();
        return getState().wallet.coinmarket.trades.at(-1)!.key;
      },
    },
    /** Finds blocks and watches, until the partner calls the trade a success. */
    finish: (key: string) =>
      vi.waitFor(
        async () => {
          await Promise.all((['btc', 'eth', 'xrp'] as const).map((coin) => world.mine(coin)));
          await dispatch(watchTrade(key, 0));
          const order = (await world.partner.orders()).find(({ id }) => id === key);
          if (order?.status !== 'SUCCESS') throw new Error(`${order?.kind} ${key} is in ${order?.status}`);
          return order;
        },
        { timeout: 20_000 },
      ),
  };
};
