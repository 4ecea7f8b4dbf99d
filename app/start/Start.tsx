import { BrenikLogo, NamesContext, THEME, ThemeProvider } from '@orvel/components';
import { useSyncExternalStore } from 'react';
import type { SessionActions } from './createSession.ts';
import { getWalletDevice } from './createSession.ts';
import { DevicePanel } from './DevicePanel.tsx';
import { Notices } from './Notices.tsx';
import { Questions } from './Questions.tsx';
import styles from './Start.module.css';
import { Status } from './Status.tsx';
import { Wallet } from './Wallet.tsx';

const names = { close: 'Close', cancel: 'Cancel', clear: 'Clear' };

const darkMode = window.matchMedia('(prefers-color-scheme: dark)');
const followDarkMode = (listener: () => void) => {
  darkMode.addEventListener('change', listener);
  return () => darkMode.removeEventListener('change', listener);
};

export const Start = ({ actions }: { actions: SessionActions }) => {
  const isDark = useSyncExternalStore(followDarkMode, () => darkMode.matches);
  const session = useSyncExternalStore(actions.subscribe, actions.get);
  const { wallet, devices } = session;
  // The wallet stays while its device is away, until another device takes its place.
  const isWalletShown = wallet && (devices.length === 0 || getWalletDevice(session));
  return (
    <ThemeProvider theme={isDark ? THEME.dark : THEME.light}>
      <NamesContext value={names}>
        <div className={styles.page} data-wallet={Boolean(isWalletShown)}>
          <header className={styles.header}>
            <div className={styles.bar}>
              <BrenikLogo type="orvel" height={24} />
              <Status session={session} />
            </div>
          </header>
          <main className={styles.main}>
            <Notices session={session} actions={actions} />
            {isWalletShown ? (
              <Wallet session={session} wallet={wallet} actions={actions} />
            ) : (
              <DevicePanel session={session} actions={actions} />
            )}
          </main>
          <Questions session={session} actions={actions} />
        </div>
      </NamesContext>
    </ThemeProvider>
  );
};
