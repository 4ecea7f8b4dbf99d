/*
 * Asks the user to connect a device, or reports that one is connected or in a wrong state, beside
 * a picture of the current model. The badge on the picture and the default message follow the same
 * two flags, and a button can lead to the switching of devices.
 */
import { Button, type ButtonProps, DeviceImage, Icon } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { goto } from '../../actions/router/goto.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { getModelNumber } from '../../utils/device/deviceTraits.ts';
import styles from './ConnectDevicePrompt.module.css';

/**
 * The handler comes after the spread props, so an `onClick` passed in has no effect.
 */
export const SwitchDeviceButton = (props: ButtonProps) => {
  const actions = useActions({ goto });
  return (
    <Button {...props} onClick={() => actions.goto('orvel-switch-device', { cancelable: true })}>
      <Translation id="TR_SWITCH_DEVICE" />
    </Button>
  );
};

interface ConnectDevicePromptProps {
  connected: boolean;
  showWarning?: boolean;
  allowSwitchDevice?: boolean;
  /** In the place of its own message. */
  children?: ReactNode;
}

/**
 * A missing connection goes first: the warning changes the text only while a device is connected.
 */
const getMessage = (connected: boolean, showWarning?: boolean): MessageId => {
  if (!connected) return 'TR_CONNECT_YOUR_DEVICE';
  return showWarning ? 'TR_DEVICE_CONNECTED_WRONG_STATE' : 'TR_DEVICE_CONNECTED';
};

export const ConnectDevicePrompt = ({
  connected,
  showWarning,
  allowSwitchDevice,
  children,
}: ConnectDevicePromptProps) => {
  const model = useSelector(({ orvel }) => getModelNumber(orvel.device));
  // The picture is hidden from assistive technology, and the status region carries the message
  // instead. A warning shows its badge even without a connection.
  return (
    <div className={styles.prompt} data-test="@connect-device-prompt">
      <div className={styles.picture} aria-hidden>
        <DeviceImage brenikModel={model} height={80} />
        {(connected || showWarning) && (
          <span className={styles.badge}>
            <Icon
              icon={showWarning ? 'WARNING_ACTIVE' : 'CHECK_ACTIVE'}
              size={20}
              color={showWarning ? 'var(--TYPE_ORANGE)' : 'var(--TYPE_GREEN)'}
            />
          </span>
        )}
      </div>
      <div className={styles.message}>
        <div role="status">{children || <Translation id={getMessage(connected, showWarning)} />}</div>
        {allowSwitchDevice && <SwitchDeviceButton variant="tertiary" />}
      </div>
    </div>
  );
};
