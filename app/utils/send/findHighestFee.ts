import type { PrecomposedTx } from '../../state/wallet/SendState.ts';
import { Decimal } from '../amount/Decimal.ts';

interface Rates {
  /** Known to be too high. */
  top: string;
  minFee: number;
  step?: number;
}

/** The payment at the highest of the rates top - step, top - 2 * step, … and `minFee` that can be paid. */
export const findHighestFee = async (
  { top, minFee, step = 1 }: Rates,
  compose: (rate: string) => PrecomposedTx | undefined | Promise<PrecomposedTx | undefined>,
): Promise<PrecomposedTx | undefined> => {
  const tryAt = async (steps: number) => {
    const result = await compose(Decimal.max(new Decimal(top).minus(steps * step), minFee).toFixed());
    return result?.type === 'error' ? undefined : result;
  };
  let fits = new Decimal(top).minus(minFee).div(step).integerValue(Decimal.ROUND_CEIL).toNumber();
  // The lowest first: mostly even that is too much.
  let best = fits > 0 ? await tryAt(fits) : undefined;
  for (let fails = 0; best && fits - fails > 1; ) {
    const middle = Math.floor((fits + fails) / 2);
    const result = await tryAt(middle);
    if (result) [fits, best] = [middle, result];
    else fails = middle;
  }
  return best;
};
