import type { AccountAddresses, AccountInfo, AccountTransaction, TokenInfo, Utxo } from '@orvel/connect';
import type { BigNumber } from 'bignumber.js';
import type { Account } from '../../state/wallet/Account.ts';
import type { RecentPayment } from '../../state/wallet/RecentPayment.ts';
import { WALLET_CONSTANTS } from '../../tables/WALLET_CONSTANTS.ts';
import { Decimal } from '../amount/Decimal.ts';
import { compareByBlockHeight } from '../transaction/compareByBlockHeight.ts';
import { isTxPending } from '../transaction/txStatus.ts';
import { findReplaced, isRival, paysMore } from './findReplaced.ts';
import { isExpired } from './isExpired.ts';
import { isOutstanding } from './isOutstanding.ts';

type Entry = AccountTransaction['details']['vin'][number];

export const listOwn = ({ change, used, unused }: AccountAddresses) => [...change, ...used, ...unused];

/** Never gives less than zero. */
const addChange = (amount: string, changes: BigNumber[]) =>
  Decimal.max(0, Decimal.sum(amount, ...changes)).toFixed();

/** How a transaction changes what the account can spend. */
const getChange = (
  { type, amount, fee, details, ethereumSpecific }: AccountTransaction,
  addresses?: AccountAddresses,
): BigNumber => {
  const hasMoved = type !== 'self' && ethereumSpecific?.status !== 0;
  if (!addresses) {
    const moved = new Decimal(hasMoved ? amount : 0);
    return type === 'recv' ? moved : moved.plus(fee).negated();
  }
  const own = new Set(listOwn(addresses).map(({ address }) => address));
  const sum = (entries: Entry[]) =>
    Decimal.sum(
      0,
      ...entries.map(({ addresses: [address, ...others] = [], value = 0 }) =>
        address && !others.length && own.has(address) ? value : 0,
      ),
    );
  return sum(details.vout).minus(sum(details.vin));
};

/**
 * Tokens that wait to be sent are still in the balance that a server tells.
 *
 * @param replaced whose tokens were taken off before, and stay
 */
const takeOffTokens = (
  tokens: TokenInfo[] | undefined,
  tx: AccountTransaction,
  replaced: AccountTransaction[] = [],
) =>
  tokens?.map((token) => {
    const listSent = (row: AccountTransaction) =>
      row.tokens
        .filter(
          ({ type, address }) => type === 'sent' && address.toLowerCase() === token.address.toLowerCase(),
        )
        .map(({ amount }) => new Decimal(amount));
    const changes = [...replaced.flatMap(listSent), ...listSent(tx).map((amount) => amount.negated())];
    return changes.length ? { ...token, balance: addChange(token.balance ?? '0', changes) } : token;
  });

const replaceCoins = (utxo: Utxo[], payment: RecentPayment, replaced: Set<string>, own: AccountAddresses) => {
  const { tx } = payment;
  const isGone = ({ txid, vout }: Utxo) =>
    replaced.has(txid) || tx.details.vin.some((input) => input.txid === txid && input.vout === vout);
  const kept = utxo.filter((coin) => !isGone(coin));
  // The server knows of the payment: what it has left of its outputs is all there is.
  if (kept.length === utxo.length) return utxo;
  // A server that doesn't know it by now may refuse it for its fee, and with it whatever spends its change. What comes in
  // is spent only once a server lists it.
  if (isExpired(payment) || tx.type === 'recv') return kept;
  const isPending = isTxPending(tx);
  const added = tx.details.vout.flatMap(({ n: vout = 0, addresses, value: amount = '0' }): Utxo[] => {
    const target = addresses?.length === 1 && listOwn(own).find(({ address }) => address === addresses[0]);
    if (!target) return [];
    const { address, path } = target;
    const blockHeight = isPending ? 0 : tx.blockHeight!;
    return [{ txid: tx.txid, vout, address, path, amount, blockHeight, confirmations: Number(!isPending) }];
  });
  return [...added, ...kept];
};

const markUsed = ({ change, used, unused }: AccountAddresses, { details }: AccountTransaction) => {
  const paid = new Set(details.vout.map(({ addresses: [address] = [] }) => address));
  const mark = (list: AccountAddresses['change']) =>
    list.map((entry) => (!entry.transfers && paid.has(entry.address) ? { ...entry, transfers: 1 } : entry));
  const received = mark([...used, ...unused]);
  return {
    change: mark(change),
    used: received.filter(({ transfers }) => transfers),
    unused: received.filter(({ transfers }) => !transfers),
  };
};

type Info = Pick<Account, 'utxo'> & AccountInfo;

const addPayment = (info: Info, payment: RecentPayment): Info => {
  const { tx, sequence } = payment;
  const { addresses, history, misc, utxo } = info;
  const rows = history.transactions ?? [];
  const isPending = isTxPending(tx);
  const replaced = findReplaced(rows, tx);
  // Behind a page that is full, only its coins tell that a server has it in a block.
  const { blockHeight = 0 } = (isPending && utxo?.find(({ txid }) => txid === tx.txid)) || tx;
  const isBehindPage =
    blockHeight > 0 &&
    rows.length >= WALLET_CONSTANTS.TXS_PER_PAGE &&
    rows.at(-1)!.blockHeight! >= blockHeight;
  const isListed = isBehindPage || rows.some(({ txid }) => txid === tx.txid);
  // The XRP Ledger lists only what is final, but its open ledger counts with what waits.
  const isCounted = isListed || (sequence !== undefined && (misc?.sequence ?? 0) > sequence);
  const changes = [
    ...replaced.map((row) => getChange(row, addresses).negated()),
    ...(isCounted ? [] : [getChange(tx, addresses)]),
  ];
  return {
    ...info,
    empty: false,
    availableBalance: addChange(info.availableBalance, changes),
    balance: isPending || isCounted ? info.balance : addChange(info.balance, changes),
    tokens: isListed ? info.tokens : takeOffTokens(info.tokens, tx, replaced),
    addresses: addresses && markUsed(addresses, tx),
    utxo:
      addresses && utxo && replaceCoins(utxo, payment, new Set(replaced.map(({ txid }) => txid)), addresses),
    misc: sequence === undefined || isCounted ? misc : { ...misc, sequence: sequence + 1 },
    history: isListed
      ? history
      : {
          ...history,
          total: history.total + Number(!isPending && history.total >= 0),
          unconfirmed: history.unconfirmed + Number(isPending) - replaced.length,
          transactions: [tx, ...rows.filter((row) => !replaced.includes(row))].sort(compareByBlockHeight),
        },
  };
};

/** An account as a server would tell it that knew what was sent lately, from it and to it. */
export const completeAccountInfo = (info: Info, recent: readonly RecentPayment[] = []): Info =>
  recent.filter((payment) => !payment.isLeaving && isOutstanding(payment)).reduce(addPayment, info);

/** Some servers of Ethereum go on listing an account's payment beside the one that has taken its number. */
const dropReplaced = ({ descriptor, history }: AccountInfo): AccountInfo['history'] => {
  const rows = history.transactions ?? [];
  const isReplaced = (row: AccountTransaction) =>
    isTxPending(row) &&
    row.ethereumSpecific?.nonce !== undefined &&
    row.details.vin[0]?.addresses?.[0] === descriptor &&
    rows.some((other) => isRival(other, row) && (!isTxPending(other) || paysMore(other, row)));
  const transactions = rows.filter((row) => !isReplaced(row));
  const dropped = rows.length - transactions.length;
  return dropped ? { ...history, unconfirmed: history.unconfirmed - dropped, transactions } : history;
};

/**
 * Servers still count the tokens that wait to be sent. Some know of no ether that waits, be it on its way out or in:
 * what is available counts both.
 */
export const countWaiting = (info: Info): Info => {
  const { balance, availableBalance, descriptor } = info;
  const history = dropReplaced(info);
  const waiting = (history.transactions ?? []).filter((row) => row.ethereumSpecific && isTxPending(row));
  const own = waiting.filter(({ details }) => details.vin[0]?.addresses?.[0] === descriptor);
  const incoming = waiting.filter(({ type }) => type === 'recv').map(({ amount }) => new Decimal(amount));
  const isCounted = availableBalance !== balance;
  return {
    ...info,
    history,
    availableBalance: isCounted
      ? availableBalance
      : addChange(balance, [...incoming, ...own.map((row) => getChange(row))]),
    // Anybody's call can claim to move them.
    tokens: own.reduce((tokens, row) => takeOffTokens(tokens, row), info.tokens),
  };
};
