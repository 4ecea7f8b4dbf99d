import {
  type AccountInfo,
  type AccountInfoRequest,
  type BalanceHistoryRequest,
  type FeeRequest,
  RippleWorker,
  type ServerInfo,
  type SubscriptionAccount,
  TallymoorWorker,
  type Utxo,
  Veskar,
} from '@orvel/backends';
import { BLOCKCHAIN, ERRORS } from '../constants/index.ts';
import type { AnyCoinInfo } from '../data/index.ts';
import { BlockchainMessage, type CoreEventMessage } from '../message/index.ts';
import { askInTurn } from './askInTurn.ts';

export type PostMessage = (message: CoreEventMessage) => void;

interface Options {
  coinInfo: AnyCoinInfo;
  postMessage: PostMessage;
  /** A server that is tried before the others. */
  prefer?: string;
  /** A server that is only tried after them. */
  avoid?: string;
  /** Called once, when the backend has ended by whatever cause. */
  onEnd?: (backend: Blockchain) => void;
}

const WORKERS: Record<string, () => Worker> = { tallymoor: TallymoorWorker, ripple: RippleWorker };

/** The shortcut that a right server reports: those of XRP don't tell its test network. */
const getExpectedShortcut = ({ shortcut }: AnyCoinInfo) => (shortcut === 'tXRP' ? 'XRP' : shortcut);

/** One coin's backend, from its start to its one end. What happens to it is told to the host. */
export class Blockchain {
  coinInfo: AnyCoinInfo;
  readonly postMessage: PostMessage;
  readonly link: Veskar;
  readonly #onEnd: Options['onEnd'];
  /** Whether it ended because its server's line did, and not because nobody used it. */
  wasLost = false;
  #started?: Promise<void>;
  /** Why the backend has ended. */
  #end?: Error;

  constructor({ coinInfo, postMessage, prefer, avoid, onEnd }: Options) {
    const { veskar, shortcut } = coinInfo;
    if (!veskar) throw ERRORS.TypedError('Backend_NotSupported');
    if (!Object.hasOwn(WORKERS, veskar.type)) {
      throw ERRORS.TypedError('Backend_WorkerMissing', `Veskar worker not found ${veskar.type}`);
    }
    this.coinInfo = coinInfo;
    this.postMessage = postMessage;
    this.#onEnd = onEnd;
    this.link = new Veskar({
      name: shortcut,
      worker: WORKERS[veskar.type]!,
      server: veskar.url,
      prefer,
      avoid,
      debug: false,
    });
  }

  #post(type: string, payload: object): void {
    this.postMessage(BlockchainMessage(type, { coin: this.coinInfo, ...payload }));
  }

  onError(error: Error & { code: string }): void {
    if (this.#end) return;
    this.#end = error;
    const { message, code } = error;
    this.link.dispose(message);
    this.#post(BLOCKCHAIN.ERROR, { error: message, code });
    this.#onEnd?.(this);
  }

  /** Connects to a server and makes sure that it serves this coin. */
  init(): Promise<void> {
    this.#started ??= this.#start();
    return this.#started;
  }

  async #start(): Promise<void> {
    const { link } = this;
    link.on('disconnected', (wasLost) => {
      this.wasLost = wasLost;
      this.onError(ERRORS.TypedError('Backend_Disconnected'));
    });
    let info: ServerInfo;
    try {
      // Connects as well, and passes over a server that can't answer this.
      info = await link.getInfo();
    } catch (error) {
      this.onError(ERRORS.TypedError('Backend_Error', (error as Error).message));
      throw error;
    }
    const shortcut = typeof info.shortcut === 'string' ? info.shortcut : '';
    if (shortcut.toLowerCase() !== getExpectedShortcut(this.coinInfo).toLowerCase()) {
      const error = ERRORS.TypedError('Backend_Invalid');
      this.onError(error);
      throw error;
    }
    // A record of its own: the whole list stays as it is for the next time.
    this.coinInfo = { ...this.coinInfo, veskar: { ...this.coinInfo.veskar!, url: [info.url] } };
    this.#post(BLOCKCHAIN.CONNECT, info);
  }

  /** Nobody gets an answer from a server that hasn't proved right yet, or starts a worker after the end. */
  async #ask<Result>(request: (link: Veskar) => Promise<Result>): Promise<Result> {
    await this.init();
    if (this.#end) throw this.#end;
    return request(this.link);
  }

  getTransactions(txids: string[]) {
    return this.#ask((link) => askInTurn(txids, (txid) => link.getTransaction(txid)));
  }

  getCurrentFiatRates(request: { currencies?: string[] }) {
    return this.#ask((link) => link.getCurrentFiatRates(request));
  }

  getFiatRatesForTimestamps(request: { timestamps: number[] }) {
    return this.#ask((link) => link.getFiatRatesForTimestamps(request));
  }

  getAccountBalanceHistory(request: BalanceHistoryRequest) {
    return this.#ask((link) => link.getAccountBalanceHistory(request));
  }

  getNetworkInfo(): Promise<ServerInfo> {
    return this.#ask((link) => link.getInfo());
  }

  getAccountInfo(request: AccountInfoRequest): Promise<AccountInfo> {
    return this.#ask((link) => link.getAccountInfo(request));
  }

  getAccountUtxo(descriptor: string): Promise<Utxo[]> {
    return this.#ask((link) => link.getAccountUtxo(descriptor));
  }

  estimateFee(request: FeeRequest) {
    return this.#ask((link) => link.estimateFee(request));
  }

  subscribe(accounts?: SubscriptionAccount[]) {
    return this.#ask(async (link) => {
      if (link.listenerCount('block') === 0) {
        link.on('block', (block) => this.#post(BLOCKCHAIN.BLOCK, block));
      }
      if (link.listenerCount('notification') === 0) {
        link.on('notification', (notification) => this.#post(BLOCKCHAIN.NOTIFICATION, { notification }));
      }
      const reply = await link.subscribe({ type: 'block' });
      return accounts ? link.subscribe({ type: 'accounts', accounts }) : reply;
    });
  }

  subscribeFiatRates(currency?: string) {
    return this.#ask((link) => {
      if (link.listenerCount('fiatRates') === 0) {
        link.on('fiatRates', ({ rates }) => this.#post(BLOCKCHAIN.FIAT_RATES_UPDATE, { rates }));
      }
      return link.subscribe({ type: 'fiatRates', currency });
    });
  }

  unsubscribe(accounts?: SubscriptionAccount[]) {
    return this.#ask(async (link) => {
      if (accounts) return link.unsubscribe({ type: 'accounts', accounts });
      for (const event of ['block', 'fiatRates', 'notification'] as const) link.removeAllListeners(event);
      await link.unsubscribe({ type: 'fiatRates' });
      return link.unsubscribe({ type: 'block' });
    });
  }

  unsubscribeFiatRates() {
    return this.#ask((link) => {
      link.removeAllListeners('fiatRates');
      return link.unsubscribe({ type: 'fiatRates' });
    });
  }

  pushTransaction(hex: string): Promise<string> {
    return this.#ask((link) => link.pushTransaction(hex));
  }

  disconnect(): void {
    this.onError(ERRORS.TypedError('Backend_Disconnected'));
  }
}
