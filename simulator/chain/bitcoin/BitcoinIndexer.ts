/*
 * Answers for Bitcoin-like coins from a ledger of transactions, where a height of 0 marks one that
 * waits for a block. A descriptor's text is parsed, its addresses are derived and looked up in the
 * ledger by script, and the resulting account serves balances, pages, unspent outputs and history.
 * Payments and sent transactions go the other way: into the ledger first, then to those who watch
 * a touched script. Scripts in hex are the common key throughout. Parsed descriptors and accounts
 * are cached, accounts only for as long as the ledger's revision stays the same.
 */
import { type Block, Blocks } from '../blocks.ts';
import {
  type ChainState,
  type Frame,
  type Payment,
  type Received,
  Refusal,
  type Transfer,
} from '../chain.ts';
import type { BitcoinCoin } from '../coins.ts';
import { type AccountRequest, type HistoryEntry, Indexer } from '../Indexer.ts';
import { addPast } from './addPast.ts';
import { toAddress, toScript } from './addresses.ts';
import { BitcoinLedger, type Output, parse, type Transaction } from './BitcoinLedger.ts';
import { checkTransaction } from './checkTransaction.ts';
import { type Descriptor, type OwnAddress, readDescriptor } from './descriptor.ts';
import { transactionId, writeTransaction } from './rawTransaction.ts';

/**
 * received and sent count mined transactions only. pending is the net of the unmined ones and
 * falls below zero when they spend more than they bring.
 */
interface Totals {
  transfers: number;
  received: bigint;
  sent: bigint;
  pending: bigint;
}

interface Account {
  addresses: (OwnAddress & Totals)[];
  scripts: Map<string, OwnAddress>;
  /** Newest first; what waits for a block comes before all others. */
  transactions: Transaction[];
}

const GAP = 20;
const PAGE = 25;
const MOST_PER_PAGE = 1000;

/** The data behind OP_RETURN: pushes above 75 bytes have their length in a byte more. */
const readNote = (script: Buffer): string => script.subarray(script[1] === 0x4c ? 3 : 2).toString();

export class BitcoinIndexer extends Indexer {
  readonly #ledger: BitcoinLedger;
  readonly #descriptors = new Map<string, Descriptor>();
  readonly #addresses = new Map<string, string>();
  /**
   * Keyed by gap and text together, since another gap can derive another set of addresses. An
   * entry of an older revision is read anew and overwritten.
   */
  readonly #accounts = new Map<string, { revision: number; account: Account }>();

  constructor(
    override readonly coin: BitcoinCoin,
    blocks = new Blocks(coin.shortcut),
  ) {
    super(coin);
    this.#ledger = new BitcoinLedger(coin, blocks);
  }

  state(): ChainState {
    const { height, hash } = this.tip();
    return { height, hash, pending: this.#ledger.pending.map(({ txid }) => txid) };
  }

  protected tip(): Block {
    return this.#ledger.blocks.tip;
  }

  protected blockAt(height: number): Block {
    return this.#ledger.blocks.at(height);
  }

  protected mineOne(isEmpty?: boolean): void {
    this.#ledger.mine(isEmpty);
  }

  protected replaceBlocks(blocks: number): void {
    this.#ledger.replace(blocks);
  }

  /**
   * Different spellings that lead to one script share one key, so a watcher is found whichever was
   * used.
   */
  protected keyOf(address: string): string {
    const script = toScript(this.coin, address);
    if (!script) throw new Refusal(`${address} is no address of ${this.coin.name}.`);
    return script.toString('hex');
  }

  /**
   * BigInt throws on a fraction such as "1.5" before the ledger is touched.
   */
  pay({ address, amount, token }: Payment): void {
    if (token) throw new Refusal(`${this.coin.name} has no token.`);
    this.#announce(this.#ledger.pay(address, BigInt(amount)));
  }

  addPast(transfers: Transfer[]): void {
    // This calls the imported function, not the method itself. It gets the caching reader, so
    // descriptors parsed here are at hand for later requests.
    addPast(this.#ledger, transfers, (text) => this.#descriptor(text));
  }

  drop(txid: string): void {
    this.#ledger.drop(this.#ledger.transactions.get(txid)!);
  }

  receivedBy(address: string): Received[] {
    const own = this.keyOf(address);
    // A transaction that pays the address with two outputs gives two entries with the same txid.
    return this.#ledger
      .touching(own)
      .flatMap(({ txid, outputs, height }) =>
        outputs
          .filter(({ script }) => script === own)
          .map(({ value }) => ({ txid, amount: value, isMined: height > 0 })),
      );
  }

  protected send(hex: string): string {
    const raw = parse(this.coin, hex);
    const txid = transactionId(raw);
    // Sending a transaction again while it is pending succeeds with the same id, without a second
    // entry or notice. Once it is mined, it goes through the checks like any other.
    if (this.#ledger.transactions.get(txid)?.height === 0) return txid;
    // The check must come before the add: it throws for what it refuses, and it finds the spent
    // outputs that the ledger entry needs.
    const spent = checkTransaction(this.#ledger, raw);
    this.#announce(this.#ledger.add(raw, spent));
    return txid;
  }

  #announce(transaction: Transaction): void {
    // Both sides count, so the owner of a spent output is told as well as the receiver.
    const touched = [...transaction.spent, ...transaction.outputs].map(({ script }) => script);
    this.tellTransaction(touched, () => this.#describe(transaction));
  }

  /**
   * A fee that was set wins over the formula. With a usual fee of 10, a wait of 1 block costs 20,
   * of 2 blocks 15 and of 10 blocks 11. A wait of 0 counts as 1, which avoids a division by zero.
   */
  protected estimate(_: Frame, blocks: number): Frame {
    // Who waits longer pays less, down to the usual fee.
    return {
      feePerUnit: this.feeFor(blocks) ?? String(Math.round(this.coin.fee * (1 + 1 / Math.max(1, blocks)))),
    };
  }

  protected getTransaction(txid: string): Frame {
    const transaction = this.#ledger.transactions.get(txid.toLowerCase());
    if (!transaction) throw new Refusal(`Transaction ${txid} not found.`);
    return this.#describe(transaction);
  }

  /**
   * Only scripts that have an address are remembered; for others, such as notes, the conversion is
   * tried each time.
   */
  #address(script: string): string | undefined {
    let address = this.#addresses.get(script);
    if (!address) {
      address = toAddress(this.coin, Buffer.from(script, 'hex'));
      if (address) this.#addresses.set(script, address);
    }
    return address;
  }

  #place({ script, value }: Output, n: number): Frame {
    const address = this.#address(script);
    // A note to the chain stands in the place of an address, as servers write it.
    const note = script.startsWith('6a') ? `OP_RETURN (${readNote(Buffer.from(script, 'hex'))})` : undefined;
    // With neither address nor note the list is empty. isAddress is true only for a real address,
    // so a client can tell a note from one.
    const place = address ?? note;
    return { n, value: String(value), addresses: place ? [place] : [], isAddress: Boolean(address) };
  }

  /**
   * The block at the tip counts as one confirmation: with the tip at 102, height 102 gives 1 and
   * height 100 gives 3.
   */
  #confirmations = (height: number) => (height > 0 ? this.#ledger.blocks.height - height + 1 : 0);

  /**
   * spent must be in the order of the inputs, as entry n describes input n. The block's hash and
   * the confirmations are looked up at each call, so they follow when blocks are added or
   * replaced. For a pending transaction the height goes out as -1, without a block hash.
   */
  #describe({ txid, raw, spent, outputs, fee, height, time }: Transaction): Frame {
    const sum = (list: Output[]) => String(list.reduce((total, { value }) => total + value, 0n));
    return {
      txid,
      version: raw.header & 0x7fffffff,
      lockTime: raw.lockTime,
      vin: raw.inputs.map((input, n) => ({
        txid: input.txid,
        vout: input.vout,
        sequence: input.sequence,
        ...this.#place(spent[n]!, n),
      })),
      vout: outputs.map((output, n) => ({
        ...this.#place(output, n),
        hex: output.script,
        spent: Boolean(output.spentBy),
      })),
      blockHash: height > 0 ? this.blockAt(height).hash : undefined,
      blockHeight: height > 0 ? height : -1,
      confirmations: this.#confirmations(height),
      blockTime: time,
      value: sum(outputs),
      valueIn: sum(spent),
      fees: String(fee),
      hex: writeTransaction(raw).toString('hex'),
    };
  }

  #descriptor(text: string): Descriptor {
    let descriptor = this.#descriptors.get(text);
    if (!descriptor) {
      try {
        descriptor = readDescriptor(this.coin, text);
      } catch (error) {
        // As a Refusal the parser's message can go to the client. A text that fails is not cached.
        throw new Refusal((error as Error).message);
      }
      this.#descriptors.set(text, descriptor);
    }
    return descriptor;
  }

  #account(text: string, gap = GAP): Account {
    const key = `${gap} ${text}`;
    const known = this.#accounts.get(key);
    // This holds only if the ledger raises its revision with each change; a change without that
    // would leave old balances in the replies.
    if (known?.revision === this.#ledger.revision) return known.account;
    const account = this.#readAccount(this.#descriptor(text), gap);
    this.#accounts.set(key, { revision: this.#ledger.revision, account });
    return account;
  }

  #readAccount({ single, derive }: Descriptor, gap: number): Account {
    const own = single ? [single] : [];
    for (const chain of derive ? ([0, 1] as const) : []) {
      // Goes on until gap addresses in a row are unused, and a used one starts the count anew.
      // With a gap of 20 and only index 3 used, it derives 0 to 23, so 24 addresses. A pending
      // transaction counts as use too.
      for (let index = 0, unused = 0; unused < gap; index++) {
        const address = derive!(chain, index);
        own.push(address);
        unused = this.#ledger.touching(address.script).length > 0 ? 0 : unused + 1;
      }
    }
    // A transaction can touch several own addresses. The set lists it once, while each of those
    // addresses counts it among its own transfers.
    const transactions = new Set<Transaction>();
    const addresses = own.map((address) => {
      const touching = this.#ledger.touching(address.script);
      const totals = { transfers: touching.length, received: 0n, sent: 0n, pending: 0n };
      for (const transaction of touching) {
        transactions.add(transaction);
        for (const { script, value } of transaction.outputs) {
          if (script !== address.script) continue;
          if (transaction.height > 0) totals.received += value;
          else totals.pending += value;
        }
        // A pending spend lowers pending, not sent: after 100,000 mined and then spent without a
        // block, received is 100,000, sent 0 and pending -100,000.
        for (const { script, value } of transaction.spent) {
          if (script !== address.script) continue;
          if (transaction.height > 0) totals.sent += value;
          else totals.pending -= value;
        }
      }
      return { ...address, ...totals };
    });
    // Infinity puts pending transactions first. Equal ages must be compared by order, since
    // Infinity minus Infinity is NaN and would leave the sort without an answer.
    const age = ({ height }: Transaction) => (height > 0 ? height : Infinity);
    return {
      addresses,
      scripts: new Map(own.map((address) => [address.script, address])),
      transactions: [...transactions].sort((a, b) =>
        age(a) === age(b) ? b.order - a.order : age(b) - age(a),
      ),
    };
  }

  protected getAccount(request: AccountRequest): Frame {
    const { descriptor, details = 'txs', tokens = 'derived' } = request;
    // A gap of 0 is treated like a missing one and becomes 20.
    const account = this.#account(descriptor, request.gap || GAP);
    const sum = (field: 'received' | 'sent' | 'pending') =>
      account.addresses.reduce((total, address) => total + address[field], 0n);
    const pending = account.transactions.filter(({ height }) => height === 0).length;
    // The balance leaves pending amounts out; they are only in the unconfirmed fields. "basic"
    // stops at the totals, "txs" adds a page of transactions, and other values add only the
    // tokens. An account whose first address has no path lists no tokens. Of the tokens, "derived"
    // keeps all, "used" those with a transfer, and other values those that hold something, pending
    // amounts included.
    return {
      address: descriptor,
      balance: String(sum('received') - sum('sent')),
      totalReceived: String(sum('received')),
      totalSent: String(sum('sent')),
      unconfirmedBalance: String(sum('pending')),
      unconfirmedTxs: pending,
      txs: account.transactions.length - pending,
      ...(details === 'txs' ? this.#page(account, request) : {}),
      ...(details === 'basic' || !account.addresses[0]?.path
        ? {}
        : {
            tokens: account.addresses
              .filter(
                ({ transfers, received, sent, pending }) =>
                  tokens === 'derived' ||
                  (tokens === 'used' && transfers > 0) ||
                  received - sent + pending > 0n,
              )
              .map(({ address, path, transfers, received, sent }) => ({
                type: 'XPUBAddress',
                name: address,
                path,
                transfers,
                decimals: this.coin.decimals,
                balance: String(received - sent),
                totalReceived: String(received),
                totalSent: String(sent),
              })),
          }),
    };
  }

  #page({ transactions }: Account, { page, pageSize, from, to }: AccountRequest): Frame {
    // Without a size, or with 0, a page has 25 entries; more than 1000 are cut to 1000.
    const size = Math.min(pageSize || PAGE, MOST_PER_PAGE);
    // Here from and to are block heights, both inclusive, unlike in the balance history, where
    // they are times.
    const mined = transactions.filter(
      ({ height }) => height > 0 && height >= (from || 0) && height <= (to || Infinity),
    );
    const totalPages = Math.max(1, Math.ceil(mined.length / size));
    // A page out of range becomes the nearest one: 60 mined transactions at 25 per page make 3
    // pages, so page 9 shows the third, with the last 10.
    const index = Math.min(Math.max(1, page || 1), totalPages);
    // Pending transactions come on top of the page size, on the first page only, and not when an
    // upper height is given. The page count leaves them out.
    const waiting = index === 1 && !to ? transactions.filter(({ height }) => height === 0) : [];
    return {
      page: index,
      totalPages,
      itemsOnPage: size,
      transactions: [...waiting, ...mined.slice((index - 1) * size, index * size)].map((transaction) =>
        this.#describe(transaction),
      ),
    };
  }

  protected getUnspent(descriptor: string): Frame[] {
    const { transactions, scripts } = this.#account(descriptor);
    // The account's transactions also pay others, so outputs are kept only if their script is its
    // own. Outputs of pending transactions are listed too, with height -1 and no confirmations.
    return transactions.flatMap(({ outputs, height }) =>
      outputs
        .filter(({ script, spentBy }) => !spentBy && scripts.has(script))
        .map(({ txid, vout, value, script }) => ({
          txid,
          vout,
          value: String(value),
          height: height > 0 ? height : -1,
          confirmations: this.#confirmations(height),
          address: scripts.get(script)!.address,
          path: scripts.get(script)!.path,
        })),
    );
  }

  protected getHistory(descriptor: string): HistoryEntry[] {
    const { transactions, scripts } = this.#account(descriptor);
    const sum = (list: Output[]) =>
      list.reduce((total, { script, value }) => (scripts.has(script) ? total + value : total), 0n);
    return transactions
      .filter(({ height }) => height > 0)
      .map(({ spent, outputs, time }) => {
        // When own money was spent, what came back counts as sent to self. Spending 100,000 with
        // 60,000 in change gives sent 100,000, received 60,000 and sentToSelf 60,000; a plain
        // receipt has 0 there.
        const [sent, received] = [sum(spent), sum(outputs)];
        return { time, sent, received, sentToSelf: sent > 0n ? received : 0n };
      });
  }
}
