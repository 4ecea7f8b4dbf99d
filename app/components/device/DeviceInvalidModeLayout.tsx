/*
 * Provides the dialogs for a device that has to be acquired, can't be read or isn't known. They
 * share one layout and differ in their texts, picture and ways out: a button that deals with the
 * problem, a switch to another device, or both. The layout reads the list of devices itself, so a
 * view merely states whether switching makes sense.
 */
import { Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { useDevice } from '../../hooks/useDevice.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { ImageName } from '../../tables/IMAGES.ts';
import { AppModal } from '../common/AppModal.tsx';
import { Image } from '../common/Image.tsx';
import { SwitchDeviceButton } from './ConnectDevicePrompt.tsx';
import styles from './DeviceInvalidModeLayout.module.css';
import { AcquireButton, RouteButton } from './PREREQUISITE_VIEWS.tsx';

interface DeviceInvalidModeLayoutProps {
  title: ReactNode;
  text?: ReactNode;
  image?: ImageName;
  resolveButton?: ReactNode;
  /** Offered only when there is another one. */
  allowSwitchDevice?: boolean;
}

/** The dialog about a device that can't be used. */
export const DeviceInvalidModeLayout = ({
  title,
  text,
  image = 'UNI_WARNING',
  resolveButton,
  allowSwitchDevice,
}: DeviceInvalidModeLayoutProps) => {
  const hasOthers = useSelector(({ devices }) => devices.length > 1);
  // Switching is the primary action when nothing else is offered, and secondary beside a
  // `resolveButton`.
  return (
    <AppModal size="small" heading={title} description={text} centerContent data-test="@device-invalid-mode">
      <Image image={image} className={styles.picture} />
      <div className={styles.buttons}>
        {resolveButton}
        {allowSwitchDevice && hasOthers && (
          <SwitchDeviceButton variant={resolveButton ? 'secondary' : 'primary'} />
        )}
      </div>
    </AppModal>
  );
};

/**
 * Renders nothing without a device. Switching isn't offered here, even when there are others.
 */
export const AcquireDeviceView = () =>
  useDevice().device && (
    <DeviceInvalidModeLayout
      title={<Translation id="TR_ACQUIRE_DEVICE_TITLE" />}
      text={<Translation id="TR_ACQUIRE_DEVICE_DESCRIPTION" />}
      image="DEVICE_ANOTHER_SESSION"
      resolveButton={<AcquireButton />}
    />
  );

/**
 * The button leads to the bridge page, and the picture is the layout's default warning.
 */
export const UnreadableDeviceView = () => (
  <DeviceInvalidModeLayout
    title={<Translation id="TR_UNREADABLE" />}
    text={<Translation id="TR_UNREADABLE_EXPLAINED" />}
    resolveButton={<RouteButton route="orvel-bridge" label="TR_SEE_DETAILS" />}
    allowSwitchDevice
  />
);

/**
 * Has no button of its own, so with a single device the row of buttons stays empty.
 */
export const UnknownDeviceView = () => (
  <DeviceInvalidModeLayout title={<Translation id="TR_UNKNOWN_DEVICE" />} allowSwitchDevice />
);
