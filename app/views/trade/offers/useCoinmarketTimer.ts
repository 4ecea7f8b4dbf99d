/*
 * Schedules the automatic refetch of quotes and counts the seconds left until it. The hook doesn't
 * leave the running phase by itself: its caller must report the start of a request with `loading`
 * and its outcome with `reset` or `stop`.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { MAX_QUOTE_REFRESHES, QUOTES_REFETCH_INTERVAL } from '../../../tables/TRADE_FLOWS.ts';

interface TimerState {
  phase: 'running' | 'loading' | 'stopped';
  /** Since the last answer. */
  seconds: number;
  resetCount: number;
}

export type CoinmarketTimer = ReturnType<typeof useCoinmarketTimer>;

/** Counts down from each answer to the next request, a limited number of times. */
export const useCoinmarketTimer = (onExpire: () => void, isPaused: boolean) => {
  const [timer, setTimer] = useState<TimerState>({ phase: 'running', seconds: 0, resetCount: 0 });
  const { phase, seconds, resetCount } = timer;
  // Calls the latest callback, so a new `onExpire` on each render doesn't restart the timeout.
  const expire = useEffectEvent(onExpire);
  const isRunning = phase === 'running' && !isPaused && resetCount < MAX_QUOTE_REFRESHES;

  // biome-ignore lint/correctness/useExhaustiveDependencies: each answer starts the countdown anew
  useEffect(() => {
    if (!isRunning) return;
    const tick = setInterval(() => setTimer((old) => ({ ...old, seconds: old.seconds + 1 })), 1000);
    const end = setTimeout(expire, QUOTES_REFETCH_INTERVAL * 1000);
    return () => {
      clearInterval(tick);
      clearTimeout(end);
    };
  }, [isRunning, resetCount]);

  return {
    isRunning,
    isLoading: phase === 'loading',
    secondsLeft: Math.max(QUOTES_REFETCH_INTERVAL - seconds, 0),
    loading: () => setTimer((old) => ({ ...old, phase: 'loading' })),
    stop: () => setTimer((old) => ({ ...old, phase: 'stopped' })),
    // The raised count restarts both timers even if the phase was already running, and also uses
    // up one of the allowed refreshes.
    reset: () => setTimer((old) => ({ phase: 'running', seconds: 0, resetCount: old.resetCount + 1 })),
  };
};
