import { useEffect, useRef } from 'react';
import { watchTrade } from '../../actions/trade/watchTrade.ts';
import { useActions } from '../../hooks/useActions.ts';
import type { CoinmarketTrade } from '../../state/wallet/CoinmarketState.ts';
import { isWatched } from '../../utils/trade/tradeSelectors.ts';

const WATCH_INTERVAL = 30_000;

/** Asks about an open trade at once, after each change of its status or its account's balance, and every 30 s. */
export const useWatchTrade = (trade: CoinmarketTrade, balance: string) => {
  const actions = useActions({ watchTrade });
  const counter = useRef(0);
  const key = isWatched(trade) || trade.needsConfirmation || trade.isOpen ? trade.key : undefined;
  const { status } = trade.data;

  // biome-ignore lint/correctness/useExhaustiveDependencies: either is a reason to ask again
  useEffect(() => {
    if (!key) return;
    void actions.watchTrade(key, counter.current);
    const timer = setInterval(() => void actions.watchTrade(key, ++counter.current), WATCH_INTERVAL);
    return () => clearInterval(timer);
  }, [actions, key, status, balance]);

  // Who comes back from the provider's page must not be asked to pay for another 30 s.
  const isPaidElsewhere = trade.tradeType === 'buy';
  useEffect(() => {
    if (!key || !isPaidElsewhere) return;
    const ask = () => void actions.watchTrade(key, counter.current);
    window.addEventListener('focus', ask);
    return () => window.removeEventListener('focus', ask);
  }, [actions, key, isPaidElsewhere]);
};
