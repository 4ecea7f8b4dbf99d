/*
 * Turns each call of the page into a numbered message to a worker, and settles the call's promise
 * when the answer with the same number comes back. The first request starts the worker, and later
 * ones share it. What the worker sends unasked carries the id UNSOLICITED and becomes an event
 * instead. An error in the worker or a call of dispose rejects whatever is still waiting.
 */
import { EventEmitter } from 'eventemitter3';
import { CustomError } from './CustomError.ts';
import { create, type Deferred } from './Deferred.ts';
import {
  type AccountInfoRequest,
  type BalanceHistoryEntry,
  type BalanceHistoryRequest,
  type BlockNotification,
  type FeeEstimate,
  type FeeRequest,
  type FiatRatesNotification,
  type FiatTicker,
  type LinkSettings,
  MESSAGES,
  RESPONSES,
  type SubscribeRequest,
  type TransactionNotification,
  UNSOLICITED,
  type UnsubscribeRequest,
  type WorkerMessage,
} from './messages.ts';
import type { AccountInfo, ServerInfo, Utxo } from './records.ts';
import { runtimeError, startWorker, terminate, type WorkerStart } from './startWorker.ts';

interface VeskarEvents {
  connected: () => void;
  /** @param wasLost the line broke; otherwise it was closed on purpose, or for lack of use */
  disconnected: (wasLost: boolean) => void;
  block: (block: BlockNotification) => void;
  notification: (notification: TransactionNotification) => void;
  fiatRates: (rates: FiatRatesNotification) => void;
}

/** The page's side of one coin's backend: starts its worker, asks it, and reports what it notices. */
export class Veskar extends EventEmitter<VeskarEvents> {
  readonly settings: LinkSettings;
  /**
   * Counts up from 0, so no request gets the -1 of UNSOLICITED. It goes on after dispose, so a new
   * worker's answers can't be mixed up with older requests.
   */
  messageId = 0;
  /**
   * Requests posted and not yet settled.
   */
  deferred: Deferred<unknown>[] = [];
  /**
   * Set only once a start has succeeded; until then #start holds what is under way.
   */
  worker?: Worker;
  #start?: WorkerStart;

  constructor(settings: LinkSettings) {
    super();
    // Kept as the same object, so a change made to it later counts at the next start.
    this.settings = settings;
  }

  async getWorker(): Promise<Worker> {
    if (this.worker) return this.worker;
    // Callers that come while a start is under way share it, else each would get a worker of its
    // own.
    if (!this.#start) {
      const start = startWorker(this.settings);
      this.#start = start;
      start.promise
        .then(
          (worker) => {
            // This runs before any caller that awaits the same promise goes on, so the handlers
            // are in place before the first message is posted.
            worker.onmessage = (event) => this.#onMessage(event);
            // Such an event names no request, so all that are pending fail. The worker itself is
            // kept.
            worker.onerror = (event) => this.#failAll(runtimeError(event));
            this.worker = worker;
          },
          () => {
            // Whoever waits for the worker gets the error.
          },
        )
        .finally(() => {
          // After a dispose another start may have taken the place, and the end of the old one
          // must not clear it. A failed start is cleared too, so the next request tries again.
          if (this.#start === start) this.#start = undefined;
        });
    }
    return this.#start.promise;
  }

  #failAll(error: CustomError): void {
    const pending = this.deferred;
    // Emptied first: an answer that still comes in finds no request and is dropped.
    this.deferred = [];
    for (const { reject } of pending) reject(error);
  }

  #onMessage({ data }: MessageEvent<WorkerMessage | undefined>): void {
    if (!data) return;
    const { id, type, payload } = data;
    if (id === UNSOLICITED) {
      this.#onEvent(type, payload);
      return;
    }
    // Answers are matched by id, so they may come in another order than the questions.
    const request = this.deferred.find((deferred) => deferred.id === id);
    if (!request) return;
    this.deferred = this.deferred.filter((deferred) => deferred !== request);
    if (type === RESPONSES.ERROR) {
      const { code, message } = payload as { code?: string; message?: string };
      request.reject(new CustomError(code, message));
    } else {
      request.resolve(payload);
    }
  }

  #onEvent(type: string, payload: unknown): void {
    if (type === RESPONSES.CONNECTED) this.emit('connected');
    else if (type === RESPONSES.DISCONNECTED)
      this.emit('disconnected', (payload as { wasLost: boolean }).wasLost);
    else if (type === RESPONSES.NOTIFICATION) {
      // The cast names only 'block' to please the types. At run time the name in the message picks
      // the event, so 'notification' and 'fiatRates' pass here as well.
      const notification = payload as { type: 'block'; payload: BlockNotification };
      this.emit(notification.type, notification.payload);
    }
  }

  async sendMessage<T>(message: { type: string; payload?: unknown }): Promise<T> {
    // A running one is asked at once: if it ends in this very moment, the request has to end with it.
    const worker = this.worker ?? (await this.getWorker());
    // Numbered only after the wait for the worker, with no pause before posting, so ids follow the
    // order in which messages are posted.
    const request = create<T>(this.messageId++);
    // Listed before it is posted, for an answer can only be matched to a listed request.
    this.deferred.push(request as Deferred<unknown>);
    worker.postMessage({ id: request.id, ...message });
    return request.promise;
  }

  connect(): Promise<true> {
    return this.sendMessage({ type: MESSAGES.CONNECT });
  }

  getInfo(): Promise<ServerInfo> {
    return this.sendMessage({ type: MESSAGES.GET_INFO });
  }

  getBlockHash(payload: number): Promise<string> {
    return this.sendMessage({ type: MESSAGES.GET_BLOCK_HASH, payload });
  }

  getAccountInfo(payload: AccountInfoRequest): Promise<AccountInfo> {
    return this.sendMessage({ type: MESSAGES.GET_ACCOUNT_INFO, payload });
  }

  getAccountUtxo(payload: string): Promise<Utxo[]> {
    return this.sendMessage({ type: MESSAGES.GET_ACCOUNT_UTXO, payload });
  }

  getTransaction(payload: string): Promise<{ type: string; tx: unknown }> {
    return this.sendMessage({ type: MESSAGES.GET_TRANSACTION, payload });
  }

  getAccountBalanceHistory(payload: BalanceHistoryRequest): Promise<BalanceHistoryEntry[]> {
    return this.sendMessage({ type: MESSAGES.GET_ACCOUNT_BALANCE_HISTORY, payload });
  }

  getCurrentFiatRates(payload: { currencies?: string[] }): Promise<FiatTicker> {
    return this.sendMessage({ type: MESSAGES.GET_CURRENT_FIAT_RATES, payload });
  }

  getFiatRatesForTimestamps(payload: { timestamps: number[] }): Promise<{ tickers: FiatTicker[] }> {
    return this.sendMessage({ type: MESSAGES.GET_FIAT_RATES_FOR_TIMESTAMPS, payload });
  }

  getFiatRatesTickersList(payload: {
    timestamp?: number;
  }): Promise<{ ts: number; availableCurrencies: string[] }> {
    return this.sendMessage({ type: MESSAGES.GET_FIAT_RATES_TICKERS_LIST, payload });
  }

  estimateFee(payload: FeeRequest): Promise<FeeEstimate[]> {
    return this.sendMessage({ type: MESSAGES.ESTIMATE_FEE, payload });
  }

  /**
   * The promise only tells how the request went; what is subscribed to arrives later as events.
   */
  subscribe(payload: SubscribeRequest): Promise<{ subscribed: boolean }> {
    return this.sendMessage({ type: MESSAGES.SUBSCRIBE, payload });
  }

  unsubscribe(payload: UnsubscribeRequest): Promise<{ subscribed: boolean }> {
    return this.sendMessage({ type: MESSAGES.UNSUBSCRIBE, payload });
  }

  pushTransaction(payload: string): Promise<string> {
    return this.sendMessage({ type: MESSAGES.PUSH_TRANSACTION, payload });
  }

  async disconnect(): Promise<true> {
    // Without a worker there is no line to close, and asking would start one just for that. A
    // start under way is waited for. The worker lives on afterwards; dispose ends it.
    if (!this.worker && !this.#start) return true;
    return this.sendMessage({ type: MESSAGES.DISCONNECT });
  }

  /** Ends the worker. What was still asked of it fails with the reason; a later request starts another one. */
  dispose(reason = 'The backend was closed'): void {
    // Listeners go as well, so whoever uses this object again has to add them anew.
    this.removeAllListeners();
    const error = new CustomError('worker_runtime', reason);
    this.#start?.abandon(error);
    this.#start = undefined;
    if (this.worker) terminate(this.worker);
    this.worker = undefined;
    this.#failAll(error);
  }
}
