import { readColor } from './readColor.ts';

/** The colour with its alpha lowered by `amount`. */
export const reduceOpacity = (amount: number, color: string): string => {
  const { red, green, blue, alpha } = readColor(color);
  // Rounded, as 1 - 0.96 is not 0.04 for a machine.
  const left = Number(Math.min(1, Math.max(0, alpha - amount)).toFixed(4));
  return `rgba(${red}, ${green}, ${blue}, ${left})`;
};
