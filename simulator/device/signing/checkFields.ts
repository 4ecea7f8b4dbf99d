import type { Conversation, DeviceMessage } from '../conversation.ts';
import { toBigInt } from './bytes.ts';

type Fields = DeviceMessage['message'];

/** Whether a field's value holds, given the fields beside it. */
export type Check = (value: unknown, fields: Fields) => boolean;

export const amount: Check = (value) => toBigInt(value) >= 0n;
export const positive: Check = (value) => toBigInt(value) > 0n;
export const absent: Check = (value) => value == null;

export const optional =
  (check: Check): Check =>
  (value, fields) =>
    value == null || check(value, fields);

export const bytes =
  (...lengths: number[]): Check =>
  (value) =>
    value instanceof Uint8Array && lengths.includes(value.length);

export const text =
  (max: number): Check =>
  (value) =>
    typeof value === 'string' && value.length > 0 && Buffer.byteLength(value) <= max;

export const each =
  (check: Check): Check =>
  (list) =>
    (list as Fields[]).every((item) => check(item, item));

/** A record whose own fields are checked. */
export const record =
  (checks: Record<string, Check>): Check =>
  (value) =>
    findWrong(checks, (value ?? {}) as Fields) === undefined;

const findWrong = (checks: Record<string, Check>, fields: Fields): string | undefined =>
  Object.keys(checks).find((name) => !checks[name]!(fields[name], fields));

/** Refuses a message by the first of its fields that doesn't hold. */
export const checkFields = (device: Conversation, checks: Record<string, Check>, fields: Fields): void => {
  const wrong = findWrong(checks, fields);
  if (wrong) device.fail('Failure_DataError', `Invalid ${wrong}`);
};
