/** As copied and typed: ".5" and "0.5 " are the same number as "0.5". */
export const toPlainNumber = (text: string): string => text.trim().replace(/^\./, '0.');

/** A decimal number that isn't negative, with at most so many decimals. */
export const hasValidDecimals = (value: string, decimals: number): boolean =>
  new RegExp(`^(0|0\\.\\d{0,${decimals}}|[1-9]\\d*\\.?\\d{0,${decimals}})$`).test(value);

export const isIntegerString = (value: string): boolean => /^(0|[1-9]\d*)$/.test(value);

/** Whole bytes; with a prefix, a first digit may be missing. */
export const isHexString = (value: string, prefix?: string): boolean => {
  let digits = value;
  if (prefix && value.startsWith(prefix)) {
    digits = value.slice(prefix.length);
    if (digits.length % 2) digits = `0${digits}`;
  }
  return /^([0-9a-f]{2})+$/i.test(digits);
};
