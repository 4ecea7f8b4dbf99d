/*
 * Plays a swap through the pool contract from quote to settlement. trade registers the order with
 * its expected deposit and answers with the transaction that the client should sign next, either
 * an approval or the swap itself. From then on the order's next callback runs #next, which judges
 * the hashes in the client's record against the chain and gives the new status. Both work out the
 * allowance through #allowance, which first takes in approvals that have been mined since the last
 * call, so the order and its answer rest on the same figure.
 */
import { Refusal } from '../../chain/chain.ts';
import { CONTRACTS, readCall, TOKENS, writeCall } from '../../chain/ethereum/contracts.ts';
import { toUnits } from '../../chain/units.ts';
import { assetOf, readAmount, writeAmount } from './assets.ts';
import type { Order, Orders } from './Orders.ts';
import type { ExchangeRequest, ExchangeTrade } from './records.ts';

/**
 * The largest 256-bit number. It stands for an endless approval and also for coins that need none,
 * and it is never reduced.
 */
const UNLIMITED = 2n ** 256n - 1n;

/** Trades through the pool contract. The chain runs no contracts, so the allowances are kept here. */
export class Swaps {
  /**
   * Keyed by lower-case owner and ticker, so differently written forms of one address share an
   * entry. Values are in the token's smallest unit.
   */
  readonly #allowances = new Map<string, bigint>();
  /** The approvals and swaps that the allowances already count. */
  readonly #counted = new Set<string>();

  constructor(readonly orders: Orders) {}

  /**
   * Replaces the allowance instead of adding to it, as an approval does in ERC-20: 100 and then 40
   * leaves 40.
   */
  allow(owner: string, ticker: string, units: bigint): void {
    this.#allowances.set(`${owner.toLowerCase()} ${ticker}`, units);
  }

  /**
   * Gives true the first time it sees an id and false afterwards. Transaction ids of approvals and
   * ids of orders share the one set.
   */
  #countOnce(id: string): boolean {
    const isNew = !this.#counted.has(id);
    this.#counted.add(id);
    return isNew;
  }

  async #allowance(owner: string, ticker: string): Promise<bigint> {
    const { token } = assetOf(ticker);
    // A coin that is no token is sent along with the call, so no allowance can hold it back.
    if (!token) return UNLIMITED;
    for (const { txid, from, data, isMined } of await this.orders.receivedBy(
      ticker,
      TOKENS[token].contract,
    )) {
      // An approval that is still pending is passed over without being counted, so a later call
      // can pick it up once it is mined.
      const approval = isMined ? readCall('approve', data!) : undefined;
      // Without the count, each call would apply old approvals again and undo what swaps have
      // used: after an approval of 100 and a swap of 30, the 70 left would turn back into 100. The
      // pool is tested first, so approvals for other spenders are not marked.
      if (approval?.address === CONTRACTS.pool && this.#countOnce(txid))
        this.allow(from!, ticker, approval.value);
    }
    return this.#allowances.get(`${owner.toLowerCase()} ${ticker}`) ?? 0n;
  }

  /** The client's record names the transactions, also when the request that told of them was lost. */
  async #next(order: Order, { receiveTxHash, approvalSendTxHash }: Partial<ExchangeTrade>): Promise<string> {
    const deposit = order.deposit!;
    const { ticker, from = '' } = deposit;
    const { decimals, token } = assetOf(ticker);
    const allowance = await this.#allowance(from, ticker);
    // Negative when the allowance doesn't cover the deposit.
    const left = allowance - toUnits(deposit.amount, decimals);
    const fail = (error: string) => {
      order.error = error;
      return 'ERROR';
    };

    // The swap comes before the approval because a record may name both, and then the later step
    // decides. The hash only tells that the swap was sent; its progress is read from the deposit.
    if (receiveTxHash) {
      const progress = await this.orders.progressOf(deposit);
      if (progress === 'missing') return fail('The swap failed on the chain.');
      if (progress === 'pending') return 'CONFIRMING';
      // The first look that finds the swap mined settles it. Later looks keep the status, so the
      // allowance is not used up twice.
      if (!this.#countOnce(order.id)) return order.status;
      if (left < 0n) return fail('The contract was not allowed to take the tokens.');
      if (allowance !== UNLIMITED) this.allow(from, ticker, left);
      return 'SUCCESS';
    }
    if (approvalSendTxHash && token) {
      const calls = await this.orders.receivedBy(ticker, TOKENS[token].contract);
      const approval = calls.find(({ txid }) => txid === approvalSendTxHash);
      if (!approval) return fail('The approval failed on the chain.');
      if (!approval.isMined) return 'APPROVAL_PENDING';
    }
    // A mined approval is already part of the allowance here. One that was too small therefore
    // leads back to APPROVAL_REQ.
    return left < 0n ? 'APPROVAL_REQ' : 'CONFIRM';
  }

  /** Every step of a swap: the answer is the whole record, with the transaction to sign next. */
  async trade(
    offer: ExchangeTrade,
    { trade, receiveAddress, refundAddress }: ExchangeRequest,
    key: string,
  ): Promise<ExchangeTrade> {
    const { orderId, send, sendStringAmount: amount, receive, receiveStringAmount: offered = '0' } = offer;
    const {
      approvalType,
      approvalSendTxHash,
      receiveTxHash,
      swapSlippage = '1',
      fromAddress: from = refundAddress,
    } = trade;
    const slippage = readAmount(swapSlippage);
    if (slippage < 0.01 || slippage > 50) throw new Refusal('The slippage must be between 0.01 and 50 %.');
    await this.orders.receivedBy(send, from);
    const { getAddress, ZeroAddress } = await import('ethers');
    const order: Order = this.orders.add({
      id: orderId,
      kind: 'swap',
      key,
      status: 'CONFIRM',
      deposit: await this.orders.expect({ ticker: send, amount, address: CONTRACTS.pool, from }),
      // The callback reads order only when it is called, by which time the constant has been
      // assigned.
      next: (watched) => this.#next(order, watched),
    });

    const asset = assetOf(send);
    const contract = asset.token && TOKENS[asset.token].contract;
    const units = toUnits(amount, asset.decimals);
    const allowance = await this.#allowance(from, send);
    let status = allowance < units ? 'APPROVAL_REQ' : 'CONFIRM';
    // The client's own status is taken over only together with the hash that belongs to that step;
    // #next checks the hash later.
    if (trade.status === 'APPROVAL_PENDING' && approvalSendTxHash) status = trade.status;
    if (trade.status === 'CONFIRMING' && receiveTxHash) status = trade.status;
    // Once the swap has been counted, a repeated request must not reset the status, the error or
    // the payout.
    if (order.next && !this.#counted.has(orderId)) {
      Object.assign(order, {
        status,
        error: undefined,
        payout: { ticker: receive, amount: offered, address: receiveAddress },
      });
    }

    const approved = { MINIMAL: units, INFINITE: UNLIMITED, ZERO: 0n }[approvalType ?? 'MINIMAL'];
    // The least that the swap may yield, in the smallest unit and rounded down. With 200 offered
    // at 6 decimals and a slippage of 1 %, it is 200000000 * (10000 - 100) / 10000 = 198000000.
    const least =
      (toUnits(offered, assetOf(receive).decimals) * (10_000n - toUnits(swapSlippage, 2))) / 10_000n;
    // Only tokens can get an approval to sign, and not once the swap is confirming. With ZERO, a
    // token gets one even at CONFIRM, which withdraws the allowance.
    const dexTx =
      contract && status !== 'CONFIRMING' && (status !== 'CONFIRM' || approvalType === 'ZERO')
        ? { to: contract, value: '0', data: writeCall('approve', CONTRACTS.pool, approved) }
        : {
            to: CONTRACTS.pool,
            value: contract ? '0' : amount,
            data: writeCall('deposit', contract ?? ZeroAddress, units, least),
          };
    // An unlimited allowance is told as a large one that can still be written out.
    const preapproved = Math.min(Number(allowance) / 10 ** asset.decimals, 1e15);
    return {
      ...offer,
      status: order.status,
      error: order.error,
      fromAddress: from,
      receiveAddress,
      dexTx: { ...dexTx, from, to: getAddress(dexTx.to) },
      approvalType,
      approvalStringAmount: contract && amount,
      preapprovedStringAmount: contract && writeAmount(preapproved, asset),
      approvalSendTxHash,
      receiveTxHash,
      swapSlippage,
    };
  }
}
