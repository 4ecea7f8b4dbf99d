import type { AccountAddress, TokenInfo, Utxo } from '@orvel/connect';
import type { CoinFiatRates } from '../state/wallet/FiatState.ts';
import type { BalanceHistoryEntry } from '../state/wallet/GraphState.ts';
import type { WalletTransaction } from '../state/wallet/WalletTransaction.ts';

export type CheckedRecord =
  WalletTransaction | AccountAddress | TokenInfo | Utxo | BalanceHistoryEntry | CoinFiatRates;

/** Each field of a record, and of whatever it holds, with its type. */
type Field<Value> = Value extends readonly (infer Entry)[]
  ? Field<Entry>
  : Value extends object
    ? {
        [Name in Exclude<keyof Value, 'rates'>]-?: [Name, NonNullable<Value[Name]>] | Field<Value[Name]>;
      }[Exclude<keyof Value, 'rates'>]
    : never;

type CheckedField = Field<CheckedRecord>;

/** The fields that hold nothing else, wherever they stand. */
type FieldWith<Value> = {
  [Name in CheckedField[0]]: Extract<CheckedField, [Name, unknown]>[1] extends Value ? Name : never;
}[CheckedField[0]];

// biome-ignore format: one row a subject
const TEXTS: FieldWith<string>[] = [
  'txid', 'type', 'blockHash', 'amount', 'fee', 'totalSpent', 'totalInput', 'totalOutput', 'gasPrice', 'data',
  'address', 'path', 'from', 'to', 'name', 'symbol', 'value', 'hex', 'balance', 'sent', 'received',
];
// biome-ignore format: one row a subject
const NUMBERS: FieldWith<number>[] = [
  'blockHeight', 'lockTime', 'n', 'sequence', 'decimals', 'status', 'gasLimit', 'gasUsed', 'size', 'vsize', 'transfers',
];
const TIMES: FieldWith<number>[] = ['blockTime', 'time'];

/** Seconds; what is later was written in milliseconds. */
const LATEST = 0xffffffff;

type Check = (value: unknown) => boolean;

const isText: Check = (value) => typeof value === 'string';
const isTime: Check = (value) => Number.isFinite(value) && (value as number) <= LATEST;

const CHECKS = new Map<string, Check>([
  ...TEXTS.map((name) => [name, isText] as const),
  ...NUMBERS.map((name) => [name, Number.isFinite] as const),
  ...TIMES.map((name) => [name, isTime] as const),
  // Nothing is calculated with it, so a text will do.
  ['nonce', (value) => isText(value) || Number.isFinite(value)],
]);

/** Whether the fields that came from a server are of the kinds that the screens count on. */
export const isSoundRecord = (value: unknown, name = ''): boolean => {
  if (value === undefined || value === null) return true;
  const check = CHECKS.get(name);
  if (check) return check(value);
  if (Array.isArray(value))
    return value.every((entry) => isSoundRecord(entry, name === 'addresses' ? 'address' : ''));
  // Rates are only let in as numbers, and there are many of them.
  if (typeof value !== 'object' || name === 'rates') return true;
  for (const field in value)
    if (!isSoundRecord((value as Record<string, unknown>)[field], field)) return false;
  return true;
};
