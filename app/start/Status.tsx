/*
 * Sums up the connection to the chain and to the devices in two lights, computed from the session
 * alone. The device light is on as soon as one device is acquired, even if others can't be used.
 */
import type { DeviceMessageObject } from '@orvel/connect';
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

const describeState = ({ type, label }: DeviceMessageObject) =>
  ({ acquired: label, unacquired: 'Used elsewhere', unreadable: 'No access' })[type];

/**
 * Devices are looked at only once the transport is ready. Two of them may read “My wallet, Used
 * elsewhere”; an empty list joins to an empty string, which falls through to “Not plugged in”.
 */
const describeDevices = ({ transport, devices }: Session) => {
  if (transport !== 'ready') return transport === 'starting' ? 'Searching' : 'No connection';
  return devices.map(describeState).join(', ') || 'Not plugged in';
};

/** Tells at any time what the page is connected to. */
export const Status = ({ session }: { session: Session }) => (
  <dl className={styles.status}>
    <Light name="Regtest" value={describeServer(session)} isOn={session.server === 'ready'} />
    <Light
      name="Device"
      value={describeDevices(session)}
      isOn={session.devices.some(({ type }) => type === 'acquired')}
    />
  </dl>
);
