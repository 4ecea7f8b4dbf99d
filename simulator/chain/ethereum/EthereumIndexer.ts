import { getAddress, isAddress, keccak256, Transaction as Signed, toUtf8Bytes } from 'ethers';
import { type Block, Blocks } from '../blocks.ts';
import { type ChainState, type Frame, now, type Payment, Refusal } from '../chain.ts';
import type { EthereumCoin } from '../coins.ts';
import { type AccountRequest, type HistoryEntry, Indexer } from '../Indexer.ts';

interface Transaction {
  txid: string;
  from: string;
  to: string;
  value: bigint;
  nonce: number;
  gasLimit: bigint;
  gasPrice: bigint;
  data: string;
  /** A payment in the token, read from the data. */
  transfer?: { to: string; value: bigint };
  time: number;
  /** What became of it; absent while it waits for a block. */
  mined?: { height: number; gasUsed: bigint; succeeded: boolean };
}

interface Account {
  balance: bigint;
  tokens: bigint;
  nonce: number;
}

const token = {
  contract: '0x7c9E1D5A0b3F4826E8aD2c6B91f05E3d4A8b7C60'.toLowerCase(),
  name: 'Local Token',
  symbol: 'LOC',
  decimals: 6,
};
const SOMEBODY = '0x00000000000000000000000000000000005a4e42';
const TRANSFER = '0xa9059cbb';
const GAS = 21_000n;
const TOKEN_GAS = 30_000n;
const PAGE = 25;

const key = (address: string): string => {
  if (!isAddress(address)) throw new Refusal(`${address} is no address.`);
  return address.toLowerCase();
};

const readTransfer = ({ to, data }: Pick<Transaction, 'to' | 'data'>): Transaction['transfer'] => {
  const call = new RegExp(`^${TRANSFER}0{24}(.{40})(.{64})$`).exec(data);
  return to === token.contract && call ? { to: `0x${call[1]}`, value: BigInt(`0x${call[2]}`) } : undefined;
};

/** What a call costs: the base price, its data, and the token's own work. */
const getGas = (to: string, data: string): bigint => {
  const bytes = Buffer.from(data.slice(2), 'hex');
  const dataGas = bytes.reduce((gas, byte) => gas + (byte === 0 ? 4 : 16), 0);
  return GAS + BigInt(dataGas) + (to === token.contract ? TOKEN_GAS : 0n);
};

const touches = ({ from, to, transfer }: Transaction): string[] => [
  from,
  to,
  ...(transfer ? [transfer.to] : []),
];

export class EthereumIndexer extends Indexer {
  readonly #blocks: Blocks;
  /** All transactions, oldest first. */
  #transactions: Transaction[] = [];
  readonly #byAddress = new Map<string, Transaction[]>();
  readonly #accounts = new Map<string, Account>();
  #paid = 0;

  constructor(override readonly coin: EthereumCoin) {
    super(coin);
    this.#blocks = new Blocks(coin.shortcut);
  }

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

  #account(address: string): Account {
    let account = this.#accounts.get(address);
    if (!account) {
      account = { balance: 0n, tokens: 0n, nonce: 0 };
      this.#accounts.set(address, account);
    }
    return account;
  }

  protected mineOne(): void {
    const pending = this.#pending;
    const { height, time } = this.#blocks.add();
    for (const transaction of pending) {
      transaction.time = time;
      this.#apply(transaction, height);
    }
  }

  #apply(transaction: Transaction, height: number): void {
    const { from, to, value, transfer, gasLimit, gasPrice, data } = transaction;
    const sender = this.#account(from);
    const isSomebody = from === SOMEBODY;
    const gas = getGas(to, data);
    const hasGas = gas <= gasLimit;
    const gasUsed = hasGas ? gas : gasLimit;
    const succeeded = hasGas && (!transfer || isSomebody || sender.tokens >= transfer.value);
    transaction.mined = { height, gasUsed, succeeded };
    sender.nonce++;
    if (!isSomebody) sender.balance -= gasUsed * gasPrice;
    if (!succeeded) return;
    if (!isSomebody) sender.balance -= value;
    this.#account(to).balance += value;
    if (!transfer) return;
    if (!isSomebody) sender.tokens -= transfer.value;
    this.#account(transfer.to).tokens += transfer.value;
  }

  protected replaceBlocks(blocks: number): void {
    this.#blocks.remove(blocks);
    // Nobody undoes: what remains is done once more.
    this.#accounts.clear();
    for (const transaction of this.#transactions) {
      const height = transaction.mined?.height ?? Number.POSITIVE_INFINITY;
      transaction.mined = undefined;
      if (height <= this.tip().height) this.#apply(transaction, height);
    }
    for (let i = 0; i < blocks; i++) this.#blocks.add();
  }

  #add(transaction: Transaction): void {
    this.#transactions.push(transaction);
    for (const address of new Set(touches(transaction))) {
      const list = this.#byAddress.get(address);
      if (list) list.push(transaction);
      else this.#byAddress.set(address, [transaction]);
    }
    this.tellTransaction(touches(transaction), () => this.#describe(transaction));
  }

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

  pay({ address, amount, token: inTokens }: Payment): void {
    const receiver = key(address);
    const value = BigInt(amount);
    const nonce = this.#paid++;
    const words = [receiver.slice(2), value.toString(16)].map((word) => word.padStart(64, '0'));
    const call = inTokens
      ? { to: token.contract, value: 0n, data: `${TRANSFER}${words.join('')}` }
      : { to: receiver, value, data: '0x' };
    this.#add({
      ...call,
      txid: keccak256(toUtf8Bytes(`${this.coin.shortcut} payment ${nonce}`)),
      from: SOMEBODY,
      nonce,
      gasLimit: 100_000n,
      gasPrice: BigInt(this.coin.fee),
      transfer: readTransfer(call),
      time: now(),
    });
  }

  /** Balance and next nonce once all that waits is done. */
  #next(address: string): { balance: bigint; nonce: number } {
    const { balance, nonce } = this.#accounts.get(address) ?? { balance: 0n, nonce: 0 };
    const next = { balance, nonce };
    for (const transaction of this.#byAddress.get(address) ?? []) {
      if (transaction.mined) continue;
      if (transaction.to === address) next.balance += transaction.value;
      if (transaction.from !== address) continue;
      next.nonce++;
      next.balance -= transaction.value + transaction.gasLimit * transaction.gasPrice;
    }
    return next;
  }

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
    const gasPrice = signed.gasPrice ?? signed.maxFeePerGas ?? 0n;
    if (signed.gasLimit < getGas(to, signed.data) - (to === token.contract ? TOKEN_GAS : 0n)) {
      throw new Refusal('intrinsic gas too low');
    }

    const rival = this.#pending.find((other) => other.from === from && other.nonce === signed.nonce);
    if (rival && rival.txid === signed.hash) throw new Refusal('already known');
    if (rival && gasPrice * 10n < rival.gasPrice * 11n) {
      throw new Refusal('replacement transaction underpriced');
    }
    const next = this.#next(from);
    if (!rival && signed.nonce !== next.nonce) {
      const fault = signed.nonce < next.nonce ? 'low' : 'high';
      throw new Refusal(`nonce too ${fault}: it is ${signed.nonce}, the next one ${next.nonce}`);
    }
    const freed = rival ? rival.value + rival.gasLimit * rival.gasPrice : 0n;
    if (next.balance + freed < signed.value + signed.gasLimit * gasPrice) {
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

  protected estimate({ specific }: Frame, _: number): Frame {
    const call = specific as { to?: string; data?: string } | undefined;
    return {
      feePerUnit: this.fee ?? String(this.coin.fee),
      feeLimit: call ? String(getGas((call.to ?? '').toLowerCase(), call.data || '0x')) : undefined,
    };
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
    const { contract, ...tokenFields } = token;
    return {
      txid,
      vin: [{ n: 0, addresses: [getAddress(from)], isAddress: true }],
      vout: [{ n: 0, value: String(value), addresses: [getAddress(to)], isAddress: true }],
      blockHash: mined && this.blockAt(mined.height).hash,
      blockHeight: mined?.height ?? -1,
      confirmations: mined ? this.tip().height - mined.height + 1 : 0,
      blockTime: time,
      value: String(value),
      fees: String((mined?.gasUsed ?? 0n) * gasPrice),
      tokenTransfers: transfer && [
        {
          type: 'ERC20',
          from: getAddress(from),
          to: getAddress(transfer.to),
          token: getAddress(contract),
          ...tokenFields,
          value: String(transfer.value),
        },
      ],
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

  protected getAccount(request: AccountRequest): Frame {
    const { descriptor, details = 'txs', contractFilter, from = 0, to, pageSize, page = 1 } = request;
    const address = key(descriptor);
    const { balance, tokens } = this.#accounts.get(address) ?? { balance: 0n, tokens: 0n };
    const next = this.#next(address);
    const all = this.#byAddress.get(address) ?? [];
    const isOfToken = ({ transfer }: Transaction) => transfer !== undefined;
    const wanted = contractFilter && key(contractFilter) === token.contract ? all.filter(isOfToken) : all;
    const mined = wanted.filter(({ mined }) => mined);
    const transfers = all.filter((entry) => entry.mined && isOfToken(entry)).length;
    const { contract, ...tokenFields } = token;
    const erc20 = { type: 'ERC20', contract: getAddress(contract), ...tokenFields };

    const size = Math.min(pageSize || PAGE, 1000);
    const inRange = mined.filter(
      ({ mined }) => mined!.height >= from && mined!.height <= (to || Number.POSITIVE_INFINITY),
    );
    const totalPages = Math.max(1, Math.ceil(inRange.length / size));
    const index = Math.min(Math.max(1, page), totalPages);
    const waiting = index === 1 && !to ? wanted.filter(({ mined }) => !mined) : [];
    return {
      address: getAddress(address),
      balance: String(balance),
      unconfirmedBalance: String(next.balance - balance),
      nonce: String(next.nonce),
      txs: mined.length,
      unconfirmedTxs: all.filter(({ mined }) => !mined).length,
      nonTokenTxs: mined.length - mined.filter(isOfToken).length,
      erc20Contract: address === token.contract ? erc20 : undefined,
      tokens:
        details !== 'basic' && transfers > 0 ? [{ ...erc20, transfers, balance: String(tokens) }] : undefined,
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
