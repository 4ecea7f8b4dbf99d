/*
 * Maps the page's requests to calls on an indexer's socket and turns the raw answers into the
 * records that the page expects. A request comes in through serveRequests, its handler gets a
 * socket from the connector, and the result or the error goes back under the request's id.
 * Notifications take the other way, from the socket's listeners through notify to the page. What
 * is watched is kept in common, not in the socket, and both subscribe and unsubscribe bring the
 * server in line with it.
 */
import { CustomError } from '../../CustomError.ts';
import { need, needRecords, readAddress, readCount, readHeight, readId, readRecord } from '../../fields.ts';
import {
  type AccountInfoRequest,
  type BalanceHistoryRequest,
  type FeeRequest,
  MESSAGES,
  RESPONSES,
  type SubscribeRequest,
  type UnsubscribeRequest,
  type WorkerMessage,
} from '../../messages.ts';
import { transformAccountUtxo } from '../../tallymoor/transformAccountUtxo.ts';
import { transformFees } from '../../tallymoor/transformFees.ts';
import { transformBalanceHistory, transformRates, transformTicker } from '../../tallymoor/transformRates.ts';
import { transformTransaction } from '../../tallymoor/transformTransaction.ts';
import { Connector } from '../Connector.ts';
import { register } from '../register.ts';
import { requireTxid } from '../requireTxid.ts';
import { type Handler, serveRequests } from '../serveRequests.ts';
import type { WorkerCommon } from '../WorkerCommon.ts';
import { loadAccountInfo } from './loadAccountInfo.ts';
import { TallymoorSocket } from './TallymoorSocket.ts';

const notSubscribed = { subscribed: false };

/** The program of the indexer's worker: answers the page from one indexer of the coin. */
export const createTallymoorWorker = (common: WorkerCommon): ((message?: WorkerMessage) => void) => {
  const notify = (type: string, payload: object) => common.report(RESPONSES.NOTIFICATION, { type, payload });

  const connector = new Connector<TallymoorSocket>(
    common,
    (url, { timeout, pingTimeout, keepAlive }, onEnd) => {
      const socket = new TallymoorSocket({ url, timeout, pingTimeout, keepAlive }, onEnd);
      socket.on('block', (data) => {
        const block = readRecord(data);
        const [blockHeight, blockHash] = [readHeight(block?.height), readId(block?.hash)];
        // Height 0 is valid, hence the comparison with undefined. A block without a readable hash
        // is dropped.
        if (blockHeight !== undefined && blockHash) notify('block', { blockHeight, blockHash });
      });
      socket.on('fiatRates', (data) =>
        notify('fiatRates', { rates: transformRates(readRecord(data)?.rates) }),
      );
      socket.on('notification', (data) => {
        const notification = readRecord(data);
        const address = readAddress(notification?.address);
        if (!address) return;
        const account = common.getAccount(address);
        // A payment to an address of a watched account is told under the account's descriptor, any
        // other under the address itself.
        const descriptor = account?.descriptor ?? address;
        const tx = transformTransaction(descriptor, account?.addresses, notification?.tx);
        if (tx) notify('notification', { descriptor, tx });
      });
      return socket;
    },
    () => {
      // These records belong to one connection. If the 'block' mark outlived its socket, subscribe
      // would answer true without asking the new server, and no blocks would be told.
      common.removeAccounts(common.getAccounts());
      common.removeAddresses(common.getAddresses());
      common.clearSubscriptions();
    },
  );

  /** The server is told the complete list each time. */
  const watchAddresses = async () => {
    const reply = await (await connector.get()).subscribeAddresses(common.getAddresses());
    // Marked only once the server has agreed; a refusal throws before this line.
    common.addSubscription('notification');
    return reply;
  };

  const watchRemaining = async () => {
    // An address that was also subscribed on its own outlasts its account. Then the shorter list
    // is sent, and the reply still says that there is a subscription.
    if (common.getAddresses().length > 0) return watchAddresses();
    common.removeSubscription('notification');
    return (await connector.get()).unsubscribeAddresses();
  };

  const subscribe = async (request: SubscribeRequest) => {
    switch (request.type) {
      case 'accounts':
      case 'addresses': {
        // register hands back its own undo. It has to run after a refusal: watchAddresses sends
        // the complete list, so one bad address left in it would spoil later subscriptions too.
        const forget = register(common, request);
        // Without a connection they stay registered: the next request names them too.
        await connector.get();
        try {
          return await watchAddresses();
        } catch (error) {
          forget();
          throw error;
        }
      }
      case 'block': {
        // A block subscription has no parameters, so a second one needs no request. The mark is
        // set after the reply, which lets a refused subscription be tried again.
        if (common.getSubscription('block')) return { subscribed: true };
        const reply = await (await connector.get()).subscribeBlock();
        common.addSubscription('block');
        return reply;
      }
      case 'fiatRates': {
        // Asked even if there is a subscription already, as the currency may differ from the last
        // one.
        const reply = await (await connector.get()).subscribeFiatRates(request.currency);
        common.addSubscription('fiatRates');
        return reply;
      }
      default:
        throw new CustomError('invalid_param', '+type');
    }
  };

  const unsubscribe = async (request: UnsubscribeRequest) => {
    switch (request.type) {
      case 'accounts':
        common.removeAccounts(request.accounts ?? common.getAccounts());
        return watchRemaining();
      case 'addresses':
        // Without a list nothing stays watched, so the accounts have to go as well as the
        // addresses.
        if (!request.addresses) common.removeAccounts(common.getAccounts());
        common.removeAddresses(request.addresses ?? common.getAddresses());
        return watchRemaining();
      case 'block': {
        if (!common.getSubscription('block')) return notSubscribed;
        // Taken off before the server is asked, so after a failed request the next call answers
        // notSubscribed without a request.
        common.removeSubscription('block');
        return (await connector.get()).unsubscribeBlock();
      }
      case 'fiatRates': {
        if (!common.getSubscription('fiatRates')) return notSubscribed;
        common.removeSubscription('fiatRates');
        return (await connector.get()).unsubscribeFiatRates();
      }
      default:
        throw new CustomError('invalid_param', '+type');
    }
  };

  // No handler keeps a socket from one request to the next; it asks the connector again, so a lost
  // connection doesn't have to be handled here. What a handler throws becomes the error reply in
  // serveRequests.
  const handlers: Record<string, Handler> = {
    [MESSAGES.GET_INFO]: {
      type: RESPONSES.GET_INFO,
      answer: async () => {
        // current is read before get() can change it. A socket that was already open is asked
        // afresh, as its stored info may be old, while a new one has just stored its info in
        // connect.
        const { current } = connector;
        const socket = current ?? (await connector.get());
        return { url: socket.options.url, ...(current ? await current.getServerInfo() : socket.info) };
      },
    },
    [MESSAGES.GET_BLOCK_HASH]: {
      type: RESPONSES.GET_BLOCK_HASH,
      answer: async (height: number) =>
        need(readId(readRecord(await (await connector.get()).getBlockHash(height))?.hash)),
    },
    [MESSAGES.GET_ACCOUNT_INFO]: {
      type: RESPONSES.GET_ACCOUNT_INFO,
      answer: async (request: AccountInfoRequest) => loadAccountInfo(await connector.get(), request),
    },
    [MESSAGES.GET_ACCOUNT_UTXO]: {
      type: RESPONSES.GET_ACCOUNT_UTXO,
      answer: async (descriptor: string) =>
        transformAccountUtxo(await (await connector.get()).getAccountUtxo(descriptor)),
    },
    [MESSAGES.GET_TRANSACTION]: {
      type: RESPONSES.GET_TRANSACTION,
      // The record goes to the page as the server sent it; only its being a record is checked.
      answer: async (txid: string) => ({
        type: 'tallymoor',
        tx: need(readRecord(await (await connector.get()).getTransaction(txid))),
      }),
    },
    [MESSAGES.GET_ACCOUNT_BALANCE_HISTORY]: {
      type: RESPONSES.GET_ACCOUNT_BALANCE_HISTORY,
      answer: async (request: BalanceHistoryRequest) =>
        transformBalanceHistory(await (await connector.get()).getAccountBalanceHistory(request)),
    },
    [MESSAGES.GET_CURRENT_FIAT_RATES]: {
      type: RESPONSES.GET_CURRENT_FIAT_RATES,
      answer: async (request) => transformTicker(await (await connector.get()).getCurrentFiatRates(request)),
    },
    [MESSAGES.GET_FIAT_RATES_FOR_TIMESTAMPS]: {
      type: RESPONSES.GET_FIAT_RATES_FOR_TIMESTAMPS,
      answer: async (request) => {
        const answer = readRecord(await (await connector.get()).getFiatRatesForTimestamps(request));
        return { tickers: needRecords(answer?.tickers).map(transformTicker) };
      },
    },
    [MESSAGES.GET_FIAT_RATES_TICKERS_LIST]: {
      type: RESPONSES.GET_FIAT_RATES_TICKERS_LIST,
      answer: async (request) => {
        const answer = readRecord(await (await connector.get()).getFiatRatesTickersList(request));
        const currencies = answer?.available_currencies;
        // A missing list is an error, but single entries that aren't strings are just left out.
        return {
          ts: readCount(answer?.ts),
          availableCurrencies: need(Array.isArray(currencies) ? currencies : undefined).filter(
            (name) => typeof name === 'string',
          ),
        };
      },
    },
    [MESSAGES.ESTIMATE_FEE]: {
      type: RESPONSES.ESTIMATE_FEE,
      answer: async (request: FeeRequest) =>
        transformFees(await (await connector.get()).estimateFee(request)),
    },
    [MESSAGES.PUSH_TRANSACTION]: {
      type: RESPONSES.PUSH_TRANSACTION,
      // An answer of null reaches requireTxid as undefined instead of ending in a TypeError here.
      answer: async (hex: string) =>
        requireTxid((await (await connector.get()).pushTransaction(hex))?.result),
    },
    [MESSAGES.SUBSCRIBE]: { type: RESPONSES.SUBSCRIBE, answer: subscribe },
    [MESSAGES.UNSUBSCRIBE]: { type: RESPONSES.UNSUBSCRIBE, answer: unsubscribe },
  };

  return serveRequests(common, connector, handlers);
};
