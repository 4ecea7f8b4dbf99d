/*
 * Draws the whole start page from one session object and passes the actions down to the parts that
 * need them. Lights in the header show the chain, the bridge and the device; below them come
 * notices, then either the open wallet or the panel for the device. A question of the running task
 * is laid over all this, keyed by its value, so that a different question starts with fresh state.
 */
import { Box, BrenikLogo, NamesContext, THEME, ThemeProvider } from '@orvel/components';
import { useSyncExternalStore } from 'react';
import type { Actions } from './createSession.ts';
import { DevicePanel } from './DevicePanel.tsx';
import { Question } from './Question.tsx';
import styles from './Start.module.css';
import { Wallet } from './Wallet.tsx';

const names = { close: 'Close', cancel: 'Cancel', clear: 'Clear' };
const STATES = { starting: 'Connecting', ready: 'Running', missing: 'Not reachable' };

const Light = ({ name, value, isOn }: { name: string; value: string; isOn: boolean }) => (
  <div className={styles.light} data-on={isOn}>
    <b>{name}</b> {value}
  </div>
);

export const Start = ({ actions }: { actions: Actions }) => {
  // React compares snapshots by identity. This works because the session is replaced on a change
  // and is otherwise the same object.
  const session = useSyncExternalStore(actions.subscribe, actions.get);
  const { server, transport, blockHeight, devices, wallet, problem } = session;
  // The device plugged in last is at the end of the list.
  const device = devices.at(-1);
  const chain = server === 'ready' ? `Block ${blockHeight}` : STATES[server];
  // Conditions that don't hold leave false or undefined here, and the filter keeps only the texts.
  // A missing device is reported only with a wallet open and the bridge ready; without the bridge,
  // the notice about the lost connection already explains it.
  const interruptions = [
    server === 'missing' && 'The chain server can’t be reached. The page goes on by itself once it is back.',
    transport === 'missing' && 'The connection to your device was lost. It comes back by itself in seconds.',
    wallet &&
      transport === 'ready' &&
      !device &&
      'Your device isn’t plugged in. Plug it in to receive or send.',
  ].filter((text) => typeof text === 'string');
  return (
    <ThemeProvider theme={THEME.light}>
      <NamesContext value={names}>
        <div className={styles.page}>
          <header className={styles.header}>
            <BrenikLogo type="orvel" height={24} />
            <Light name="Regtest" value={chain} isOn={server === 'ready'} />
            <Light name="Bridge" value={STATES[transport]} isOn={transport === 'ready'} />
            <Light name="Device" value={device?.label ?? 'None'} isOn={device?.type === 'acquired'} />
          </header>
          <main className={styles.main}>
            <div role="status" className={styles.notices}>
              {interruptions.map((text) => (
                <Box key={text} state="warning">
                  {text}
                </Box>
              ))}
              {problem && <Box state="error">{problem}</Box>}
            </div>
            {wallet ? (
              <Wallet session={session} accounts={wallet.accounts} actions={actions} />
            ) : (
              <DevicePanel session={session} actions={actions} />
            )}
          </main>
          {session.question && <Question key={session.question} session={session} actions={actions} />}
        </div>
      </NamesContext>
    </ThemeProvider>
  );
};
