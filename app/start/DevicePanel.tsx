import { Button, DeviceImage, H1, Loader, P } from '@orvel/components';
import type { ReactNode } from 'react';
import type { ConnectedDevice, Session, SessionActions } from './createSession.ts';
import styles from './DevicePanel.module.css';

interface PanelProps {
  picture: ReactNode;
  heading: string;
  text: string;
  children?: ReactNode;
}

const Panel = ({ picture, heading, text, children }: PanelProps) => (
  <section className={styles.panel}>
    <div className={styles.picture}>{picture}</div>
    <H1 textAlign="center" noMargin>
      {heading}
    </H1>
    <P className={styles.text}>{text}</P>
    {children && <div className={styles.action}>{children}</div>}
  </section>
);

const waiting = <Loader size={48} strokeWidth={3} />;

/** Modes in which a device has no wallet to open. */
const MODES: Record<Exclude<ConnectedDevice['mode'], 'normal'>, { heading: string; text: string }> = {
  bootloader: {
    heading: 'Your device is in bootloader mode',
    text: 'Unplug it, and plug it in again without touching its buttons.',
  },
  initialize: {
    heading: 'This device holds no wallet yet',
    text: 'Setting one up is not part of this page yet. Plug in a device that has a wallet.',
  },
  seedless: {
    heading: 'This device was set up without a seed',
    text: 'It has no wallet that could be opened here. Plug in another device.',
  },
};

interface Props {
  session: Session;
  actions: SessionActions;
}

/** The way to an open wallet: what is there, and the one next step. */
const NextStep = ({ session, actions }: Props) => {
  const { transport, server, devices, task } = session;
  const device = devices.at(-1);

  if (transport === 'starting')
    return <Panel picture={waiting} heading="Looking for your device" text="This takes a moment." />;

  if (transport === 'missing')
    return (
      <Panel
        picture={waiting}
        heading="Devices can’t be reached"
        text="The program that speaks with devices isn’t running. It is started again by itself within seconds; if this lasts, close Vexlon Orvel and open it again."
      />
    );

  if (!device)
    return (
      <Panel
        picture={<DeviceImage brenikModel={2} height={160} />}
        heading="Plug in your device"
        text="Connect your Vexlon to this computer with its cable. It appears here by itself."
      />
    );

  if (device.type === 'unreadable')
    return (
      <Panel
        picture={<DeviceImage brenikModel={2} height={160} />}
        heading="Your system doesn’t give access to the device"
        text="Install the device rules as the README describes it, then plug the device in again."
      />
    );

  if (device.type === 'unacquired')
    return (
      <Panel
        picture={<DeviceImage brenikModel={2} height={160} />}
        heading="Another program uses your device"
        text="Finish there first, or take the device over: what the other program is doing then ends."
      >
        <Button isLoading={task === 'open'} onClick={() => actions.takeDevice(device)}>
          Use it here
        </Button>
      </Panel>
    );

  const picture = <DeviceImage brenikModel={device.features.major_version} height={160} />;
  if (device.mode !== 'normal') return <Panel picture={picture} {...MODES[device.mode]} />;
  return (
    <Panel
      picture={picture}
      heading={device.label}
      text="Your device is connected. Open its wallet to see your accounts."
    >
      <Button
        isLoading={task === 'open'}
        isDisabled={server !== 'ready'}
        onClick={() => actions.openWallet(device)}
      >
        Open wallet
      </Button>
    </Panel>
  );
};

export const DevicePanel = (props: Props) => {
  const { session, actions } = props;
  const isIdle = session.transport === 'ready' && !session.task;
  const others = session.devices.slice(0, -1).filter(({ type }) => isIdle && type === 'acquired');
  return (
    <>
      <NextStep {...props} />
      {others.length > 0 && (
        <div className={styles.others}>
          {others.map((device) => (
            <Button key={device.path} variant="tertiary" onClick={() => actions.chooseDevice(device)}>
              Use “{device.label}” instead
            </Button>
          ))}
        </div>
      )}
    </>
  );
};
