/*
 * Simulates one XRP Ledger server in memory: it answers commands, checks signed payments and
 * closes ledgers when told to. A request enters through `answer`; a submitted blob goes on through
 * `#submit` and `#try` to `#propose`, which queues it as pending and tells the lines that watch
 * its accounts. Balances and histories change only in `#apply`, when `mine` or `addPast` puts a
 * payment into a ledger. Until then `#current` adds pending payments to the validated record. The
 * hash map, the pending queue and the account histories share one object per payment, so setting
 * its ledger shows in all of them.
 */
import { createHash } from 'node:crypto';
import { base58xrp } from '@scure/base';
import { decode, encodeForSigning } from 'ripple-binary-codec';
import { deriveAddress, verify } from 'ripple-keypairs';
import { type Block, Blocks } from '../blocks.ts';
import {
  type Chain,
  type ChainState,
  type Frame,
  type Line,
  type Payment,
  type Received,
  Refusal,
  type Transfer,
} from '../chain.ts';
import type { LedgerCoin } from '../coins.ts';
import { Rates } from '../rates.ts';

/**
 * Without a ledger the payment is still pending. Code that reads `ledger!` relies on account
 * histories holding validated payments alone.
 */
interface Transaction {
  tx: Frame & { hash: string; Account: string; Destination: string; Amount: string; Fee: string };
  ledger?: Block;
}

/** Where a list goes on: a ledger, and the place in it. */
interface Marker {
  /**
   * The place counts from 0 within that ledger, and among the listed account's transactions only,
   * not among the whole ledger's.
   */
  ledger: number;
  seq: number;
}

/**
 * Holds validated state in drops. What is pending must be asked of `#current`, or a sender could
 * spend the same drops twice before a ledger closes.
 */
interface Account {
  balance: bigint;
  sequence: number;
  /** Validated transactions, oldest first. */
  transactions: Transaction[];
}

interface Settings {
  requiresTag: boolean;
  /** Trust lines, offers and the like, each of which raises the reserve. */
  ownerCount: number;
}

/** A failed request, by the protocol's name for it. */
class LedgerRefusal extends Refusal {
  constructor(
    readonly error: string,
    message: string,
  ) {
    super(message);
  }
}

/**
 * Pays when a transfer names no sender, and is paid when it names no receiver. As a nameless
 * sender it skips the check of funds in `#makeUp`.
 */
const SOMEBODY = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
/**
 * In drops, a million to the XRP. It is both what an account must keep and the least that can
 * bring a new account into being.
 */
const RESERVE = 10_000_000n;
/**
 * Added for each owned object: an owner count of 3 locks 10,000,000 + 3 × 2,000,000 = 16,000,000
 * drops.
 */
const OWNER_RESERVE = 2_000_000n;
const REQUIRE_DEST_TAG = 0x00020000;
/**
 * Seconds from the Unix epoch to the start of the year 2000 (UTC), from which the XRP Ledger
 * counts its time. It is subtracted from block times before they go out.
 */
const YEAR_2000 = 946_684_800;

const sha256 = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest();

/**
 * An address must decode to 25 bytes: a zero type byte, 20 bytes of account ID and the first 4
 * bytes of a double SHA-256 over those 21. The decoder throws on characters outside its alphabet,
 * which counts as "no" here instead of failing the request.
 */
const isAddress = (text: unknown): text is string => {
  if (typeof text !== 'string') return false;
  try {
    const bytes = Buffer.from(base58xrp.decode(text));
    const check = sha256(sha256(bytes.subarray(0, 21))).subarray(0, 4);
    return bytes.length === 25 && bytes[0] === 0 && check.equals(bytes.subarray(21));
  } catch {
    return false;
  }
};

/**
 * The ledger's transaction ID is the first half of a SHA-512, so 64 of the 128 hex digits stay.
 * The prefix keeps it apart from hashes of other kinds of data.
 */
const hashOf = (blob: Buffer): string =>
  createHash('sha512').update('TXN\0').update(blob).digest('hex').slice(0, 64).toUpperCase();

/** Of an account's record in the ledger. */
const idOf = (address: string): string => sha256(Buffer.from(address)).toString('hex').toUpperCase();

/** The server's verdicts on submitted transactions, with their published texts. */
const results: Record<string, string> = {
  tesSUCCESS: 'The transaction was applied. Only final in a validated ledger.',
  temDISABLED: 'The transaction requires logic that is currently disabled.',
  temBAD_AMOUNT: 'Malformed: Bad amount.',
  temBAD_SIGNATURE: 'Malformed: Bad signature.',
  temREDUNDANT: 'The transaction is redundant.',
  tefBAD_AUTH: "Transaction's public key is not authorized.",
  tefMAX_LEDGER: 'Ledger sequence too high.',
  tefPAST_SEQ: 'This sequence number has already passed.',
  telINSUF_FEE_P: 'Fee insufficient.',
  terNO_ACCOUNT: 'The source account does not exist.',
  terPRE_SEQ: 'Missing/inapplicable prior transaction.',
  tecNO_DST_INSUF_XRP: 'Destination does not exist. Too little XRP sent to create it.',
  tecDST_TAG_NEEDED: 'A destination tag is required.',
  tecUNFUNDED_PAYMENT: 'Insufficient XRP balance to send.',
};

/** A server of the XRP Ledger with its published commands, as far as wallets need them. */
export class LedgerServer implements Chain {
  readonly rates: Rates;
  readonly #ledgers: Blocks;
  /**
   * Kept apart from the accounts, so an address can have settings before any payment has created
   * it.
   */
  readonly #settings = new Map<string, Settings>();
  /**
   * Only a validated incoming payment adds an entry; a sender without one isn't tracked.
   */
  readonly #accounts = new Map<string, Account>();
  /**
   * Pending and validated payments by hash. `#forget` must take a dropped one out of here as well
   * as out of the queue, or `tx` would still find it.
   */
  readonly #transactions = new Map<string, Transaction>();
  /**
   * In order of arrival, which is also the order in which `mine` applies them; one account's
   * sequence numbers depend on it.
   */
  #pending: Transaction[] = [];
  /** Turned down for now, and tried again with each ledger. */
  #kept: string[] = [];
  #fee = '10';
  /**
   * Counts made-up payments. They have no signed blob to hash, so this number is what makes their
   * hashes differ.
   */
  #paid = 0;
  readonly #ledgerStream = new Set<Line>();
  readonly #watched = new Map<Line, Set<string>>();

  constructor(
    readonly coin: LedgerCoin,
    ledgers = new Blocks(coin.shortcut),
  ) {
    this.#ledgers = ledgers;
    this.rates = new Rates(coin);
  }

  state(): ChainState {
    const { height, hash } = this.#ledgers.tip;
    return { height, hash: hash.toUpperCase(), pending: this.#pending.map(({ tx }) => tx.hash) };
  }

  /**
   * Closes ledgers that take in nothing. Pending payments go on waiting, unless their
   * LastLedgerSequence is reached on the way.
   */
  pass(ledgers: number): void {
    this.mine(ledgers, true);
  }

  /**
   * The order in each round matters. The new ledger comes first, since lateness is judged by the
   * tip. A payment gets its ledger before `#apply`, which may need the height, and is told of
   * after it, since the metadata is read from the account histories.
   */
  mine(ledgers: number, areEmpty = false): void {
    for (let i = 0; i < ledgers; i++) {
      const ledger = this.#ledgers.add();
      const validated = areEmpty ? [] : this.#pending.splice(0);
      // Has an effect only on empty ledgers, as otherwise the queue has just been taken over as a
      // whole.
      this.#forget(({ tx }) => this.#isLate(tx));
      for (const transaction of validated) {
        transaction.ledger = ledger;
        this.#apply(transaction);
        this.#tell(transaction);
      }
      for (const line of this.#ledgerStream) {
        line.send({ type: 'ledgerClosed', txn_count: validated.length, ...this.#ledgerFields() });
      }
      // `splice(0)` empties the list before the first retry, so a blob that is turned down again
      // is kept for the next ledger and not tried twice in this one. One that now passes becomes
      // pending and needs a further ledger to be validated.
      for (const blob of this.#kept.splice(0)) this.#submit(blob, true);
    }
  }

  replace(): void {
    throw new Refusal('A validated ledger is final.');
  }

  setFee(fee: string | Record<string, string>): void {
    if (typeof fee !== 'string') throw new Refusal('A ledger has one fee.');
    this.#fee = fee;
  }

  /** The protocol knows no rates: only the price service tells them. */
  setRates(rates: Record<string, number>): void {
    this.rates.set(rates);
  }

  #settingsOf(address: string): Settings {
    return this.#settings.get(address) ?? { requiresTag: false, ownerCount: 0 };
  }

  /**
   * Merges into earlier settings: giving only `ownerCount` leaves `requiresTag` as it was. A
   * malformed address is refused before anything changes.
   */
  setAccount({ address, ...settings }: Frame): void {
    const account = this.#address(address);
    this.#settings.set(account, { ...this.#settingsOf(account), ...settings });
  }

  /** Whether no ledger can hold it any more. */
  #isLate({ LastLedgerSequence: last }: Frame): boolean {
    // With the tip at 100, a limit of 101 is still in time, because the next ledger is 101. Once
    // 101 has closed without the payment, 101 <= 101 makes it late. No limit means it never gets
    // late.
    return last !== undefined && Number(last) <= this.#ledgers.tip.height;
  }

  /** The oldest ledger that a client's server has. */
  #first({ ledgers }: Line): number {
    // A line that has 5 ledgers at tip 100 starts at 96, so 96 to 100 are the five. Without a
    // number, history goes back to 0.
    return ledgers ? Math.max(0, this.#ledgers.tip.height - ledgers + 1) : 0;
  }

  /**
   * `drops` must include the fee. With 25,000,000 drops and one owned object, 12,000,000 must
   * stay, so at most 13,000,000 can go. Pending payments are counted already, and an unknown
   * address has nothing.
   */
  #canPay(address: string, drops: bigint): boolean {
    const reserve = RESERVE + OWNER_RESERVE * BigInt(this.#settingsOf(address).ownerCount);
    return (this.#current(address)?.balance ?? 0n) - drops >= reserve;
  }

  /**
   * Builds an unsigned payment that bypasses `#try`, so the checks it needs are made here: a valid
   * receiver, enough to create a new account, and a named sender's funds.
   */
  #makeUp({ from, to = SOMEBODY, amount, token, tag }: Transfer): Transaction['tx'] {
    if (token) throw new Refusal(`${this.coin.name} has no token here.`);
    if (!isAddress(to)) throw new Refusal(`${to} is no address of ${this.coin.name}.`);
    if (!this.#current(to) && BigInt(amount) < RESERVE) throw new Refusal(results.tecNO_DST_INSUF_XRP!);
    // The 10 drops are the fee set below; the two must stay equal, or the check and the later
    // deduction would differ.
    if (from && !this.#canPay(from, BigInt(amount) + 10n))
      throw new Refusal(`${from} can't pay ${amount} at that time.`);
    // Taken after the checks, so a refused transfer uses up no number.
    const number = this.#paid++;
    return {
      TransactionType: 'Payment',
      Account: from ?? SOMEBODY,
      Destination: to,
      DestinationTag: tag,
      Amount: amount,
      Fee: '10',
      Flags: 0,
      Sequence: from ? this.#current(from)!.sequence : number + 1,
      hash: hashOf(Buffer.from(`${this.coin.shortcut} payment ${number}`)),
    };
  }

  pay({ address, ...worth }: Payment): void {
    this.#propose(this.#makeUp({ to: address, ...worth }));
  }

  /**
   * An entry with a time goes into the ledger of that time at once; one without stays pending.
   * Entries are handled in list order, so a sender must have been funded by an earlier entry or
   * before the call.
   */
  addPast(transfers: Transfer[]): void {
    for (const entry of transfers) {
      const ledger =
        entry.time === undefined ? undefined : this.#ledgers.at(this.#ledgers.heightAt(entry.time));
      const transaction = { tx: this.#makeUp(entry), ledger };
      this.#transactions.set(transaction.tx.hash, transaction);
      if (ledger) this.#apply(transaction);
      else this.#pending.push(transaction);
    }
    // The list need not be in order of time, yet `#change` and `account_tx` rely on histories that
    // run oldest first. The sort is stable, so payments in the same ledger keep their order.
    for (const { transactions } of this.#accounts.values()) {
      transactions.sort((a, b) => a.ledger!.height - b.ledger!.height);
    }
  }

  /**
   * Later pending payments of the same sender go too, since their sequence numbers would follow a
   * gap. With 6, 7 and 8 pending, dropping 7 leaves 6. The hash must be a known one.
   */
  drop(hash: string): void {
    const { Account, Sequence } = this.#transactions.get(hash)!.tx;
    this.#forget(({ tx }) => tx.Account === Account && Number(tx.Sequence) >= Number(Sequence));
  }

  /**
   * The test runs twice on each pending payment, so it must give the same answer both times and
   * change nothing.
   */
  #forget(isMeant: (transaction: Transaction) => boolean): void {
    for (const { tx } of this.#pending.filter(isMeant)) this.#transactions.delete(tx.hash);
    this.#pending = this.#pending.filter((transaction) => !isMeant(transaction));
  }

  receivedBy(address: string): Received[] {
    const own = this.#address(address);
    return [...this.#transactions.values()]
      .filter(({ tx }) => tx.Destination === own)
      .map(({ tx, ledger }) => ({
        txid: tx.hash,
        from: tx.Account,
        amount: BigInt(tx.Amount),
        tag: tx.DestinationTag as number | undefined,
        isMined: Boolean(ledger),
      }));
  }

  /**
   * The ledger must be set and the payment already stored by hash. The sender loses amount and fee
   * and moves on by one sequence number; the receiver gains the amount alone.
   */
  #apply({ tx, ledger }: Transaction): void {
    const amount = BigInt(tx.Amount);
    const entry = this.#transactions.get(tx.hash)!;
    const sender = this.#accounts.get(tx.Account);
    if (sender) {
      sender.balance -= amount + BigInt(tx.Fee);
      sender.sequence++;
      sender.transactions.push(entry);
    }
    let receiver = this.#accounts.get(tx.Destination);
    if (!receiver) {
      // A new account's sequence starts at the height of the ledger that creates it: created in
      // ledger 500, it sends its first payment with 500.
      receiver = { balance: 0n, sequence: ledger!.height, transactions: [] };
      this.#accounts.set(tx.Destination, receiver);
    }
    receiver.balance += amount;
    receiver.transactions.push(entry);
  }

  /** An account with all that waits for the next ledger. */
  #current(address: string): Pick<Account, 'balance' | 'sequence'> | undefined {
    const account = this.#accounts.get(address);
    const touching = this.#pending.filter(({ tx }) => tx.Account === address || tx.Destination === address);
    // A pending payment is enough to make an address exist here, so a second one to it may be
    // smaller than the reserve.
    if (!account && touching.length === 0) return undefined;
    const sent = touching.filter(({ tx }) => tx.Account === address);
    // From 50,000,000 drops, a pending 20,000,000 out with a fee of 10 and 5,000,000 in leave
    // 34,999,990. A sequence of 7 with two payments sent becomes 9. An address not yet in a ledger
    // is taken to be created in the next one, hence the tip + 1.
    return {
      balance: touching.reduce(
        (balance, { tx }) =>
          balance + (tx.Account === address ? -BigInt(tx.Amount) - BigInt(tx.Fee) : BigInt(tx.Amount)),
        account?.balance ?? 0n,
      ),
      sequence: (account?.sequence ?? this.#ledgers.tip.height + 1) + sent.length,
    };
  }

  /**
   * Checks nothing: callers have done so. The payment is stored before watchers hear of it.
   */
  #propose(tx: Transaction['tx']): void {
    const transaction = { tx };
    this.#transactions.set(tx.hash, transaction);
    this.#pending.push(transaction);
    this.#tell(transaction);
  }

  /**
   * A pending payment has no metadata. For a validated one, call this after `#apply`, or the
   * histories won't contain it yet.
   */
  #meta({ tx, ledger }: Transaction): Frame | undefined {
    if (!ledger) return undefined;
    const AffectedNodes = [tx.Account, tx.Destination].flatMap((address) => this.#change(address, tx.hash));
    return { TransactionResult: 'tesSUCCESS', delivered_amount: tx.Amount, AffectedNodes };
  }

  /** What a transaction did to an account's record, which also tells of the one before. */
  #change(Account: string, hash: string): Frame[] {
    // Gives a list so that a side without a record, such as an untracked sender, simply adds no
    // node. The first payment in a history counts as the one that created the account; for any
    // later one, the ledger of its predecessor is told.
    const transactions = this.#accounts.get(Account)?.transactions ?? [];
    const place = transactions.findIndex(({ tx }) => tx.hash === hash);
    if (place < 0) return [];
    const before = transactions[place - 1];
    const entry = { LedgerEntryType: 'AccountRoot', LedgerIndex: idOf(Account) };
    if (!before) return [{ CreatedNode: { ...entry, NewFields: { Account } } }];
    const PreviousTxnLgrSeq = before.ledger!.height;
    return [{ ModifiedNode: { ...entry, FinalFields: { Account }, PreviousTxnLgrSeq } }];
  }

  #fields({ tx, ledger }: Transaction): Frame {
    return ledger ? { ...tx, date: ledger.time - YEAR_2000, ledger_index: ledger.height } : tx;
  }

  /**
   * Called once when a payment is proposed and again when it is validated. A line that watches
   * both sides still gets one message each time.
   */
  #tell(transaction: Transaction): void {
    const { tx, ledger } = transaction;
    for (const [line, watched] of this.#watched) {
      if (!watched.has(tx.Account) && !watched.has(tx.Destination)) continue;
      line.send({
        type: 'transaction',
        status: ledger ? 'closed' : 'proposed',
        engine_result: 'tesSUCCESS',
        engine_result_message: results.tesSUCCESS,
        validated: Boolean(ledger),
        ledger_index: ledger?.height,
        ledger_hash: ledger?.hash.toUpperCase(),
        ledger_current_index: ledger ? undefined : this.#ledgers.tip.height + 1,
        transaction: this.#fields(transaction),
        meta: this.#meta(transaction),
      });
    }
  }

  #ledgerFields(): Frame {
    const { height, hash, time } = this.#ledgers.tip;
    return {
      fee_base: 10,
      ledger_hash: hash.toUpperCase(),
      ledger_index: height,
      ledger_time: time - YEAR_2000,
      reserve_base: Number(RESERVE),
      reserve_inc: Number(OWNER_RESERVE),
    };
  }

  /**
   * A request without a command gives the text "undefined", which `answer` then refuses as
   * unknown.
   */
  methodOf(request: Frame): string {
    return String(request.command);
  }

  refuse(request: Frame, message: string, error = 'internal'): Frame {
    return { id: request.id, status: 'error', type: 'response', error, error_message: message, request };
  }

  leave(line: Line): void {
    this.#ledgerStream.delete(line);
    this.#watched.delete(line);
  }

  /**
   * Only refusals with a protocol name become replies here; other errors go on to the caller. The
   * own-property check keeps inherited names such as "toString" from passing as commands.
   */
  answer(request: Frame, line: Line): Frame {
    const command = this.methodOf(request);
    try {
      if (!Object.hasOwn(this.#commands, command)) throw new LedgerRefusal('unknownCmd', 'Unknown method.');
      const result = this.#commands[command]!(request, line);
      return { id: request.id, status: 'success', type: 'response', result };
    } catch (error) {
      if (!(error instanceof LedgerRefusal)) throw error;
      return this.refuse(request, error.message, error.error);
    }
  }

  #address(value: unknown): string {
    if (!isAddress(value)) throw new LedgerRefusal('actMalformed', 'Account malformed.');
    return value;
  }

  /** All of a list that isn't empty, or none when there is no list. */
  #addresses(list: unknown): string[] {
    if (list === undefined) return [];
    if (!Array.isArray(list) || list.length === 0)
      throw new LedgerRefusal('actMalformed', 'Account malformed.');
    return list.map((account) => this.#address(account));
  }

  /**
   * The fields that these functions read are looked up at the time of a call, so it does no harm
   * that the constructor sets `#ledgers` after this table is made.
   */
  readonly #commands: Record<string, (request: Frame, line: Line) => Frame> = {
    server_info: (_, line) => {
      const { height, hash } = this.#ledgers.tip;
      return {
        info: {
          build_version: '1.0.0',
          complete_ledgers: `${this.#first(line)}-${height}`,
          load_factor: 1,
          network_id: this.coin.testnet ? 1 : 0,
          server_state: 'full',
          validated_ledger: {
            age: 1,
            base_fee_xrp: 0.00001,
            hash: hash.toUpperCase(),
            reserve_base_xrp: Number(RESERVE) / 1e6,
            reserve_inc_xrp: Number(OWNER_RESERVE) / 1e6,
            seq: height,
          },
        },
      };
    },

    // Only `open_ledger_fee` follows `setFee`; it is also the least that `#try` accepts.
    fee: () => ({
      drops: { base_fee: '10', median_fee: '5000', minimum_fee: '10', open_ledger_fee: this.#fee },
      ledger_current_index: this.#ledgers.tip.height + 1,
    }),

    // Only "current" counts in pending payments; any other ledger index, or none, reads the
    // validated record. So an account whose first payment is pending is found under "current" and
    // not otherwise.
    account_info: ({ account, ledger_index, queue }) => {
      const address = this.#address(account);
      const isCurrent = ledger_index === 'current';
      const found = isCurrent ? this.#current(address) : this.#accounts.get(address);
      if (!found) throw new LedgerRefusal('actNotFound', 'Account not found.');
      const { requiresTag, ownerCount } = this.#settingsOf(address);
      const last = this.#accounts.get(address)?.transactions.at(-1);
      return {
        account_data: {
          Account: address,
          Balance: String(found.balance),
          Flags: requiresTag ? REQUIRE_DEST_TAG : 0,
          LedgerEntryType: 'AccountRoot',
          OwnerCount: ownerCount,
          PreviousTxnLgrSeq: last?.ledger?.height,
          Sequence: found.sequence,
          index: idOf(address),
        },
        queue_data: isCurrent && queue ? { txn_count: 0 } : undefined,
        validated: !isCurrent,
      };
    },

    // Histories run oldest first while answers run newest first, so a page is cut from the end and
    // then reversed.
    account_tx: ({ account, ledger_index_min, ledger_index_max, limit, marker }, line) => {
      const address = this.#address(account);
      const found = this.#accounts.get(address);
      if (!found) throw new LedgerRefusal('actNotFound', 'Account not found.');
      const { height } = this.#ledgers.tip;
      // A missing or negative bound means as far as the server goes, at either end. A lower bound
      // older than the line's history is raised to its start, and an upper one is cut to the tip.
      const first = Math.max(this.#first(line), Number(ledger_index_min ?? -1));
      const last = Math.min(height, Number(ledger_index_max ?? -1) < 0 ? height : Number(ledger_index_max));
      if (last < first) throw new LedgerRefusal('lgrIdxsInvalid', 'Ledger indexes invalid.');
      const all = found.transactions.filter(
        ({ ledger }) => ledger!.height >= first && ledger!.height <= last,
      );
      // No limit, or 0, gives 200; more than 400 is cut to 400.
      const size = Math.min(Number(limit || 200), 400);
      const heights = all.map(({ ledger }) => ledger!.height);
      // For heights 90, 95, 95, 97 the places are 0, 0, 1, 0.
      const markers = heights.map((own, i): Marker => ({ ledger: own, seq: i - heights.indexOf(own) }));
      // The server looks for the very transaction that a marker names, and finds nothing behind any other.
      const { ledger, seq } = (marker ?? {}) as Partial<Marker>;
      // A marker names the newest entry of the next page, so + 1 includes it. An unknown one gives
      // -1 + 1 = 0 and thus an empty page.
      const end = marker
        ? markers.findIndex((own) => own.ledger === ledger && own.seq === seq) + 1
        : all.length;
      // Of 5 entries by twos, the pages are 4 and 3, then 2 and 1, then 0. The marker is the entry
      // just before the page; at start 0 there is none, which ends the paging.
      const start = Math.max(0, end - size);
      return {
        account: address,
        // What it has looked through.
        ledger_index_min: first,
        ledger_index_max: last,
        limit: size,
        marker: markers[start - 1],
        transactions: all
          .slice(start, end)
          .reverse()
          .map((entry) => ({ tx: this.#fields(entry), meta: this.#meta(entry), validated: true })),
      };
    },

    tx: ({ transaction }, line) => {
      const entry = this.#transactions.get(String(transaction).toUpperCase());
      // A pending payment counts as infinitely new, so a short history never hides it.
      if (!entry || (entry.ledger?.height ?? Infinity) < this.#first(line))
        throw new LedgerRefusal('txnNotFound', 'Transaction not found.');
      return { ...this.#fields(entry), meta: this.#meta(entry), validated: Boolean(entry.ledger) };
    },

    // With `fail_hard` the blob isn't kept for later. `kept` is read after the attempt, and is
    // also true for a blob kept by an earlier one.
    submit: ({ tx_blob, fail_hard }) => {
      const [engine_result, tx_json] = this.#submit(String(tx_blob), !fail_hard);
      const kept = this.#kept.includes(String(tx_blob));
      return { engine_result, engine_result_message: results[engine_result], kept, tx_blob, tx_json };
    },

    // Adds to what the line already watches. The addresses are checked as a whole first, so one
    // malformed address means that none of them is added.
    subscribe: ({ streams, accounts_proposed }, line) => {
      const isLedger = ((streams ?? []) as string[]).includes('ledger');
      if (isLedger) this.#ledgerStream.add(line);
      const watched = this.#watched.get(line) ?? new Set();
      for (const account of this.#addresses(accounts_proposed)) watched.add(account);
      this.#watched.set(line, watched);
      return isLedger ? this.#ledgerFields() : {};
    },

    unsubscribe: ({ streams, accounts_proposed }, line) => {
      if (((streams ?? []) as string[]).includes('ledger')) this.#ledgerStream.delete(line);
      for (const account of this.#addresses(accounts_proposed)) this.#watched.get(line)?.delete(account);
      return {};
    },
  };

  /** What can't be applied yet may be kept: it goes out as soon as it can, whatever its sender was told. */
  #submit(blob: string, mayKeep: boolean): [result: string, tx: Frame] {
    // Verdicts that begin with "tel" or "ter" may change with time; the others aren't retried. If
    // an account at sequence 7 sends 8 first, 8 is kept as terPRE_SEQ; once 7 is pending, the
    // retry after the next ledger lets 8 in.
    const [result, tx] = this.#try(blob);
    if (mayKeep && /^te[lr]/.test(result) && !this.#kept.includes(blob)) this.#kept.push(blob);
    return [result, tx];
  }

  /**
   * Throws only for a blob that can't be decoded; after that, each failed check gives its verdict
   * at once, so the order decides which one is told when several apply. Nothing is changed before
   * the last check has passed.
   */
  #try(blob: string): [result: string, tx: Frame] {
    let tx: Transaction['tx'] & { SigningPubKey: string; TxnSignature: string };
    try {
      tx = decode(blob) as typeof tx;
    } catch {
      throw new LedgerRefusal('invalidTransaction', 'The transaction is no valid blob.');
    }
    tx.hash = hashOf(Buffer.from(blob, 'hex'));
    if (tx.TransactionType !== 'Payment') return ['temDISABLED', tx];
    // An amount in XRP decodes to a text of drops; one in an issued currency is an object and is
    // turned down here.
    if (typeof tx.Amount !== 'string' || BigInt(tx.Amount) <= 0n) return ['temBAD_AMOUNT', tx];
    if (tx.Account === tx.Destination) return ['temREDUNDANT', tx];
    const signed = encodeForSigning(tx as unknown as Parameters<typeof encodeForSigning>[0]);
    if (!verify(signed, tx.TxnSignature, tx.SigningPubKey)) return ['temBAD_SIGNATURE', tx];
    // The signature only proves that the holder of the included key signed. This ties the key to
    // the account that pays.
    if (deriveAddress(tx.SigningPubKey) !== tx.Account) return ['tefBAD_AUTH', tx];
    const sender = this.#current(tx.Account);
    // The second test is needed because `#current` also finds an address whose funding is still
    // pending, and such an account can't send yet.
    if (!sender || !this.#accounts.has(tx.Account)) return ['terNO_ACCOUNT', tx];
    const sequence = Number(tx.Sequence);
    // Pending payments count, so a second payment before the next ledger needs the next number,
    // and the same blob sent again gets tefPAST_SEQ.
    if (sequence !== sender.sequence) return [sequence < sender.sequence ? 'tefPAST_SEQ' : 'terPRE_SEQ', tx];
    if (this.#isLate(tx)) return ['tefMAX_LEDGER', tx];
    if (BigInt(tx.Fee) < BigInt(this.#fee)) return ['telINSUF_FEE_P', tx];
    if (this.#settingsOf(tx.Destination).requiresTag && tx.DestinationTag === undefined)
      return ['tecDST_TAG_NEEDED', tx];
    if (!this.#canPay(tx.Account, BigInt(tx.Amount) + BigInt(tx.Fee))) return ['tecUNFUNDED_PAYMENT', tx];
    if (!this.#current(tx.Destination) && BigInt(tx.Amount) < RESERVE) return ['tecNO_DST_INSUF_XRP', tx];
    this.#propose(tx);
    return ['tesSUCCESS', tx];
  }
}
