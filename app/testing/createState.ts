/*
 * Builds a complete state for a test out of the initial one and a nested patch that names only the
 * fields that matter.
 */
import type { AppState } from '../state/AppState.ts';
import { reduce } from './reduce.ts';

export type Patch<Value> = Value extends readonly unknown[] | ((...args: never[]) => unknown)
  ? Value
  : Value extends object
    ? { [Key in keyof Value]?: Patch<Value[Key]> }
    : Value;

/**
 * Dates, maps and class instances don't count as records, so a patch replaces them whole.
 */
const isRecord = (value: unknown): value is Record<string, unknown> =>
  !!value && Object.getPrototypeOf(value) === Object.prototype;

/**
 * A key given as undefined overwrites the base value.
 */
const merge = (base: unknown, patch: unknown): unknown =>
  isRecord(base) && isRecord(patch)
    ? { ...base, ...Object.fromEntries(Object.keys(patch).map((key) => [key, merge(base[key], patch[key])])) }
    : patch;

/** The first state with these fields changed. Lists are replaced whole. */
export const createState = (patch: Patch<AppState> = {}): AppState => merge(reduce(), patch) as AppState;
