import type { BitcoinCoinInfo } from '../../../data/index.ts';

/** The time in seconds, for coins that write it into their transactions. */
export const getSigningTime = ({ hasTimestamp }: BitcoinCoinInfo): number | undefined =>
  hasTimestamp ? Math.round(Date.now() / 1000) : undefined;
