/*
 * Reports the window's size and the online status to the store, once at mount and again after each
 * matching event. Both components pass their events and a report function to the shared follow,
 * whose return value serves as the effect's cleanup.
 */
import { useLayoutEffect } from 'react';
import { updateOnlineStatus, updateWindowSize } from '../../../actions/orvel/orvelActions.ts';
import { useActions } from '../../../hooks/useActions.ts';

/** Reports now, and on each of the window's events. Returns the way to stop. */
const follow = (events: (keyof WindowEventMap)[], report: () => void) => {
  const listening = new AbortController();
  // One signal covers all the events, so a single abort removes every listener.
  for (const event of events) window.addEventListener(event, report, { signal: listening.signal });
  report();
  return () => listening.abort();
};

export const WindowSizeListener = () => {
  const { update } = useActions({ update: updateWindowSize });
  // In a layout effect, the first report is made before the browser paints.
  useLayoutEffect(() => follow(['resize'], () => update(innerWidth, innerHeight)), [update]);
  return null;
};

export const OnlineStatus = () => {
  const { update } = useActions({ update: updateOnlineStatus });
  useLayoutEffect(() => follow(['online', 'offline'], () => update(navigator.onLine)), [update]);
  return null;
};
