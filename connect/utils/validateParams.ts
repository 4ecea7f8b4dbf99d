import { ERRORS } from '../constants/index.ts';
import { DataManager } from '../data/index.ts';
import { versionCompare } from '../env/versionUtils.ts';

export interface ParamSchemaEntry {
  name: string;
  /** Without it only the field's presence is looked at. */
  type?: 'array' | 'amount' | 'array-buffer' | 'string' | 'number' | 'boolean' | 'object';
  obligatory?: boolean;
  /** For an "array": an empty list is accepted. */
  allowEmpty?: boolean;
}

/** Per hardware model; a `min` of "0" means not available on it, a `max` of "0" no upper bound. */
export interface FirmwareRange {
  1: { min: string; max: string };
  2: { min: string; max: string };
}

const isInteger = (text: string) => /^(0|-?[1-9]\d*)$/.test(text);

const isBytes = (value: unknown) => value instanceof ArrayBuffer || value instanceof Uint8Array;

export const validateParams = (values: object, rules: ParamSchemaEntry[]) => {
  for (const { name, type, obligatory, allowEmpty } of rules) {
    // Hosts hand on optional fields of their own records: an undefined one is as absent as one left out.
    const value = Object.hasOwn(values, name) ? (values as Record<string, unknown>)[name] : undefined;
    if (value === undefined) {
      if (obligatory) throw ERRORS.invalidParameter(`Parameter "${name}" is missing.`);
      continue;
    }
    const expected = (kind: string) =>
      ERRORS.invalidParameter(`Parameter "${name}" has invalid type. "${kind}" expected.`);

    if (type === 'array') {
      if (!Array.isArray(value)) throw expected('array');
      if (value.length === 0 && !allowEmpty) throw ERRORS.invalidParameter(`Parameter "${name}" is empty.`);
    } else if (type === 'amount') {
      if (typeof value !== 'string') throw expected('string');
      if (!isInteger(value))
        throw ERRORS.invalidParameter(
          `Parameter "${name}" has invalid value "${value}". Integer representation expected.`,
        );
    } else if (type === 'array-buffer') {
      if (!isBytes(value)) throw expected('ArrayBuffer');
    } else if (type && typeof value !== type) {
      throw expected(type);
    }
  }
};

/** What the rules read of a coin record. */
interface Coin {
  type: string;
  shortcut: string;
  slip44: number;
  support: { brenik1?: unknown; brenik2?: unknown };
}

export const validateCoinPath = (coinInfo: Coin | null | undefined, path: number[]) => {
  if (coinInfo && coinInfo.slip44 !== ((path[1] ?? 0) & 0x7fffffff)) {
    throw ERRORS.invalidParameter('Parameters "path" and "coin" do not match.');
  }
};

const MODELS = [1, 2] as const;

const narrow = (current: string, rule: string | undefined) =>
  rule !== undefined && (rule === '0' || current === '0' || versionCompare(current, rule) < 0)
    ? rule
    : current;

/** The firmware that a method, or a capability of the device, needs for a coin. */
export const getFirmwareRange = (
  name: string,
  coinInfo: Coin | null | undefined,
  range: FirmwareRange,
): FirmwareRange => {
  const result = structuredClone(range);

  if (coinInfo) {
    for (const model of MODELS) {
      const support = coinInfo.support?.[`brenik${model}`];
      if (typeof support !== 'string') result[model].min = '0';
      else if (versionCompare(support, result[model].min) > 0) result[model].min = support;
    }
  }

  const shortcut = coinInfo?.shortcut.toLowerCase();
  const rule = DataManager.config?.supportedFirmware.find(({ methods, capabilities, coinType, coin }) => {
    if (methods ? !methods.includes(name) : capabilities && !capabilities.includes(name)) return false;
    if (coinType) return coinType === coinInfo?.type;
    if (coin) return shortcut !== undefined && [coin].flat().includes(shortcut);
    return Boolean(methods ?? capabilities);
  });

  if (rule) {
    for (const model of MODELS) {
      result[model].min = narrow(result[model].min, rule.min?.[model - 1]);
      result[model].max = rule.max?.[model - 1] ?? result[model].max;
    }
  }
  return result;
};
