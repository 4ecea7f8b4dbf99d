/*
 * Warns that the backend of the selected account's coin is disconnected, counts down to the next
 * attempt and lets the user connect at once. The time comes from the store under the coin's
 * symbol, a hook turns it into whole seconds, and the card shows either the countdown or a busy
 * button.
 */
import { Translation } from '@orvel/content';
import { useEffect, useState } from 'react';
import { reconnect } from '../../actions/account/backendActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { NotificationCard } from '../common/NotificationCard.tsx';

const TICK = 500;

const useSecondsUntil = (time?: number) => {
  const [seconds, setSeconds] = useState<number>();
  useEffect(() => {
    // With 12,400 ms left this gives 12. Without a time it stays undefined, which hides the
    // countdown.
    const tick = () => setSeconds(time && Math.round((time - Date.now()) / 1000));
    // The interval first fires after 500 ms, so the first value is set here.
    tick();
    const timer = setInterval(tick, TICK);
    return () => clearInterval(timer);
  }, [time]);
  return seconds;
};

/** Counts down to the next attempt to connect, and offers one at once. */
export const BackendDisconnected = () => {
  const { symbol, nextAttempt } = useSelector(({ wallet }) => {
    const symbol = wallet.selectedAccount.account?.symbol;
    return { symbol, nextAttempt: symbol && wallet.blockchain[symbol]?.reconnection?.time };
  });
  const actions = useActions({ reconnect });
  const seconds = useSecondsUntil(nextAttempt);
  const [isConnecting, setIsConnecting] = useState(false);
  if (!symbol) return null;

  const connect = async () => {
    setIsConnecting(true);
    await actions.reconnect(symbol);
    setIsConnecting(false);
  };

  // At 499 ms left the rounding reaches 0. From there the button shows as loading and the text
  // goes, so no zero or negative count appears.
  const isDue = seconds !== undefined && seconds <= 0;
  return (
    <NotificationCard
      variant="warning"
      button={{
        isLoading: isConnecting || isDue,
        children: <Translation id="TR_CONNECT" />,
        onClick: () => void connect(),
      }}
    >
      <Translation id="TR_BACKEND_DISCONNECTED" />
      {seconds !== undefined && !isDue && (
        <>
          {'. '}
          <Translation id="TR_BACKEND_RECONNECTING" values={{ time: seconds }} />
        </>
      )}
    </NotificationCard>
  );
};
