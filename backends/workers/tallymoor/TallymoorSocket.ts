/*
 * Speaks the indexer's request and notification protocol over one WebSocket. A call goes out
 * through send under an id of its own, and onFrame settles the waiting promise when a frame with
 * that id comes back. A subscription keeps the id of the request that made it, so onFrame has to
 * tell its answer from its notifications, which go to the listeners by type. The list of
 * subscriptions is shared by #subscribe, #unsubscribe and onFrame, and an entry must be in it
 * before its request is sent.
 */
import { CustomError } from '../../CustomError.ts';
import { need, readRecord } from '../../fields.ts';
import type {
  AccountInfoRequest,
  BalanceHistoryEntry,
  BalanceHistoryRequest,
  FeeEstimate,
  FeeRequest,
  FiatTicker,
} from '../../messages.ts';
import type {
  ServerInfo,
  TallymoorAccount,
  TallymoorServerInfo,
  TallymoorTransaction,
  TallymoorUtxo,
} from '../../records.ts';
import { transformServerInfo } from '../../tallymoor/transformServerInfo.ts';
import { ServerSocket } from '../ServerSocket.ts';
import { getWebsocketUrl } from './getWebsocketUrl.ts';

interface Notifications {
  notification: (data: { address: string; tx?: TallymoorTransaction }) => void;
  block: (data: { height: number; hash: string }) => void;
  fiatRates: (data: { rates: Record<string, number> }) => void;
}

interface Subscription {
  /** The id of the request that asked for it, which all its notifications carry. */
  id: number;
  type: keyof Notifications;
}

/** Of what comes under a subscription's id: its answer tells whether there is one, or what is wrong. */
const isNotification = (data: unknown): boolean => {
  // { height: 7, hash: 'early' } counts as a notification, while { subscribed: true } and { error:
  // { message: 'no' } } don't and go to the waiting request.
  const fields = readRecord(data);
  return (
    !!fields && ['height', 'address', 'rates'].some((name) => name in fields) && !('subscribed' in fields)
  );
};

/** One connection to one indexer. */
export class TallymoorSocket extends ServerSocket<Notifications> {
  protected readonly pingTimeout = 50_000;
  subscriptions: Subscription[] = [];

  /** What the server told about itself while it was connected. */
  info!: Omit<ServerInfo, 'url'>;

  protected getAddress = getWebsocketUrl;

  protected isSubscribed(): boolean {
    return this.subscriptions.length > 0;
  }

  protected async ping(): Promise<void> {
    try {
      await this.getBlockHash(0);
    } catch {
      // An error reply is a sign of life too; without any reply the connection ends by itself.
    }
  }

  override async connect(): Promise<void> {
    await super.connect();
    // Asked for before connect resolves, so whoever waited for the connection can read info at
    // once. If this request fails, connect fails with it.
    this.info = await this.getServerInfo();
  }

  send<T>(method: string, params: object = {}): Promise<T> {
    this.touch();
    // The id goes out as a string, and onFrame compares strings. T is only asserted here: whoever
    // reads the answer has to check its shape.
    return this.request((id) => ({ id: String(id), method, params }));
  }

  protected onFrame({ id, data }: { id?: string; data?: unknown }): void {
    this.touch();
    const subscription = this.subscriptions.find((entry) => String(entry.id) === id);
    // The first notification may overtake the answer.
    const request = subscription && isNotification(data) ? undefined : this.take(id);
    if (request) {
      const error = (data as { error?: { message?: string } } | undefined)?.error;
      if (error) request.reject(new CustomError('websocket_error_message', error.message));
      else request.resolve(data);
      return;
    }
    if (subscription) this.emit(subscription.type, data as never);
  }

  /** The subscription before stays in force until the server has taken the new one. */
  async #subscribe(
    type: Subscription['type'],
    method: string,
    params?: object,
  ): Promise<{ subscribed: boolean }> {
    // messageID is read ahead of send and must be the very id that this request gets, so nothing
    // may be awaited or sent in between. The entry is listed early because a notification may come
    // before the answer.
    const entry = { id: this.messageID, type };
    this.subscriptions.push(entry);
    try {
      const { subscribed } = need(readRecord(await this.send(method, params)));
      // Without "subscribed" no notifications will come. For an empty list of addresses none are needed.
      const isNothing = (params as { addresses?: string[] } | undefined)?.addresses?.length === 0;
      // With addresses [] an answer of false passes as true; with ['a'] it becomes undefined,
      // which need refuses.
      need(subscribed || (isNothing && subscribed === false) || undefined);
      // With ids 4 and 9 of one type, the answer to 9 drops 4, while an entry 12 made in the
      // meantime stays. Should the answer to 4 come last, it leaves 9 alone.
      this.subscriptions = this.subscriptions.filter(
        (other) => other.type !== type || other.id > entry.id || (other === entry && subscribed),
      );
      return { subscribed: !!subscribed };
    } catch (error) {
      // Only the failed entry goes, so an older one of the same type still passes on its
      // notifications.
      this.subscriptions = this.subscriptions.filter((other) => other !== entry);
      throw error;
    }
  }

  async #unsubscribe(type: Subscription['type'], method: string): Promise<{ subscribed: boolean }> {
    const remaining = this.subscriptions.filter((entry) => entry.type !== type);
    if (remaining.length === this.subscriptions.length) return { subscribed: false };
    // Dropped before the server is asked: notifications that arrive during the wait find no entry,
    // and a failed request doesn't bring the entry back.
    this.subscriptions = remaining;
    need(readRecord(await this.send(method)));
    return { subscribed: false };
  }

  getServerInfo = async () => transformServerInfo(await this.send<TallymoorServerInfo>('getInfo'));
  getBlockHash = (height: number) => this.send<{ hash: string }>('getBlockHash', { height });
  getAccountInfo = (request: AccountInfoRequest) => this.send<TallymoorAccount>('getAccountInfo', request);
  getAccountUtxo = (descriptor: string) => this.send<TallymoorUtxo[]>('getAccountUtxo', { descriptor });
  getTransaction = (txid: string) => this.send<TallymoorTransaction>('getTransaction', { txid });
  pushTransaction = (hex: string) => this.send<{ result: string }>('sendTransaction', { hex });
  estimateFee = (request: FeeRequest) => this.send<FeeEstimate[]>('estimateFee', request);
  getCurrentFiatRates = (request: { currencies?: string[] }) =>
    this.send<FiatTicker>('getCurrentFiatRates', request);
  getAccountBalanceHistory = (request: BalanceHistoryRequest) =>
    this.send<BalanceHistoryEntry[]>('getBalanceHistory', request);
  getFiatRatesForTimestamps = (request: { timestamps: number[] }) =>
    this.send<{ tickers: FiatTicker[] }>('getFiatRatesForTimestamps', request);
  getFiatRatesTickersList = (request: { timestamp?: number }) =>
    this.send<{ ts: number; available_currencies: string[] }>('getFiatRatesTickersList', request);

  subscribeAddresses = (addresses: string[]) =>
    this.#subscribe('notification', 'subscribeAddresses', { addresses });
  unsubscribeAddresses = () => this.#unsubscribe('notification', 'unsubscribeAddresses');
  subscribeBlock = () => this.#subscribe('block', 'subscribeNewBlock');
  unsubscribeBlock = () => this.#unsubscribe('block', 'unsubscribeNewBlock');
  subscribeFiatRates = (currency?: string) =>
    this.#subscribe('fiatRates', 'subscribeFiatRates', { currency });
  unsubscribeFiatRates = () => this.#unsubscribe('fiatRates', 'unsubscribeFiatRates');
}
