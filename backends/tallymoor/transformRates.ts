import { need, needRecords, readAmount, readCount, readRecord } from '../fields.ts';
import type { BalanceHistoryEntry, FiatTicker } from '../messages.ts';

/** By currency. */
export const transformRates = (rates: unknown): Record<string, number> =>
  Object.fromEntries(
    Object.entries(readRecord(rates) ?? {}).filter((entry): entry is [string, number] =>
      Number.isFinite(entry[1]),
    ),
  );

export const transformTicker = (answer: unknown): FiatTicker => {
  const { ts, rates } = need(readRecord(answer));
  return { ts: readCount(ts) as number, rates: transformRates(rates) };
};

/** A balance is the sum of all that came before: without one of the entries, all later ones would be wrong. */
export const transformBalanceHistory = (answer: unknown): BalanceHistoryEntry[] =>
  needRecords(answer).map(({ time, txs, received, sent, sentToSelf, rates }) => ({
    time: need(readCount(time)),
    txs: readCount(txs) ?? 0,
    received: need(readAmount(received)),
    sent: need(readAmount(sent)),
    sentToSelf: (sentToSelf ?? '') === '' ? undefined : need(readAmount(sentToSelf)),
    rates: transformRates(rates),
  }));
