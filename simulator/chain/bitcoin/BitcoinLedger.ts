/*
 * Keeps the state of a simulated Bitcoin-like chain in memory: transactions by id, those that wait
 * for a block, and an index from output scripts to the transactions that touch them. An Output
 * object is shared between the transaction that makes it and the one that spends it, so the
 * spentBy that add sets is seen from both sides and drop can undo it. Blocks come from a separate
 * object; mine gives the waiting transactions the height of a new one, and replace sends those of
 * removed blocks back to waiting. Each of these changes raises revision.
 */
import { now } from '../../now.ts';
import type { Block, Blocks } from '../blocks.ts';
import { Refusal } from '../chain.ts';
import type { BitcoinCoin } from '../coins.ts';
import { hash160, scripts, toScript } from './addresses.ts';
import { type RawTransaction, readTransaction, sha256d, transactionId } from './rawTransaction.ts';

export interface Output {
  txid: string;
  vout: number;
  value: bigint;
  /**
   * In lower-case hexadecimal, because it is a key of the script index and is compared as text.
   */
  script: string;
  /**
   * The txid of the spender; unset while the output can still be spent.
   */
  spentBy?: string;
}

export interface Transaction {
  txid: string;
  raw: RawTransaction;
  /** The outputs that it spends. Somebody's coins come from outside of the chain. */
  spent: Output[];
  outputs: Output[];
  fee: bigint;
  /** 0 while it waits for a block. */
  height: number;
  time: number;
  /**
   * Counts up with each add and stays the same when the transaction changes its block.
   */
  order: number;
}

const SOMEBODY_FEE = 1_000n;
const SOMEBODY_CHANGE = 123_456_789n;

/** Blocks, transactions and who owns what. What may be added is decided elsewhere. */
export class BitcoinLedger {
  readonly transactions = new Map<string, Transaction>();
  /** Transactions by the scripts that they touch, oldest first. */
  readonly #byScript = new Map<string, Transaction[]>();
  readonly #pending = new Map<string, Transaction>();
  /** Grows with every change, so that what was computed can be kept until then. */
  revision = 0;
  /**
   * Also seeds the made-up coins in pay, so the same sequence of calls gives the same
   * transactions.
   */
  #order = 0;

  constructor(
    readonly coin: BitcoinCoin,
    readonly blocks: Blocks,
  ) {}

  get pending(): Transaction[] {
    return [...this.#pending.values()];
  }

  /**
   * This is the list of the index itself, and a later add may lengthen it. A script that nothing
   * touches gives an empty list.
   */
  touching(script: string): Transaction[] {
    return this.#byScript.get(script) ?? [];
  }

  /** Without a block of the past to lie in, it waits for the next one. */
  add(raw: RawTransaction, spent: Output[], block?: Omit<Block, 'hash'>): Transaction {
    const txid = transactionId(raw);
    const outputs = raw.outputs.map(({ value, script }, vout) => ({
      txid,
      vout,
      value,
      script: script.toString('hex'),
    }));
    // For coins from outside, the caller has to supply a spent output with a fitting value, or the
    // fee comes out wrong.
    const sum = (list: Output[]) => list.reduce((total, { value }) => total + value, 0n);
    const transaction: Transaction = {
      txid,
      raw,
      spent,
      outputs,
      fee: sum(spent) - sum(outputs),
      height: block?.height ?? 0,
      time: block?.time ?? now(),
      order: this.#order++,
    };
    // Marks the very objects that the earlier transactions hold as their outputs, which is how
    // withDescendants and drop find the spender.
    for (const output of spent) output.spentBy = txid;
    this.transactions.set(txid, transaction);
    if (!block) this.#pending.set(txid, transaction);
    // The set lists the transaction once per script, even when it spends from a script and sends
    // its change back there.
    for (const script of new Set([...spent, ...outputs].map((output) => output.script))) {
      const list = this.#byScript.get(script);
      if (list) list.push(transaction);
      else this.#byScript.set(script, [transaction]);
    }
    this.revision++;
    return transaction;
  }

  /** A transaction and all that spend from it, however indirectly. */
  withDescendants(txid: string): Transaction[] {
    const family = new Set([this.transactions.get(txid)!]);
    // A Set also visits what is added to it during the loop, so this walks through all generations
    // and takes a transaction reached on two ways only once.
    for (const { outputs } of family) {
      for (const { spentBy } of outputs) if (spentBy) family.add(this.transactions.get(spentBy)!);
    }
    return [...family];
  }

  /** Takes a pending transaction away, with all that spend from it. */
  drop(transaction: Transaction): void {
    // Children go first. Each clears spentBy on the outputs it had spent, so a child that spends
    // two of these outputs is no longer found at the second.
    for (const { spentBy } of transaction.outputs) {
      const child = spentBy && this.transactions.get(spentBy);
      if (child) this.drop(child);
    }
    for (const output of transaction.spent) output.spentBy = undefined;
    this.transactions.delete(transaction.txid);
    this.#pending.delete(transaction.txid);
    for (const { script } of [...transaction.spent, ...transaction.outputs]) {
      // A new list is stored instead of changing the old one, so a list handed out by touching
      // earlier stays as it was.
      this.#byScript.set(
        script,
        this.touching(script).filter((other) => other !== transaction),
      );
    }
    this.revision++;
  }

  mine(isEmpty?: boolean): void {
    const block = this.blocks.add();
    this.revision++;
    // An empty block still makes the chain longer, but the waiting transactions go on waiting.
    if (isEmpty) return;
    for (const transaction of this.#pending.values()) {
      transaction.height = block.height;
      transaction.time = block.time;
    }
    this.#pending.clear();
  }

  /**
   * Replaces the last blocks by as many empty ones, as in a reorganization: what the old blocks
   * held is unconfirmed again.
   */
  replace(count: number): void {
    this.blocks.remove(count);
    // This has to run between removing and adding blocks. With height 100 and a count of 2, the
    // chain stands at 98 here, so heights 99 and 100 are freed.
    const freed = [...this.transactions.values()].filter(({ height }) => height > this.blocks.height);
    // Freed transactions come before those already waiting. The list is a copy, so the map can be
    // cleared and filled again from it.
    const waiting = [...freed, ...this.#pending.values()];
    this.#pending.clear();
    for (const transaction of waiting) {
      transaction.height = 0;
      this.#pending.set(transaction.txid, transaction);
    }
    for (let i = 0; i < count; i++) this.blocks.add();
    this.revision++;
  }

  /** A payment by somebody whose coins lie outside of this chain. */
  pay(address: string, amount: bigint): Transaction {
    const script = toScript(this.coin, address);
    if (!script) throw new Refusal(`${address} is no address of ${this.coin.name}.`);
    if (amount <= 0n) throw new Refusal('The amount must be a positive number of the smallest unit.');
    // Stands for the id of a coin that this ledger doesn't hold; it differs from call to call
    // because add raises the order.
    const random = sha256d(Buffer.from(`${this.coin.shortcut} coin ${this.#order}`));
    const key = Buffer.concat([Buffer.from([2]), sha256d(Buffer.from(`somebody with ${this.coin.name}`))]);
    const change = { value: SOMEBODY_CHANGE, script: scripts.toKeyHash(hash160(key)) };
    const payment = { value: amount, script };
    // Only the shape of a DER signature: two numbers of 32 bytes with 2 bytes before each make 68,
    // which is 0x44. With the 2 leading bytes and the hash type it has the 71 bytes that the push
    // below announces.
    const signature = Buffer.concat([Buffer.from([0x30, 0x44, 2, 32]), random, Buffer.from([2, 32]), random]);
    const raw: RawTransaction = {
      ...this.head(),
      inputs: [
        {
          txid: random.toString('hex'),
          vout: 0,
          script: Buffer.concat([Buffer.from([71]), signature, Buffer.from([1, 33]), key]),
          sequence: 0xffffffff,
          witness: [],
        },
      ],
      // Wallets shuffle their outputs: nobody should rely on the place.
      outputs: this.#order % 2 === 0 ? [payment, change] : [change, payment],
      lockTime: 0,
    };
    // Chosen so that add finds the fixed fee: an amount of 50,000 gives 123,507,789 in and
    // 123,506,789 out, which leaves 1,000.
    const value = amount + SOMEBODY_CHANGE + SOMEBODY_FEE;
    return this.add(raw, [
      { txid: random.toString('hex'), vout: 0, value, script: change.script.toString('hex') },
    ]);
  }

  /**
   * The fields beside inputs and outputs that depend on the coin. A group makes checkTransaction
   * use the Zcash digest, which then needs expiry too.
   */
  head(): Pick<RawTransaction, 'header' | 'time' | 'group' | 'expiry' | 'rest'> {
    const { format, shortcut } = this.coin;
    if (format === 'peercoin') return { header: 1, time: now(), rest: Buffer.alloc(0) };
    if (shortcut === 'ZEC') {
      return { header: 0x80000004, group: 0x892f2085, expiry: 0, rest: Buffer.alloc(11) };
    }
    return { header: 1, rest: Buffer.alloc(0) };
  }
}

/**
 * Buffer.from would silently stop at the first character that is not hexadecimal, so the text is
 * checked before. Empty text and an odd number of digits are refused as well, and errors of the
 * reader become refusals.
 */
export const parse = (coin: BitcoinCoin, hex: string): RawTransaction => {
  if (!/^([0-9a-f]{2})+$/i.test(hex)) throw new Refusal('The transaction is no hexadecimal text.');
  try {
    return readTransaction(Buffer.from(hex, 'hex'), coin.format);
  } catch (error) {
    throw new Refusal((error as Error).message);
  }
};
