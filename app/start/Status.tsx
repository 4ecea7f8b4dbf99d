import type { Session } from './createSession.ts';
import styles from './Status.module.css';

const Light = ({ name, value, isOn }: { name: string; value: string; isOn: boolean }) => (
  <div className={styles.light} data-on={isOn}>
    <dt>{name}</dt>
    <dd>{value}</dd>
  </div>
);

/** Tells at any time what the page is connected to. */
export const Status = ({ session }: { session: Session }) => {
  const { transport, server, blockHeight, devices } = session;
  const device = devices.at(-1);
  return (
    <dl className={styles.status}>
      <Light
        name="Regtest"
        value={
          server === 'ready' ? `Block ${blockHeight}` : server === 'missing' ? 'Not reachable' : 'Connecting'
        }
        isOn={server === 'ready'}
      />
      <Light
        name="Device"
        value={transport === 'missing' ? 'No connection' : (device?.label ?? 'Not plugged in')}
        isOn={device !== undefined}
      />
    </dl>
  );
};
