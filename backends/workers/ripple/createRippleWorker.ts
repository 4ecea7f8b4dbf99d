/*
 * Answers the requests made to the XRP Ledger's worker over the socket that the connector hands
 * out, and turns the server's streams into notifications. A table maps message types to handlers;
 * each gets the socket, asks the server where it has to, and shapes the reply. The watched
 * addresses and the subscriptions live in the shared common object, where the stream callbacks
 * look them up for each message. The reserve is shared as well: ledger messages and info requests
 * write it, account requests read it.
 */
import { CustomError } from '../../CustomError.ts';
import { decimal } from '../../decimal.ts';
import { need, readAmount, readHeight, readId, readRecord, readText } from '../../fields.ts';
import {
  type AccountInfoRequest,
  type FeeRequest,
  MESSAGES,
  RESPONSES,
  type SubscribeRequest,
  type UnsubscribeRequest,
  type WorkerMessage,
} from '../../messages.ts';
import { transformServerInfo } from '../../ripple/transformServerInfo.ts';
import { transformTransaction } from '../../ripple/transformTransaction.ts';
import { Connector } from '../Connector.ts';
import { register } from '../register.ts';
import { requireTxid } from '../requireTxid.ts';
import { type Handler, serveRequests } from '../serveRequests.ts';
import type { WorkerCommon } from '../WorkerCommon.ts';
import { getAccountInfo } from './getAccountInfo.ts';
import { LedgerSocket, type Reserve, type StreamedTransaction, toDrops } from './LedgerSocket.ts';

/**
 * In drops, and itself still allowed: 2000 is passed on as it is, 2001 becomes the usual 12.
 */
const HIGHEST_FEE = 2000;
const USUAL_FEE = '12';

/** A queued payment goes out with a later ledger: called a failure, it would be paid twice. */
const ACCEPTED = ['tesSUCCESS', 'terQUEUED'];

/** The program of the XRP Ledger's worker. */
export const createRippleWorker = (common: WorkerCommon): ((message?: WorkerMessage) => void) => {
  // In drops, and used until a ledger or an info request brings newer ones. It is changed in place
  // and never replaced, because getAccountInfo holds this very object while it waits for a reply.
  const reserve: Reserve = { BASE: '10000000', OWNER: '2000000' };
  /** The last ones stay for what is no number of drops. */
  const setReserve = (base: string, owner: string) =>
    Object.assign(reserve, {
      BASE: readAmount(base) ?? reserve.BASE,
      OWNER: readAmount(owner) ?? reserve.OWNER,
    });
  const notify = (type: string, payload: object) => common.report(RESPONSES.NOTIFICATION, { type, payload });

  // Reports a payment to each of its two sides that is watched, as seen from that side; other
  // kinds of transaction are dropped.
  const onTransaction = ({ transaction, meta, engine_result, ledger_index }: StreamedTransaction) => {
    if (transaction?.TransactionType !== 'Payment') return;
    // The transaction's own ledger_index wins over that of the message. Where metadata is still
    // lacking, the engine's result stands in for it.
    const tx = { ledger_index, ...transaction, meta: meta ?? { TransactionResult: engine_result } };
    const watched = new Set(common.getAddresses());
    for (const address of [tx.Account, tx.Destination!]) {
      const seen = watched.has(address) && transformTransaction(address, tx);
      if (seen) notify('notification', { descriptor: address, tx: seen });
    }
  };

  const connector = new Connector<LedgerSocket>(
    common,
    (url, { timeout, pingTimeout, keepAlive }, onEnd) => {
      const socket = new LedgerSocket({ url, timeout, pingTimeout, keepAlive }, onEnd);
      socket.isWanted = () => common.hasSubscriptions();
      // The reserves are taken from the message even when nobody has subscribed to blocks. The
      // socket is touched only after that check, or ledgers that nobody asked for would put off
      // the keep-alive again and again.
      socket.on('ledger', ({ ledger_index, ledger_hash, reserve_base, reserve_inc }) => {
        setReserve(String(reserve_base), String(reserve_inc));
        const [blockHeight, blockHash] = [readHeight(ledger_index), readId(ledger_hash)];
        if (!common.getSubscription('ledger') || blockHeight === undefined || !blockHash) return;
        socket.touch();
        notify('block', { blockHeight, blockHash });
      });
      socket.on('transaction', (message) => {
        socket.touch();
        if (common.getSubscription('transaction')) onTransaction(message);
      });
      return socket;
    },
    () => {
      // The accounts stay known: they are watched again with the next subscription.
      common.removeAddresses(common.getAddresses());
      common.clearSubscriptions();
    },
  );

  // Tells of addresses only: when a block subscription ends, the answer is still true while an
  // address is watched.
  const isWatching = () => ({ subscribed: common.getAddresses().length > 0 });

  /** Asks for the addresses that are new; those that the server doesn't take aren't watched. */
  const watch = async (request: Parameters<typeof register>[1]) => {
    const socket = await connector.get();
    // Taken after the wait for the connection, and nothing is awaited until the new addresses are
    // found. Otherwise another request could slip in, and its addresses would count as new here.
    const before = new Set(common.getAddresses());
    const forget = register(common, request);
    const added = common.getAddresses().filter((address) => !before.has(address));
    if (added.length > 0) {
      try {
        await socket.watch(added);
      } catch (error) {
        forget();
        // forget() spares accounts that were known before. Addresses that came back with them in
        // this call have to go too, or the next attempt would find them listed and not ask the
        // server.
        common.removeAddresses(added);
        throw error;
      }
      common.addSubscription('transaction');
    }
    return isWatching();
  };

  const unwatch = async (removed: string[]) => {
    const socket = await connector.get();
    // The callers have removed the addresses already, so an empty list means that the last one is
    // gone.
    if (common.getAddresses().length === 0) common.removeSubscription('transaction');
    // The server takes an empty list for a mistake.
    if (removed.length > 0) await socket.unwatch(removed);
    return isWatching();
  };

  const subscribe = async (request: SubscribeRequest) => {
    switch (request.type) {
      case 'accounts':
      case 'addresses':
        return watch(request);
      case 'block':
        // The connection hears of each ledger anyway.
        await connector.get();
        // Noted only once there is a connection: if none can be had, the request fails and leaves
        // no subscription behind.
        common.addSubscription('ledger');
        return { subscribed: true };
      default:
        throw new CustomError('invalid_param', '+type');
    }
  };

  const unsubscribe = async (request: UnsubscribeRequest) => {
    const before = common.getAddresses();
    switch (request.type) {
      case 'accounts': {
        common.removeAccounts(request.accounts ?? common.getAccounts());
        // An address may stay because it was also asked for on its own. Comparing before and after
        // finds those that really went, and only they are given up at the server.
        const remaining = new Set(common.getAddresses());
        return unwatch(before.filter((address) => !remaining.has(address)));
      }
      case 'addresses':
        // No list means everything, so the accounts go as well.
        if (!request.addresses) common.removeAccounts(common.getAccounts());
        common.removeAddresses(request.addresses ?? before);
        return unwatch(request.addresses ?? before);
      case 'block':
        // Nothing is sent: the socket keeps the ledger stream, which the reserves depend on.
        common.removeSubscription('ledger');
        return isWatching();
      default:
        return isWatching();
    }
  };

  /** Wraps what counts as use of the connection: the next keep-alive is due a full time after its end. */
  const touching =
    <P, R>(answer: (payload: P) => Promise<R>) =>
    async (payload: P): Promise<R> => {
      try {
        return await answer(payload);
      } finally {
        connector.current?.touch();
      }
    };

  const handlers: Record<string, Handler> = {
    [MESSAGES.GET_INFO]: {
      type: RESPONSES.GET_INFO,
      answer: touching(async () => {
        // Read before get(), which may open a connection. A new socket has asked for its info
        // while connecting, so only one that was open already is asked again.
        const { current } = connector;
        const socket = current ?? (await connector.get());
        const info = current ? await current.getServerInfo() : socket.info;
        const { reserveBaseXRP, reserveIncrementXRP } = info.validatedLedger;
        setReserve(toDrops(reserveBaseXRP), toDrops(reserveIncrementXRP));
        return { url: socket.options.url, ...transformServerInfo(info) };
      }),
    },
    [MESSAGES.GET_ACCOUNT_INFO]: {
      type: RESPONSES.GET_ACCOUNT_INFO,
      answer: async (request: AccountInfoRequest) => getAccountInfo(await connector.get(), reserve, request),
    },
    [MESSAGES.GET_TRANSACTION]: {
      type: RESPONSES.GET_TRANSACTION,
      answer: touching(async (txid: string) => ({
        type: 'ripple',
        tx: need(readRecord(await (await connector.get()).getTransaction(txid))),
      })),
    },
    [MESSAGES.ESTIMATE_FEE]: {
      type: RESPONSES.ESTIMATE_FEE,
      answer: touching(async (request?: FeeRequest) => {
        const fee = await (await connector.get()).getFee();
        // A server under attack asks for more than anybody should pay.
        const feePerUnit = decimal(fee).gt(HIGHEST_FEE) ? USUAL_FEE : fee;
        // One entry with the same fee for each block target: [1, 2] gives two, and a request
        // without a list gives one.
        return (Array.isArray(request?.blocks) ? request.blocks : [0]).map(() => ({ feePerUnit }));
      }),
    },
    [MESSAGES.PUSH_TRANSACTION]: {
      type: RESPONSES.PUSH_TRANSACTION,
      answer: touching(async (hex: string) => {
        const answer = readRecord(await (await connector.get()).submit(hex.toUpperCase()));
        const result = answer?.engine_result;
        // Nobody knows what became of it.
        if (typeof result !== 'string') return requireTxid(undefined);
        // An accepted payment without a hash in the reply ends as unconfirmed, not as refused.
        if (ACCEPTED.includes(result)) return requireTxid(readRecord(answer?.tx_json)?.hash);
        const message = readText(answer?.engine_result_message);
        // A payment that the server keeps has a code of its own, since it may still go out.
        throw answer?.kept ? new CustomError('transaction_kept', message) : new Error(message);
      }),
    },
    [MESSAGES.SUBSCRIBE]: { type: RESPONSES.SUBSCRIBE, answer: touching(subscribe) },
    [MESSAGES.UNSUBSCRIBE]: { type: RESPONSES.UNSUBSCRIBE, answer: touching(unsubscribe) },
  };

  return serveRequests(common, connector, handlers);
};
