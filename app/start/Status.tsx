import type { Session } from './createSession.ts';
import styles from './Status.module.css';

const Light = ({ name, value, isOn }: { name: string; value: string; isOn: boolean }) => (
  <div className={styles.light} data-on={isOn}>
    <dt>{name}</dt>
    <dd>{value}</dd>
  </div>
);

const describeServer = ({ server, blockHeight }: Session) =>
  ({ starting: 'Connecting', missing: 'Not reachable', ready: `Block ${blockHeight}` })[server];

const describeDevice = ({ transport, devices }: Session) => {
  if (transport !== 'ready') return transport === 'starting' ? 'Searching' : 'No connection';
  const device = devices.at(-1);
  if (!device) return 'Not plugged in';
  return { acquired: device.label, unacquired: 'Used elsewhere', unreadable: 'No access' }[device.type];
};

/** Tells at any time what the page is connected to. */
export const Status = ({ session }: { session: Session }) => (
  <dl className={styles.status}>
    <Light name="Regtest" value={describeServer(session)} isOn={session.server === 'ready'} />
    <Light name="Device" value={describeDevice(session)} isOn={session.devices.at(-1)?.type === 'acquired'} />
  </dl>
);
