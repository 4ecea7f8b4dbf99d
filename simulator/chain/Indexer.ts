/*
 * Turns a client's requests into replies and changes of a simulated chain into notices. A request
 * is looked up by name in one table of handlers, which check a few parameters and hand the work to
 * the methods a coin's subclass supplies. Subscriptions are kept per line in three lists, for
 * addresses, blocks and fiat rates. The methods that mine or replace blocks change the chain first
 * and tell watchers afterwards, because the notice reads the new tip.
 */
import { now } from '../now.ts';
import type { Block } from './blocks.ts';
import {
  type Chain,
  type ChainState,
  type Frame,
  type Line,
  type Payment,
  type Received,
  Refusal,
  type Transfer,
} from './chain.ts';
import type { BitcoinCoin, EthereumCoin } from './coins.ts';
import { Rates } from './rates.ts';
import { Subscriptions } from './subscriptions.ts';

export interface AccountRequest {
  descriptor: string;
  details?: string;
  tokens?: string;
  page?: number;
  pageSize?: number;
  from?: number;
  to?: number;
  contractFilter?: string;
  gap?: number;
}

export interface HistoryEntry {
  time: number;
  received: bigint;
  sent: bigint;
  sentToSelf: bigint;
}

/**
 * An empty text is refused like a missing one, with the parameter's name in the message.
 */
const text = (value: unknown, name: string): string => {
  if (typeof value !== 'string' || value === '') throw new Refusal(`"${name}" must be a text.`);
  return value;
};

/** What the indexers of all coins have in common: the protocol, the rates, the subscriptions. */
export abstract class Indexer implements Chain {
  readonly rates: Rates;
  /**
   * Pairs in ascending order of blocks, which feeFor relies on: Object.entries lists whole-number
   * keys from low to high. Unset until setFee is called, and feeFor then gives undefined.
   */
  #fees?: [blocks: number, fee: string][];
  /**
   * For each line, a map from the form keyOf gives to the address as the client wrote it, so that
   * a notice can repeat the client's own spelling.
   */
  readonly #addresses = new Subscriptions<Map<string, string>>();
  readonly #blocks = new Subscriptions<true>();
  readonly #fiat = new Subscriptions<string | undefined>();

  constructor(readonly coin: BitcoinCoin | EthereumCoin) {
    this.rates = new Rates(coin);
  }

  protected abstract tip(): Block;
  protected abstract blockAt(height: number): Block;
  /** An address in the one form that notices are found by. */
  protected abstract keyOf(address: string): string;
  protected abstract getAccount(request: AccountRequest, line: Line): Frame;
  protected abstract getUnspent(descriptor: string): Frame[];
  protected abstract getTransaction(txid: string): Frame;
  protected abstract getHistory(descriptor: string): HistoryEntry[];
  protected abstract estimate(request: Frame, blocks: number): Frame;
  protected abstract send(hex: string): string;

  abstract state(): ChainState;
  abstract pay(payment: Payment): void;
  abstract addPast(transfers: Transfer[]): void;
  abstract drop(txid: string): void;
  abstract receivedBy(address: string): Received[];
  protected abstract mineOne(isEmpty?: boolean): void;
  protected abstract replaceBlocks(blocks: number): void;

  /**
   * Watchers get a notice for each block, so mining 3 brings 3 notices with 3 different tips.
   */
  mine(blocks: number): void {
    for (let i = 0; i < blocks; i++) {
      this.mineOne();
      this.#tellBlock();
    }
  }

  pass(blocks: number): void {
    for (let i = 0; i < blocks; i++) {
      this.mineOne(true);
      this.#tellBlock();
    }
  }

  /**
   * However many blocks are replaced, there is one notice, with the tip that stands at the end.
   */
  replace(blocks: number): void {
    this.replaceBlocks(blocks);
    this.#tellBlock();
  }

  /**
   * A single fee is kept under 0 and so holds for any number of blocks from 0 up.
   */
  setFee(fee: string | Record<string, string>): void {
    this.#fees =
      typeof fee === 'string' ? [[0, fee]] : Object.entries(fee).map(([at, it]) => [Number(at), it]);
  }

  /** What was set for so many blocks, or for the next lower number. */
  protected feeFor(blocks: number): string | undefined {
    // With fees set for 2 and 6 blocks, a wait of 5 takes the fee of 2 and a wait of 8 that of 6.
    // A wait of 1 lies below both and falls back to the first, that of 2.
    return (this.#fees?.findLast(([least]) => least <= blocks) ?? this.#fees?.[0])?.[1];
  }

  setRates(rates: Record<string, number>): void {
    this.rates.set(rates);
    this.#fiat.tell((currency) => [{ rates: this.rates.current(currency ? [currency] : []).rates }]);
  }

  #tellBlock(): void {
    const { height, hash } = this.tip();
    this.#blocks.tell(() => [{ height, hash }]);
  }

  /** Tells those who watch one of the addresses of a transaction that it is there. */
  protected tellTransaction(keys: Iterable<string>, tx: () => Frame): void {
    // A transaction often names one script twice, as when change returns to the address it came
    // from. The set keeps that to one notice per watched address.
    const touched = [...new Set(keys)];
    this.#addresses.tell((watched) =>
      touched.flatMap((key) => (watched.has(key) ? [{ address: watched.get(key), tx: tx() }] : [])),
    );
  }

  methodOf(request: Frame): string {
    return String(request.method);
  }

  refuse(request: Frame, message: string): Frame {
    return { id: request.id, data: { error: { message } } };
  }

  /**
   * Alters only the name and shortcut in a getInfo reply; the id and the other data stay, so the
   * client still matches it to its request.
   */
  readonly disguise = {
    method: 'getInfo',
    as: (reply: Frame): Frame => ({
      ...reply,
      data: { ...(reply.data as Frame), name: 'Othercoin', shortcut: 'OTHER' },
    }),
  };

  /**
   * A line must go from all three lists here, or notices would still be made for it.
   */
  leave(line: Line): void {
    for (const list of [this.#addresses, this.#blocks, this.#fiat]) list.delete(line);
  }

  answer(request: Frame, line: Line): Frame {
    const method = this.methodOf(request);
    // hasOwn keeps out names that objects inherit, such as "toString", which a plain lookup would
    // find.
    if (!Object.hasOwn(this.#methods, method)) throw new Refusal(`Unknown method "${method}".`);
    return {
      id: request.id,
      data: this.#methods[method]!((request.params ?? {}) as Frame, line, request.id),
    };
  }

  readonly #methods: Record<string, (params: Frame, line: Line, id: unknown) => unknown> = {
    getInfo: () => {
      const { name, shortcut, decimals, testnet } = this.coin;
      const { height, hash } = this.tip();
      return { name, shortcut, decimals, testnet, version: '1.0.0', bestHeight: height, bestHash: hash };
    },
    getBlockHash: ({ height }) => ({ hash: this.blockAt(Number(height)).hash }),
    getAccountInfo: (params, line) =>
      this.getAccount({ ...params, descriptor: text(params.descriptor, 'descriptor') }, line),
    getAccountUtxo: ({ descriptor }) => this.getUnspent(text(descriptor, 'descriptor')),
    getTransaction: ({ txid }) => this.getTransaction(text(txid, 'txid')),
    sendTransaction: ({ hex }) => ({ result: this.send(text(hex, 'hex')) }),
    // Without blocks the reply is an empty list; otherwise it has one estimate per number, in the
    // order asked.
    estimateFee: (params) =>
      ((params.blocks ?? []) as number[]).map((blocks) => this.estimate(params, blocks)),
    getCurrentFiatRates: ({ currencies }) => this.rates.current(currencies as string[] | undefined),
    getFiatRatesForTimestamps: ({ timestamps }) => ({
      tickers: (timestamps as number[]).map((ts) => ({ ts, rates: this.rates.at(ts) })),
    }),
    getFiatRatesTickersList: ({ timestamp }) => {
      const ts = Number(timestamp ?? now());
      return { ts, available_currencies: Object.keys(this.rates.at(ts)) };
    },
    // Both bounds are inclusive, and a missing one leaves that side open. Entries are filtered
    // before they are grouped, so a group at the edge may hold only part of its span.
    getBalanceHistory: ({ descriptor, from, to, groupBy }) =>
      this.#group(
        this.getHistory(text(descriptor, 'descriptor')).filter(
          ({ time }) => time >= Number(from ?? 0) && time <= Number(to ?? Infinity),
        ),
        Number(groupBy ?? 3600),
      ),
    // The map is built before the list is touched, so an address that keyOf refuses leaves the
    // earlier subscription as it was.
    subscribeAddresses: ({ addresses }, line, id) =>
      this.#addresses.set(
        line,
        id,
        new Map((addresses as string[]).map((address) => [this.keyOf(address), address])),
      ),
    unsubscribeAddresses: (_, line) => this.#addresses.delete(line),
    subscribeNewBlock: (_, line, id) => this.#blocks.set(line, id, true),
    unsubscribeNewBlock: (_, line) => this.#blocks.delete(line),
    subscribeFiatRates: ({ currency }, line, id) => this.#fiat.set(line, id, currency as string | undefined),
    unsubscribeFiatRates: (_, line) => this.#fiat.delete(line),
  };

  #group(entries: HistoryEntry[], seconds: number): Frame[] {
    const groups = new Map<number, HistoryEntry[]>();
    for (const entry of entries) {
      // Groups are named by their start: with 3600 seconds, a time of 7300 falls into the group of
      // 7200.
      const time = Math.floor(entry.time / seconds) * seconds;
      if (!groups.has(time)) groups.set(time, []);
      groups.get(time)!.push(entry);
    }
    // Sums stay bigint until the end and leave as text, since JSON has no form for a bigint.
    const sum = (list: HistoryEntry[], field: 'received' | 'sent' | 'sentToSelf') =>
      String(list.reduce((total, entry) => total + entry[field], 0n));
    // Groups arise in the order of the entries, which may be newest first, so they are sorted by
    // start. A span without entries gets no group.
    return [...groups]
      .sort(([a], [b]) => a - b)
      .map(([time, list]) => ({
        time,
        txs: list.length,
        received: sum(list, 'received'),
        sent: sum(list, 'sent'),
        sentToSelf: sum(list, 'sentToSelf'),
        rates: this.rates.at(time),
      }));
  }
}
