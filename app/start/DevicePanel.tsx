/*
 * Shows the state of the connected device as a heading and a line of advice, both looked up in one
 * table. The key is the mode of an acquired device, the type of any other, or 'none' without a
 * device. Only the normal state offers a button to open the wallet.
 */
import { Button, Card, DeviceImage, H1, P } from '@orvel/components';
import type { Actions, Session } from './createSession.ts';
import styles from './DevicePanel.module.css';

/**
 * The lookup has no fallback, so a new mode or device type needs an entry here.
 */
const STEPS = {
  none: ['Plug in your device', 'Connect your Vexlon with its cable. It appears here by itself.'],
  unreadable: [
    'No access to the device',
    'Install the device rules as the README says, and plug it in again.',
  ],
  unacquired: ['Another program uses your device', 'Close that program, and plug the device in again.'],
  bootloader: ['Your device is in bootloader mode', 'Plug it in again without touching its buttons.'],
  initialize: ['This device holds no wallet yet', 'Plug in a device that has been set up.'],
  seedless: ['This device was set up without a seed', 'Plug in a device that has a wallet.'],
  normal: ['Your device is connected', 'Open its wallet to see your accounts.'],
};

/** What is plugged in, and the next step towards an open wallet. */
export const DevicePanel = ({ session, actions }: { session: Session; actions: Actions }) => {
  // Of several devices the last in the list counts. An empty list gives undefined, which leads to
  // 'none'.
  const device = session.devices.at(-1);
  const step = device?.type === 'acquired' ? device.mode : (device?.type ?? 'none');
  const [heading, text] = STEPS[step];
  return (
    <Card className={styles.panel}>
      <DeviceImage
        brenikModel={device?.type === 'acquired' ? device.features.major_version : 2}
        height={160}
      />
      <H1 noMargin>{heading}</H1>
      <P>{text}</P>
      {step === 'normal' && (
        <Button
          isLoading={!!session.task}
          isDisabled={session.server !== 'ready'}
          onClick={actions.openWallet}
        >
          Open wallet
        </Button>
      )}
    </Card>
  );
};
