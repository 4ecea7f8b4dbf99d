import type { FiatRates } from '../../state/wallet/FiatState.ts';

/** The usable rates of a server's answer; nothing without any. Indexers write -1 for one that they lack. */
export const readRates = (answer: unknown): FiatRates | undefined => {
  if (typeof answer !== 'object' || answer === null || Array.isArray(answer)) return undefined;
  const rates = Object.entries(answer).filter(([, rate]) => Number.isFinite(rate) && rate > 0);
  return rates.length ? Object.fromEntries(rates) : undefined;
};
