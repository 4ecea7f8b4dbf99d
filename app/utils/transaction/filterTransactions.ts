/*
 * Narrows a wallet's transactions to those that match a typed query. The query is split at "|"
 * into alternatives and these at "&" into terms, and matchTerm turns a term into a predicate that
 * compares a date or signed amounts, or looks for text. The terms of an alternative filter one
 * after another what the last one left. The results are united in a set, and a final pass over the
 * list restores its order.
 */
import type { BigNumber } from 'bignumber.js';
import { addDays, getUnixTime, parseISO } from 'date-fns';
import type { AccountMetadata } from '../../state/wallet/Account.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import { Decimal } from '../amount/Decimal.ts';
import { targetAmount } from './txTargets.ts';
import { txAmountSign } from './txTypes.ts';

type Labels = Pick<AccountMetadata, 'outputLabels' | 'addressLabels'>;
/**
 * Called with loaded transactions only, as filterTransactionsByTerm drops the holes first.
 */
type Matcher = (transaction: WalletTransaction) => boolean;

interface Operator {
  /** Times are in seconds; a local day, like those of the list, lasts from `start` to before `end`. */
  date(time: number, start: number, end: number): boolean;
  /**
   * Both carry their sign: a sent 0.5 is compared as -0.5.
   */
  amount(amount: BigNumber, wanted: BigNumber): boolean;
}

/**
 * A day that doesn't exist, such as 2021-02-31, passes too. Its bounds become NaN, with which
 * every comparison fails, so it finds nothing.
 */
const DATE = /^\d{4}-\d{2}-\d{2}$/;
const NUMBER = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;

/** "<" and ">" include the day or the amount that they name. */
const OPERATORS: Record<string, Operator> = {
  '<': { date: (time, _, end) => time < end, amount: (amount, wanted) => amount.lte(wanted) },
  '>': { date: (time, start) => time >= start, amount: (amount, wanted) => amount.gte(wanted) },
  '=': {
    date: (time, start, end) => time >= start && time < end,
    amount: (amount, wanted) => amount.eq(wanted),
  },
  '!=': {
    date: (time, start, end) => time < start || time >= end,
    amount: (amount, wanted) => !amount.eq(wanted),
  },
};

/** The amounts that a transaction's row shows for the coin itself. */
export const txSearchAmounts = (transaction: WalletTransaction): string[] =>
  transaction.targets.length
    ? transaction.targets.flatMap((target) => targetAmount(target, transaction) ?? [])
    : [transaction.amount];

/** The amounts, also of the tokens, each with the direction in which it went. Beside tokens, no coin is told as 0. */
const listAmounts = (transaction: WalletTransaction) => {
  const { type, tokens } = transaction;
  // Otherwise "> 0", which includes 0, would find a sent token by the coin's 0.
  const own = txSearchAmounts(transaction).filter((amount) => !tokens.length || amount !== '0');
  // A token has a type of its own, so its direction may differ from the transaction's.
  return [...own.map((amount) => ({ type, amount })), ...tokens];
};

const matchComparison = (operator: Operator, operand: string): Matcher => {
  if (DATE.test(operand)) {
    // parseISO takes a bare date as local midnight, where the Date constructor would take it as
    // UTC.
    const day = parseISO(operand);
    // A step in the calendar, not 24 hours: a day on which the clocks change is shorter or longer.
    const [start, end] = [getUnixTime(day), getUnixTime(addDays(day, 1))];
    return ({ blockTime }) => !!blockTime && operator.date(blockTime, start, end);
  }
  // What is neither a date nor a number matches nothing, even after "!=", as in "!= rent".
  if (!NUMBER.test(operand)) return () => false;
  const wanted = new Decimal(operand);
  return (transaction) =>
    listAmounts(transaction).some(({ type, amount }) => {
      // A type without a direction has no sign, and no comparison finds it; its amount can still
      // be found as text.
      const sign = txAmountSign({ type });
      // The minus is put before the text, so the amount itself has to come unsigned.
      return !!sign && operator.amount(new Decimal(sign === 'neg' ? `-${amount}` : amount), wanted);
    });
};

const matchText = (text: string, { outputLabels, addressLabels }: Labels): Matcher => {
  const lowerCase = text.toLowerCase();
  const contains = (value: string) => value.toLowerCase().includes(lowerCase);
  const isNumber = NUMBER.test(text);
  // Labels are resolved to addresses once for the term, which leaves a lookup per address.
  const labelled = new Set(Object.keys(addressLabels).filter((address) => contains(addressLabels[address]!)));
  const hasAddress = ({ addresses }: { addresses?: string[] }) =>
    !!addresses?.some((address) => labelled.has(address) || contains(address));

  return (transaction) => {
    const { txid, targets, tokens, details } = transaction;
    // The id is compared in the case typed, unlike labels and addresses.
    return (
      txid.includes(text) ||
      (isNumber && listAmounts(transaction).some(({ amount }) => amount.includes(text))) ||
      Object.values(outputLabels[txid] ?? {}).some(contains) ||
      [details.vin, details.vout, targets].some((entries) => entries.some(hasAddress)) ||
      tokens.some(({ from, to }) => hasAddress({ addresses: [from, to] }))
    );
  };
};

const matchTerm = (typed: string, labels: Labels): Matcher => {
  const term = typed.trim();
  // An unfinished term restricts nothing: "flat & " finds the same as "flat".
  if (!term || Object.hasOwn(OPERATORS, term)) return () => true;
  if (DATE.test(term)) return matchComparison(OPERATORS['=']!, term);
  // No operator here begins with another, so their order doesn't matter. A "<=" would have to be
  // tried before "<".
  const sign = Object.keys(OPERATORS).find((known) => term.startsWith(known));
  return sign ? matchComparison(OPERATORS[sign]!, term.slice(sign.length).trim()) : matchText(term, labels);
};

/** One term: a date, a comparison with a date or an amount, or a piece of an amount, label, address or id. */
export const filterTransactionsByTerm = (
  transactions: readonly WalletTransaction[],
  labels: Labels,
  term: string,
): WalletTransaction[] => transactions.filter(Boolean).filter(matchTerm(term, labels));

/** Terms joined by "&" and "|"; "&" binds tighter. */
export const filterTransactionsByQuery = (
  transactions: readonly WalletTransaction[],
  labels: Labels,
  query: string,
): WalletTransaction[] => {
  // A blank alternative would let everything pass, and "flat | " would find the whole list. When
  // all are blank, the single empty term below does just that.
  const alternatives = query.split('|').filter((alternative) => alternative.trim());
  const found = new Set(
    (alternatives.length ? alternatives : ['']).flatMap((alternative) =>
      alternative
        .split('&')
        .reduce((left, term) => filterTransactionsByTerm(left, labels, term), transactions),
    ),
  );
  // Compared by reference. Holes are gone as well, since `found` has none.
  return transactions.filter((transaction) => found.has(transaction));
};
