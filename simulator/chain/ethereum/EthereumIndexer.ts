/*
 * Simulates an Ethereum-like chain with accounts, nonces, gas and a few known token contracts, and
 * answers an indexer's requests about it. A transaction enters either signed, through send, or
 * made up, through pay and addPast; it waits until mineOne finds it ready, and #apply then works
 * out its result and changes the accounts. The list of transactions is the source of truth:
 * accounts hold just the effects of mined ones and can be rebuilt by applying the list again,
 * which is how blocks get replaced. Replies combine both, with waiting transactions counted on top
 * by #next.
 */
import { getAddress, isAddress, keccak256, Transaction as Signed, toUtf8Bytes } from 'ethers';
import { now } from '../../now.ts';
import { type Block, Blocks } from '../blocks.ts';
import {
  type ChainState,
  type Frame,
  type Line,
  type Payment,
  type Received,
  Refusal,
  type Transfer,
} from '../chain.ts';
import type { EthereumCoin } from '../coins.ts';
import { type AccountRequest, type HistoryEntry, Indexer } from '../Indexer.ts';
import { CONTRACTS, findToken, readCall, TOKENS, type Token, writeCall } from './contracts.ts';

/**
 * Addresses in here are lower-cased, as key() gives them, because they are compared as plain
 * strings.
 */
interface Transaction {
  txid: string;
  from: string;
  /**
   * For a token payment this is the contract; who gets the tokens is in transfer.
   */
  to: string;
  value: bigint;
  nonce: number;
  gasLimit: bigint;
  gasPrice: bigint;
  data: string;
  /** The tokens that it moves, read from the data. */
  transfer?: { token: Token; to: string; value: bigint };
  /** Its sender's coins lie outside of this chain. */
  isForeign?: boolean;
  /**
   * When it was made, and from mining on the time of its block.
   */
  time: number;
  /** What became of it; absent while it waits for a block. */
  mined?: { height: number; gasUsed: bigint; succeeded: boolean };
}

/**
 * The state after the mined transactions. What still waits isn't in here.
 */
interface Account {
  balance: bigint;
  tokens: Map<Token, bigint>;
  nonce: number;
}

/**
 * Payments without a sender or receiver take turns among this many made-up addresses.
 */
const STRANGERS = 8;
const GAS = 21_000n;
/** A receiver's first tokens need a new place in the contract's storage. */
const TOKEN_GAS = { first: 30_000n, more: 12_900n };
/**
 * Transactions on a page when the request names no size.
 */
const PAGE = 25;

/**
 * The form in which addresses serve as map keys and are compared, so addresses from outside have
 * to pass through here first.
 */
const key = (address: string): string => {
  if (!isAddress(address)) throw new Refusal(`${address} is no address.`);
  return address.toLowerCase();
};

/**
 * A transfer names the receiver in its data and goes to the token's contract. A deposit is the
 * other way round: its data names the token, and the pool that is called receives it. Anything
 * else gives undefined. The address has to be lower-cased already.
 */
const readTransfer = ({ to, data }: Pick<Transaction, 'to' | 'data'>): Transaction['transfer'] => {
  const isDeposit = to === CONTRACTS.pool;
  const call = readCall(isDeposit ? 'deposit' : 'transfer', data);
  const token = call && findToken(isDeposit ? call.address : to);
  return token && { token, to: isDeposit ? to : call.address, value: call.value };
};

/** Tokens, like many of the real ones, refuse to be sent to their own contract. */
const canSucceed = ({ to, transfer }: Pick<Transaction, 'to' | 'transfer'>): boolean =>
  to !== CONTRACTS.failing && (!transfer || transfer.to !== transfer.token.contract);

/** What a transaction costs before any contract runs: the base price and its data. */
const getIntrinsicGas = (data: string): bigint =>
  GAS + BigInt(Buffer.from(data.slice(2), 'hex').reduce((gas, byte) => gas + (byte === 0 ? 4 : 16), 0));

/**
 * An address can occur twice, for example when the pool is both called and paid, so whoever lists
 * by address has to remove duplicates.
 */
const touches = ({ from, to, transfer }: Transaction): string[] => [
  from,
  to,
  ...(transfer ? [transfer.to] : []),
];

const describeToken = ({ contract, ...token }: Token) => ({
  type: 'ERC20',
  contract: getAddress(contract),
  ...token,
});

/**
 * What waits sorts behind all blocks. Sorting is stable, so transactions of the same block keep
 * their order.
 */
const byHeight = (a: Transaction, b: Transaction) =>
  (a.mined?.height ?? Number.MAX_SAFE_INTEGER) - (b.mined?.height ?? Number.MAX_SAFE_INTEGER);

export class EthereumIndexer extends Indexer {
  readonly #blocks: Blocks;
  /** All transactions, oldest first. */
  #transactions: Transaction[] = [];
  /**
   * The same objects as in the full list, by each address they touch and in the same order, so
   * marking one as mined shows in both.
   */
  readonly #byAddress = new Map<string, Transaction[]>();
  readonly #accounts = new Map<string, Account>();
  /**
   * Numbers the made-up transactions, which keeps their ids apart and picks the stranger.
   */
  #paid = 0;

  constructor(
    override readonly coin: EthereumCoin,
    blocks = new Blocks(coin.shortcut),
  ) {
    super(coin);
    this.#blocks = blocks;
  }

  /**
   * Filtered anew at each access, so it reflects what was mined a moment ago.
   */
  get #pending(): Transaction[] {
    return this.#transactions.filter(({ mined }) => !mined);
  }

  state(): ChainState {
    const { height, hash } = this.tip();
    return { height, hash, pending: this.#pending.map(({ txid }) => txid) };
  }

  protected tip(): Block {
    return this.#blocks.tip;
  }

  protected blockAt(height: number): Block {
    return this.#blocks.at(height);
  }

  protected keyOf(address: string): string {
    return key(address);
  }

  /**
   * Hands out the stored object, made on first use, so that changes to it last. Plain look-ups
   * such as #holds leave no entry behind.
   */
  #account(address: string): Account {
    let account = this.#accounts.get(address);
    if (!account) {
      account = { balance: 0n, tokens: new Map(), nonce: 0 };
      this.#accounts.set(address, account);
    }
    return account;
  }

  /**
   * The block is added before transactions are chosen, because the least price depends on the new
   * height. An empty block takes nothing and leaves all that waits as it is.
   */
  protected mineOne(isEmpty?: boolean): void {
    const { height, time } = this.#blocks.add();
    const findNext = () => this.#pending.find((transaction) => this.#isReady(transaction));
    // Searched from the start each time: applying one transaction raises its sender's nonce, which
    // can make an earlier entry of the list ready. The loop ends because an applied transaction no
    // longer waits.
    for (let next = isEmpty ? undefined : findNext(); next; next = findNext()) {
      next.time = time;
      this.#apply(next, height);
    }
  }

  /**
   * The least price that the last block takes. Strangers fill every other block, so that the base fee rises by an eighth
   * and falls again. Without a base fee, blocks have room for everything until a fee is set.
   */
  get #leastPrice(): bigint {
    const fee = this.feeFor(1);
    // Nine tenths of the fee are enough here; with no fee set this is 0 and everything passes.
    if (!this.coin.hasBaseFee) return (BigInt(fee ?? 0) * 9n) / 10n;
    const base = BigInt(fee ?? this.coin.fee);
    // With a base of 20,000,000,000 wei, blocks of odd height ask for 22,500,000,000.
    return this.#blocks.height % 2 ? base + base / 8n : base;
  }

  /** What lies behind a gap in its sender's nonces waits, and so does what pays too little. */
  #isReady({ from, nonce, gasPrice, isForeign }: Transaction): boolean {
    // A made-up payment from a stranger is taken by the next block that isn't empty, whatever its
    // price.
    return isForeign || (nonce === this.#account(from).nonce && gasPrice >= this.#leastPrice);
  }

  /**
   * Depends on what the receiver holds at this moment: a token transfer costs 30,000 on top of the
   * data if that is nothing, otherwise 12,900. An estimate can therefore differ from what is used
   * once the call is mined.
   */
  #gasFor({ to, data }: Pick<Transaction, 'to' | 'data'>): bigint {
    const transfer = readTransfer({ to, data });
    const isFirst = !transfer || this.#holds(transfer.to, transfer.token) === 0n;
    const calls = findToken(to) || to === CONTRACTS.pool;
    return getIntrinsicGas(data) + (calls ? TOKEN_GAS[isFirst ? 'first' : 'more'] : 0n);
  }

  #holds(address: string, token: Token): bigint {
    return this.#accounts.get(address)?.tokens.get(token) ?? 0n;
  }

  /**
   * Carries out one transaction on the accounts and records the result. A failure is recorded as
   * well: the nonce still rises and the gas is still paid, but neither ether nor tokens move.
   */
  #apply(transaction: Transaction, height: number): void {
    const { from, to, value, transfer, gasLimit, gasPrice, isForeign } = transaction;
    const sender = this.#account(from);
    // Has to be worked out before tokens move, since the receiver's holdings decide the price.
    const gas = this.#gasFor(transaction);
    const hasGas = isForeign || gas <= gasLimit;
    // Running out of gas costs the whole limit. Failing for lack of tokens costs just the gas
    // needed.
    const gasUsed = hasGas ? gas : gasLimit;
    const hasTokens = !transfer || isForeign || this.#holds(from, transfer.token) >= transfer.value;
    const succeeded = hasGas && hasTokens && canSucceed(transaction);
    transaction.mined = { height, gasUsed, succeeded };
    sender.nonce++;
    // Strangers pay nothing, as their accounts here were never filled.
    if (!isForeign) sender.balance -= gasUsed * gasPrice;
    if (!succeeded) return;
    if (!isForeign) sender.balance -= value;
    this.#account(to).balance += value;
    if (!transfer) return;
    const { token } = transfer;
    // The receiver's holdings are read after this line, so a transfer to oneself comes out even:
    // 500 less 200 is 300, plus 200 is 500 again.
    if (!isForeign) sender.tokens.set(token, this.#holds(from, token) - transfer.value);
    this.#account(transfer.to).tokens.set(token, this.#holds(transfer.to, token) + transfer.value);
  }

  /**
   * Swaps the last blocks for empty ones. At height 105 with two blocks, the chain shrinks to 103,
   * what was mined in 104 and 105 waits again, and two new blocks bring it back to 105.
   */
  protected replaceBlocks(blocks: number): void {
    this.#blocks.remove(blocks);
    // Nobody undoes: what remains is done once more.
    this.#accounts.clear();
    for (const transaction of this.#transactions) {
      // Read before the result is cleared; a waiting transaction gets infinity and so keeps
      // waiting.
      const height = transaction.mined?.height ?? Number.POSITIVE_INFINITY;
      transaction.mined = undefined;
      if (height <= this.#blocks.height) this.#apply(transaction, height);
    }
    // Only now, because the loop compares with the shortened chain's height.
    for (let i = 0; i < blocks; i++) this.#blocks.add();
  }

  /**
   * Stores without telling anybody, which is why addPast calls it directly.
   */
  #store(transaction: Transaction): void {
    this.#transactions.push(transaction);
    // The set keeps a payment to oneself from being listed twice.
    for (const address of new Set(touches(transaction))) {
      const list = this.#byAddress.get(address);
      if (list) list.push(transaction);
      else this.#byAddress.set(address, [transaction]);
    }
  }

  #add(transaction: Transaction): void {
    this.#store(transaction);
    this.tellTransaction(touches(transaction), () => this.#describe(transaction));
  }

  /**
   * Leaves the accounts alone, so it is right just for transactions that still wait. Both callers
   * pass such ones.
   */
  #remove(transaction: Transaction): void {
    this.#transactions = this.#transactions.filter((other) => other !== transaction);
    for (const address of touches(transaction)) {
      const list = this.#byAddress.get(address) ?? [];
      this.#byAddress.set(
        address,
        list.filter((other) => other !== transaction),
      );
    }
  }

  /**
   * Builds a transaction that nobody signed. Its id follows from the coin and a running number,
   * and a missing side is filled with a stranger; without a sender it is foreign and needs no
   * funds.
   */
  #makeUp({ from, to, amount, token }: Transfer): Transaction {
    const number = this.#paid++;
    const hash = (name: string) => keccak256(toUtf8Bytes(`${this.coin.shortcut} ${name}`));
    // "0x" and 40 hex digits are the length of an address.
    const stranger = hash(`stranger ${number % STRANGERS}`).slice(0, 42);
    const [sender, receiver] = [key(from ?? stranger), key(to ?? stranger)];
    // A token payment carries no ether: the amount is in the data, and the contract is what gets
    // called.
    const call = token
      ? { to: TOKENS[token].contract, value: 0n, data: writeCall('transfer', receiver, BigInt(amount)) }
      : { to: receiver, value: BigInt(amount), data: '0x' };
    return {
      ...call,
      txid: hash(`payment ${number}`),
      from: sender,
      isForeign: !from,
      nonce: this.#next(sender).nonce,
      gasLimit: this.#gasFor(call),
      gasPrice: BigInt(this.coin.fee),
      transfer: readTransfer(call),
      time: now(),
    };
  }

  pay({ address, ...worth }: Payment): void {
    this.#add(this.#makeUp({ to: address, ...worth }));
  }

  /**
   * Transfers have to come oldest first, since each is checked against the balance that the ones
   * before it have left.
   */
  addPast(transfers: Transfer[]): void {
    for (const entry of transfers) {
      const transaction = this.#makeUp(entry);
      const { from, value, gasLimit, gasPrice, isForeign } = transaction;
      if (!isForeign && this.#next(from).balance < value + gasLimit * gasPrice) {
        throw new Refusal(`${entry.from} can't pay ${entry.amount} at that time.`);
      }
      // The time is rounded down to a block. With blocks 600 seconds apart and 100 at the start, a
      // transfer from 900 seconds before it lands in block 98, whose time is 1,200 seconds before
      // the start. Without a time it is stored as waiting.
      if (entry.time !== undefined) {
        const { height, time } = this.#blocks.before(this.#blocks.heightAt(entry.time));
        transaction.time = time;
        this.#apply(transaction, height);
      }
      this.#store(transaction);
    }
    // Past transactions were appended behind later ones, so the lists are put in order again.
    // Replies and replaceBlocks go by that order.
    for (const list of [this.#transactions, ...this.#byAddress.values()]) list.sort(byHeight);
  }

  /**
   * The id has to be that of a waiting transaction. Later nonces of the same sender stay and wait
   * behind the gap.
   */
  drop(txid: string): void {
    this.#remove(this.#pending.find((other) => other.txid === txid)!);
  }

  receivedBy(address: string): Received[] {
    const own = key(address);
    return (this.#byAddress.get(own) ?? []).flatMap(({ txid, from, to, value, data, transfer, mined }) => {
      const tokens = transfer?.to === own ? transfer : undefined;
      // A waiting transaction has no result yet and counts. A call that merely goes to a token's
      // contract doesn't count for the account it pays unless that account is named as the
      // receiver.
      if (mined?.succeeded === false || (to !== own && !tokens)) return [];
      return {
        txid,
        from,
        data,
        amount: tokens?.value ?? value,
        token: tokens?.token.contract,
        isMined: Boolean(mined),
      };
    });
  }

  /** Balance and first free nonce once all that waits is done, and what can be spent until then. */
  #next(address: string): { balance: bigint; nonce: number; funds: bigint } {
    const { balance, nonce } = this.#accounts.get(address) ?? { balance: 0n, nonce: 0 };
    // Each waiting transaction reserves its full gas limit, not what it will probably use.
    // Incoming payments raise the balance, but not the funds until they are mined.
    const next = { balance, nonce, funds: balance };
    const pending = (this.#byAddress.get(address) ?? []).filter(({ mined }) => !mined);
    const own = pending.filter(({ from }) => from === address);
    for (const { value, gasLimit, gasPrice } of own) next.funds -= value + gasLimit * gasPrice;
    next.balance = next.funds;
    for (const { to, value } of pending) if (to === address) next.balance += value;
    const taken = new Set(own.map((transaction) => transaction.nonce));
    // Stops at the first gap: with a mined nonce of 1, waiting nonces 1 and 2 give 3, while 2
    // alone gives 1.
    while (taken.has(next.nonce)) next.nonce++;
    return next;
  }

  /**
   * Takes a signed transaction, with or without "0x", and queues it. Every check comes before the
   * first change, so a refused one leaves the queue as it was.
   */
  protected send(hex: string): string {
    let signed: Signed;
    try {
      signed = Signed.from(hex.startsWith('0x') ? hex : `0x${hex}`);
    } catch (error) {
      throw new Refusal(`The transaction can't be read: ${(error as Error).message}`);
    }
    if (!signed.from || !signed.hash) throw new Refusal('The transaction is not signed.');
    if (signed.chainId !== BigInt(this.coin.chainId)) {
      throw new Refusal(`It is signed for chain ${signed.chainId}, this is ${this.coin.chainId}.`);
    }
    if (!signed.to) throw new Refusal('Contracts are not made here.');
    const from = key(signed.from);
    const to = key(signed.to);
    // Newer transactions name a maximum fee instead of a price, and it is then treated as the
    // price paid.
    const gasPrice = signed.gasPrice ?? signed.maxFeePerGas ?? 0n;
    // Covers just the base price and the data. A limit too low for the contract's part is accepted
    // and fails when mined.
    if (signed.gasLimit < getIntrinsicGas(signed.data)) {
      throw new Refusal('intrinsic gas too low');
    }

    const rival = this.#pending.find((other) => other.from === from && other.nonce === signed.nonce);
    if (rival && rival.txid === signed.hash) throw new Refusal('already known');
    // A replacement has to offer a tenth more, reckoned in whole numbers: against 100, 110 passes
    // and 109 doesn't.
    if (rival && gasPrice * 10n < rival.gasPrice * 11n) {
      throw new Refusal('replacement transaction underpriced');
    }
    // Compared with the mined nonce, so a nonce further ahead is accepted and waits for those
    // before it.
    const { nonce } = this.#account(from);
    if (signed.nonce < nonce)
      throw new Refusal(`nonce too low: next nonce ${nonce}, tx nonce ${signed.nonce}`);
    // What the replaced transaction had reserved is available again: with 100 in the account and
    // 30 reserved, the new one may cost 100, not 70.
    const freed = rival ? rival.value + rival.gasLimit * rival.gasPrice : 0n;
    if (this.#next(from).funds + freed < signed.value + signed.gasLimit * gasPrice) {
      throw new Refusal('insufficient funds for gas * price + value');
    }
    if (rival) this.#remove(rival);
    this.#add({
      txid: signed.hash,
      from,
      to,
      value: signed.value,
      nonce: signed.nonce,
      gasLimit: signed.gasLimit,
      gasPrice,
      data: signed.data,
      transfer: readTransfer({ to, data: signed.data }),
      time: now(),
    });
    return signed.hash;
  }

  /**
   * Without a call it tells just the price per gas; with one, also the gas needed now, or it
   * refuses as a node would when the call reverts.
   */
  protected estimate({ specific }: Frame, blocks: number): Frame {
    const feePerUnit = this.feeFor(blocks) ?? String(this.coin.fee);
    if (!specific) return { feePerUnit };
    const { from, to = '', data = '' } = specific as { from?: string; to?: string; data?: string };
    // Brought into the form of stored transactions, since contracts are recognised by comparing
    // strings.
    const call = { to: to.toLowerCase(), data: `0x${data.replace(/^0x/, '')}` };
    const transfer = readTransfer(call);
    // Holdings are checked only if the request says who would send.
    const lacksTokens = from && transfer && this.#holds(key(from), transfer.token) < transfer.value;
    if (lacksTokens || !canSucceed({ ...call, transfer })) throw new Refusal('execution reverted');
    return { feePerUnit, feeLimit: String(this.#gasFor(call)) };
  }

  protected getTransaction(txid: string): Frame {
    const transaction = this.#transactions.find((other) => other.txid === txid.toLowerCase());
    if (!transaction) throw new Refusal(`Transaction ${txid} not found.`);
    return this.#describe(transaction);
  }

  #describe({
    txid,
    from,
    to,
    value,
    nonce,
    gasLimit,
    gasPrice,
    data,
    transfer,
    time,
    mined,
  }: Transaction): Frame {
    // Waiting transactions show height -1, no confirmations, no fees and status -1; mined ones
    // have status 1, or 0 if they failed. A block counts as its own first confirmation, so one
    // mined in 103 has three at height 105. Tokens of a failed call are left out, as they never
    // moved.
    return {
      txid,
      vin: [{ n: 0, addresses: [getAddress(from)], isAddress: true }],
      vout: [{ n: 0, value: String(value), addresses: [getAddress(to)], isAddress: true }],
      blockHash: mined && this.blockAt(mined.height).hash,
      blockHeight: mined?.height ?? -1,
      confirmations: mined ? this.#blocks.height - mined.height + 1 : 0,
      blockTime: time,
      value: String(value),
      fees: String((mined?.gasUsed ?? 0n) * gasPrice),
      tokenTransfers:
        transfer && mined?.succeeded !== false
          ? [
              {
                type: 'ERC20',
                from: getAddress(from),
                to: getAddress(transfer.to),
                token: getAddress(transfer.token.contract),
                name: transfer.token.name,
                symbol: transfer.token.symbol,
                decimals: transfer.token.decimals,
                value: String(transfer.value),
              },
            ]
          : undefined,
      ethereumSpecific: {
        status: mined ? Number(mined.succeeded) : -1,
        nonce,
        gasLimit: Number(gasLimit),
        gasUsed: mined && Number(mined.gasUsed),
        gasPrice: String(gasPrice),
        data,
      },
    };
  }

  protected getAccount(request: AccountRequest, { countsBlocks }: Line): Frame {
    const { descriptor, details = 'txs', contractFilter, from = 0, to, pageSize, page = 1 } = request;
    const address = key(descriptor);
    const { balance, nonce } = this.#accounts.get(address) ?? { balance: 0n, nonce: 0 };
    // For a line that counts only blocks, the unconfirmed balance is 0 and waiting nonces are
    // ignored.
    const next = countsBlocks ? { balance, nonce } : this.#next(address);
    const all = this.#byAddress.get(address) ?? [];
    const filter = contractFilter && key(contractFilter);
    // A filter narrows the transactions and the counts of mined ones; the number of unconfirmed
    // ones still covers the whole account.
    const wanted = filter ? all.filter(({ transfer }) => transfer?.token.contract === filter) : all;
    const mined = wanted.filter(({ mined }) => mined);
    // A token that is asked for by name is told of even when the account has never had any.
    const tokens = Object.values(TOKENS).flatMap((token) => {
      const transfers = mined.filter(({ transfer }) => transfer?.token === token).length;
      if (transfers === 0 && token.contract !== filter) return [];
      return { ...describeToken(token), transfers, balance: String(this.#holds(address, token)) };
    });
    const ownToken = findToken(address);

    // A size of 0 means the default, and 1,000 is the most.
    const size = Math.min(pageSize || PAGE, 1000);
    // Both ends of the range are included, and an upper end of 0 means none.
    const inRange = mined.filter(
      ({ mined }) => mined!.height >= from && mined!.height <= (to || Number.POSITIVE_INFINITY),
    );
    const totalPages = Math.max(1, Math.ceil(inRange.length / size));
    // A page outside the range becomes the nearest one. With 60 transactions and 25 to a page
    // there are 3 pages; asking for page 9 gives the third, with the 10 oldest.
    const index = Math.min(Math.max(1, page), totalPages);
    // These come on top of the first page's size, and are left out when the request ends at a
    // certain block.
    const waiting = index === 1 && !to ? wanted.filter(({ mined }) => !mined) : [];
    return {
      address: getAddress(address),
      balance: String(balance),
      unconfirmedBalance: String(next.balance - balance),
      nonce: String(next.nonce),
      txs: mined.length,
      unconfirmedTxs: all.filter(({ mined }) => !mined).length,
      nonTokenTxs: mined.filter(({ transfer }) => !transfer).length,
      erc20Contract: ownToken && describeToken(ownToken),
      tokens: details !== 'basic' && tokens.length > 0 ? tokens : undefined,
      ...(details === 'txs'
        ? {
            page: index,
            totalPages,
            itemsOnPage: size,
            transactions: [
              ...waiting.toReversed(),
              ...inRange.toReversed().slice((index - 1) * size, index * size),
            ].map((transaction) => this.#describe(transaction)),
          }
        : {}),
    };
  }

  protected getUnspent(): Frame[] {
    throw new Refusal(`${this.coin.name} has no unspent outputs.`);
  }

  protected getHistory(descriptor: string): HistoryEntry[] {
    const address = key(descriptor);
    return (this.#byAddress.get(address) ?? []).flatMap(({ from, to, value, gasPrice, time, mined }) => {
      if (!mined) return [];
      // A failed transaction moves nothing, yet its sender still spent the gas. Token amounts
      // don't appear here, as the history is in ether.
      const moved = mined.succeeded ? value : 0n;
      const isOwn = from === address;
      return {
        time,
        sent: isOwn ? moved + mined.gasUsed * gasPrice : 0n,
        received: to === address ? moved : 0n,
        sentToSelf: isOwn && to === address ? moved : 0n,
      };
    });
  }
}
