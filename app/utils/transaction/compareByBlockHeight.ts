import { isTxPending } from './txStatus.ts';

interface WithHeight {
  blockHeight?: number;
}

/** For a stable sort: pending transactions first, then the newest block. */
export const compareByBlockHeight = (a: WithHeight, b: WithHeight): number => {
  if (isTxPending(a) || isTxPending(b)) return Number(isTxPending(b)) - Number(isTxPending(a));
  return b.blockHeight! - a.blockHeight!;
};
