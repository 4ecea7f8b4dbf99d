import type { Algorithm, CoinSelectInput, CoinSelectOptions } from './types.ts';

export const COINBASE_MATURITY = 100;

/** Leaves out coinbase outputs that the network doesn't let anyone spend yet. */
export const filterCoinbase = (inputs: CoinSelectInput[], minConfirmations: number): CoinSelectInput[] =>
  inputs.filter(
    ({ coinbase, required, confirmations }) => !coinbase || required || confirmations >= minConfirmations,
  );

/** Confirmations asked of own and of other outputs, from the safest pair down to none at all. */
function getTiers({ own, other }: CoinSelectOptions): { own: number; other: number }[] {
  const maxOwn = own || 1;
  const maxOther = other || 6;
  const countdown = (from: number) => Array.from({ length: Math.max(from, 0) }, (_, i) => from - i);
  return [
    ...countdown(maxOwn).map((confirmations) => ({ own: confirmations, other: maxOther })),
    ...countdown(maxOther - 1).map((confirmations) => ({ own: 1, other: confirmations })),
    { own: 0, other: 1 },
    { own: 0, other: 0 },
  ];
}

/** Offers an algorithm well confirmed inputs first, and less confirmed ones only when those don't suffice. */
export const tryConfirmed =
  (algorithm: Algorithm, options: CoinSelectOptions): Algorithm =>
  (inputs, outputs, feeRate, algorithmOptions) => {
    const isComplete = inputs.every(
      (input) => input.coinbase !== undefined && input.own !== undefined && input.confirmations !== undefined,
    );
    if (!isComplete) throw new Error('Missing information.');

    let rest = filterCoinbase(inputs, options.coinbase || COINBASE_MATURITY);
    if (rest.length === 0) return { fee: 0 };
    const pool: CoinSelectInput[] = [];
    for (const tier of getTiers(options)) {
      const known = pool.length;
      const later: CoinSelectInput[] = [];
      for (const input of rest) {
        const isUsable = input.required || input.confirmations >= (input.own ? tier.own : tier.other);
        (isUsable ? pool : later).push(input);
      }
      rest = later;
      if (pool.length === known) continue;
      const result = algorithm(pool, outputs, feeRate, algorithmOptions);
      if (result.inputs || rest.length === 0) return result;
    }
    throw new Error('Unexpected unreturned result');
  };
