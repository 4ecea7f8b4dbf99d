import { randomBytes } from 'node:crypto';
import { encodeAccountID } from 'ripple-address-codec';
import { scripts, toAddress } from '../../chain/bitcoin/addresses.ts';
import type { Chains } from '../../chain/Chains.ts';
import { type Received, Refusal } from '../../chain/chain.ts';
import { TOKENS } from '../../chain/ethereum/contracts.ts';
import { toUnits } from '../../chain/units.ts';
import { now } from '../../now.ts';
import { assetOf } from './assets.ts';
import type { Manners } from './manners.ts';

/** So much of an asset, at an address. */
export interface Leg {
  ticker: string;
  amount: string;
  address: string;
  tag?: number;
}

export interface Deposit extends Leg {
  /** Only this sender's payments count. */
  from?: string;
  /** What had reached the address before the order. */
  earlier: string[];
}

export interface Order {
  /** The `paymentId` of a purchase or a voucher, the `orderId` of the others. */
  id: string;
  kind?: 'buy' | 'sell' | 'exchange' | 'swap' | 'voucher';
  /** The API key that made it. */
  key?: string;
  status: string;
  error?: string;
  deposit?: Deposit;
  payout?: Leg;
  isPaidOut?: boolean;
  /** Each look at an order takes it one step further, so that every status shows whatever the clock does. */
  next?(trade: object): Promise<string>;
}

const FINAL = ['SUCCESS', 'ERROR', 'BLOCKED', 'CANCELLED', 'REFUNDED', 'KYC'];
const XRP_RESERVE = '10000000';

/** The trades of all providers, and their dealings with the local chains. */
export class Orders {
  readonly all = new Map<string, Order>();
  manners: Manners = {};
  /** By order, what a look was answered that a later one may repeat. */
  readonly #told = new Map<string, Pick<Order, 'status' | 'error'>>();

  constructor(readonly chains: Chains) {}

  add(order: Order): Order {
    // Two requests for one trade may overlap: the first one counts.
    if (!this.all.has(order.id)) this.all.set(order.id, order);
    return this.get(order.id, order.key);
  }

  get(id: string | undefined, key: string | undefined): Order {
    const order = this.all.get(id ?? '');
    if (!order || (order.key && order.key !== key)) throw new Refusal(`This account has no trade ${id}.`);
    return order;
  }

  async watch(id: string | undefined, key: string, trade: object): Promise<Pick<Order, 'status' | 'error'>> {
    const order = this.get(id, key);
    const { statuses, expires } = this.manners;
    const told = this.#told.get(order.id);
    this.#told.delete(order.id);
    if (told && statuses) return told;

    const { status, error } = order;
    const step = async () => {
      if (order.next && !FINAL.includes(order.status)) await this.setStatus(order, await order.next(trade));
    };
    if (expires && order.deposit && (await this.paymentsTo(order.deposit)).length === 0)
      Object.assign(order, { status: 'ERROR', error: 'The order has expired.' });
    await step();
    if (statuses === 'skipped') await step();
    const now = { status: order.status, error: order.error };
    if (statuses === 'repeated') this.#told.set(order.id, now);
    if (statuses === 'disordered' && now.status !== status) this.#told.set(order.id, { status, error });
    return now;
  }

  async setStatus(order: Order, status: string): Promise<void> {
    order.status = status;
    if (status !== 'SUCCESS' || !order.payout || order.isPaidOut) return;
    order.isPaidOut = true;
    const { ticker, amount, address, tag } = order.payout;
    const { decimals, token } = assetOf(ticker);
    try {
      const payment = { address, amount: String(toUnits(amount, decimals)), token, tag };
      (await this.#served(ticker))?.server.history.change((chain) => chain.pay(payment));
    } catch (error) {
      Object.assign(order, { status: 'ERROR', error: (error as Error).message, isPaidOut: false });
    }
  }

  #served(ticker: string) {
    return this.chains.get(assetOf(ticker).chain ?? '');
  }

  /** Refuses an address that the asset's chain doesn't know; assets without a chain take any. */
  async receivedBy(ticker: string, address: string | undefined): Promise<Received[]> {
    if (!address) throw new Refusal('An address is missing.');
    return (await this.#served(ticker))?.server.chain.receivedBy(address) ?? [];
  }

  async expect(leg: Leg & Pick<Deposit, 'from'>): Promise<Deposit> {
    return { ...leg, earlier: (await this.receivedBy(leg.ticker, leg.address)).map(({ txid }) => txid) };
  }

  /** A new address that waits for this payment. */
  async openDeposit(ticker: string, amount: string, tag?: number): Promise<Deposit> {
    const served = await this.#served(ticker);
    if (!served) throw new Refusal(`${ticker} can't be paid in.`);
    const { coin, server } = served;
    const hash = randomBytes(20);
    let address: string;
    if (coin.kind === 'bitcoin') address = toAddress(coin, scripts.toWitness(0, hash))!;
    else if (coin.kind === 'ethereum') address = (await import('ethers')).getAddress(hash.toString('hex'));
    else {
      address = encodeAccountID(hash);
      const opening = { time: now(), to: address, amount: XRP_RESERVE };
      server.history.change((chain) => chain.addPast([opening]));
      server.history.change((chain) => chain.setAccount!({ address, requiresTag: tag !== undefined }));
    }
    return this.expect({ ticker, amount, address, tag });
  }

  /** Every payment to a deposit address, right or wrong. */
  async paymentsTo({ ticker, address, from, earlier }: Deposit): Promise<Received[]> {
    return (await this.receivedBy(ticker, address)).filter(
      (payment) => !earlier.includes(payment.txid) && (!from || payment.from === from.toLowerCase()),
    );
  }

  /** How far the agreed amount of the agreed asset has come. */
  async progressOf(deposit: Deposit): Promise<'missing' | 'pending' | 'mined'> {
    const { decimals, token } = assetOf(deposit.ticker);
    const contract = token && TOKENS[token].contract;
    const right = (await this.paymentsTo(deposit)).filter(
      (payment) => payment.token === contract && (deposit.tag === undefined || payment.tag === deposit.tag),
    );
    const covers = (payments: Received[]) =>
      payments.reduce((sum, { amount }) => sum + amount, 0n) >= toUnits(deposit.amount, decimals);
    if (covers(right.filter(({ isMined }) => isMined))) return 'mined';
    return covers(right) ? 'pending' : 'missing';
  }
}
