/*
 * Gives each reason why a device can't be used a component that explains it and lists what to try.
 * PrerequisitesGuide looks the component up and renders it without props, so the views fetch what
 * they need through hooks. They pass a label, tips and sometimes a button to TroubleshootingTips,
 * which draws the box; UdevInstall takes over for one kind of Linux error. Tips that don't belong
 * to a single view's own text are built once, when the module loads. The table at the end is a
 * Record over Prerequisite, so a new reason without a view fails the type check.
 */
import { Button, Link } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ComponentType, ReactNode } from 'react';
import { acquireDevice } from '../../actions/device/acquireDevice.ts';
import { restartOnboarding } from '../../actions/onboarding/onboardingActions.ts';
import { rerun } from '../../actions/recovery/recoveryActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Prerequisite } from '../../state/OrvelState.ts';
import type { RouteName } from '../../tables/ROUTES.ts';
import { isMajorVersionOne } from '../../utils/device/deviceTraits.ts';
import { isAndroid, isLinux } from '../../utils/env/environment.ts';
import styles from './PREREQUISITE_VIEWS.module.css';
import { type TroubleshootingTip, TroubleshootingTips } from './TroubleshootingTips.tsx';
import { UdevInstall } from './UdevInstall.tsx';

/**
 * The host is the loopback address, so the link asks the user's own computer and no remote server.
 */
const BRIDGE_STATUS_URL = 'http://127.0.0.1:21325/status/';

/**
 * A component rather than a plain function, because the shared tips call createTip at module load,
 * where a hook can't run. useActions is called later, when the link renders inside its tip.
 */
const RouteLink = ({ route, children }: { route: RouteName; children: ReactNode }) => {
  const actions = useActions({ goto });
  return (
    <Link variant="underline" onClick={() => actions.goto(route)}>
      {children}
    </Link>
  );
};

/** @param a draws the link that the description marks */
const createTip = (
  key: string,
  heading: MessageId,
  description: MessageId,
  a?: (text: ReactNode) => ReactNode,
): TroubleshootingTip => ({
  key,
  heading: <Translation id={heading} />,
  description: <Translation id={description} values={{ a }} />,
});

/**
 * An element only describes what to render, so the tip can be built here once and the Translation
 * inside it still does its work at render time.
 */
const BRIDGE_STATUS = createTip(
  'bridge-status',
  'TR_TROUBLESHOOTING_TIP_BRIDGE_STATUS_TITLE',
  'TR_TROUBLESHOOTING_TIP_BRIDGE_STATUS_DESCRIPTION',
  (text) => (
    <Link variant="underline" href={BRIDGE_STATUS_URL}>
      {text}
    </Link>
  ),
);
/**
 * Unlike the status tip, this one leads to a route within the app, so it needs RouteLink and its
 * goto action instead of an href.
 */
const BRIDGE_INSTALL = createTip(
  'bridge-install',
  'TR_TROUBLESHOOTING_TIP_BRIDGE_INSTALL_TITLE',
  'TR_TROUBLESHOOTING_TIP_BRIDGE_INSTALL_DESCRIPTION',
  (text) => <RouteLink route="orvel-bridge">{text}</RouteLink>,
);
/**
 * The system is asked once, at module load, which is enough because it can't change while the app
 * runs. Elsewhere than on Linux the tip stays in the list with hide set, and TroubleshootingTips
 * drops it, so the views need no condition of their own.
 */
const UDEV = {
  ...createTip(
    'udev',
    'TR_UDEV_DOWNLOAD_TITLE',
    'TR_TROUBLESHOOTING_TIP_UDEV_INSTALL_DESCRIPTION',
    (text) => <RouteLink route="orvel-udev">{text}</RouteLink>,
  ),
  hide: !isLinux(),
};
/**
 * DeviceConnect and DeviceUnreadable spread these after the bridge tips. The list order is the
 * order on screen. On Android the USB port tip is hidden, which leaves two of the three.
 */
const HARDWARE = [
  createTip('cable', 'TR_TROUBLESHOOTING_TIP_CABLE_TITLE', 'TR_TROUBLESHOOTING_TIP_CABLE_DESCRIPTION'),
  {
    ...createTip(
      'usbPort',
      'TR_TROUBLESHOOTING_TIP_USB_PORT_TITLE',
      'TR_TROUBLESHOOTING_TIP_USB_PORT_DESCRIPTION',
    ),
    hide: isAndroid(),
  },
  createTip(
    'differentComputer',
    'TR_TROUBLESHOOTING_TIP_COMPUTER_TITLE',
    'TR_TROUBLESHOOTING_TIP_COMPUTER_DESCRIPTION',
  ),
];
/**
 * Kept apart from HARDWARE, so that the views that spread that list don't show it.
 */
const RESTART_COMPUTER = createTip(
  'restartComputer',
  'TR_TROUBLESHOOTING_TIP_RESTART_COMPUTER_TITLE',
  'TR_TROUBLESHOOTING_TIP_RESTART_COMPUTER_DESCRIPTION',
);

const Transport = () => (
  <TroubleshootingTips
    label={<Translation id="TR_TROUBLESHOOTING_BRIDGE_IS_NOT_RUNNING" />}
    items={[BRIDGE_STATUS, BRIDGE_INSTALL, RESTART_COMPUTER]}
  />
);

/**
 * Starts unfolded, unlike Transport, so the tips can be read without a click. Where isLinux()
 * holds and isAndroid() doesn't, all six show; on another desktop system the udev tip drops out
 * and five remain.
 */
const DeviceConnect = () => (
  <TroubleshootingTips
    label={<Translation id="TR_STILL_DONT_SEE_YOUR_BRENIK" />}
    items={[BRIDGE_STATUS, BRIDGE_INSTALL, UDEV, ...HARDWARE]}
    opened
    className={styles.late}
  />
);

/**
 * Reads the lock on each render and shows as loading while it holds. It takes no props, so it can
 * be placed wherever the device has to be acquired.
 */
export const AcquireButton = () => {
  const actions = useActions({ acquireDevice });
  const { isLocked } = useDevice();
  return (
    <Button isLoading={isLocked()} onClick={() => actions.acquireDevice()} data-test="@device-acquire">
      <Translation id="TR_ACQUIRE_DEVICE" />
    </Button>
  );
};

/**
 * These tips serve this view alone, so they are built as it renders. Their fixed keys let React
 * keep the same list items from one render to the next.
 */
const DeviceAcquire = () => (
  <TroubleshootingTips
    label={<Translation id="TR_ACQUIRE_DEVICE_TITLE" />}
    cta={<AcquireButton />}
    items={[
      createTip(
        'device-acquire',
        'TR_TROUBLESHOOTING_CLOSE_TABS',
        'TR_TROUBLESHOOTING_CLOSE_TABS_DESCRIPTION_DESKTOP',
      ),
      createTip('device-reconnect', 'TR_RECONNECT_YOUR_DEVICE', 'TR_RECONNECT_DEVICE_DESCRIPTION_DESKTOP'),
    ]}
  />
);

/**
 * LIBUSB_ERROR_ACCESS means that the system refused to open the USB device. On Linux udev rules
 * grant that right, so the user gets the installer instead of general tips. Any other error, or
 * the same one on another system, is named in the label above the bridge and hardware tips.
 */
const DeviceUnreadable = () => {
  const error = useDevice().device?.error;
  if (isLinux() && error === 'LIBUSB_ERROR_ACCESS') return <UdevInstall />;
  return (
    <TroubleshootingTips
      label={<Translation id="TR_TROUBLESHOOTING_UNREADABLE_UNKNOWN" values={{ error }} />}
      items={[BRIDGE_STATUS, BRIDGE_INSTALL, ...HARDWARE]}
    />
  );
};

/**
 * The description is a plain string, which a tip accepts as a ReactNode, so it stays English in
 * every language. One heading element serves as both the label of the box and the title of its
 * tip.
 */
const DeviceUnknown = () => {
  const heading = <Translation id="TR_UNKNOWN_DEVICE" />;
  const description = 'This is a very rare case. Please contact our support team.';
  return <TroubleshootingTips label={heading} items={[{ key: 'device-unknown', heading, description }]} />;
};

const DeviceSeedless = () => (
  <TroubleshootingTips
    label={<Translation id="TR_YOUR_DEVICE_IS_SEEDLESS" />}
    items={[
      createTip(
        'device-seedless',
        'TR_SEEDLESS_SETUP_IS_NOT_SUPPORTED_TITLE',
        'TR_SEEDLESS_SETUP_IS_NOT_SUPPORTED_DESCRIPTION',
      ),
    ]}
  />
);

/**
 * Offers to go on with a recovery that the device is still in, by running it again from the app.
 */
const DeviceRecoveryMode = () => {
  const actions = useActions({ rerun });
  const { isLocked } = useDevice();
  const isRecovering = useSelector(({ recovery }) => recovery.status === 'in-progress');
  // Once the recovery runs, the view vanishes and its button can't start a second one. The return
  // has to stay below the hooks, since React needs them called in the same order on each render.
  if (isRecovering) return null;
  const heading = <Translation id="TR_DEVICE_IN_RECOVERY_MODE" />;
  const description = 'This device is in recovery mode. Click the button to continue.';
  return (
    <TroubleshootingTips
      label={heading}
      cta={
        <Button isDisabled={isLocked()} onClick={() => void actions.rerun()}>
          <Translation id="TR_CONTINUE" />
        </Button>
      }
      items={[{ key: 'recovery-mode', heading, description }]}
    />
  );
};

const DeviceInitialize = () => {
  const actions = useActions({ restartOnboarding });
  return (
    <TroubleshootingTips
      label={<Translation id="TR_DEVICE_NOT_INITIALIZED" />}
      cta={
        <Button onClick={() => actions.restartOnboarding()}>
          <Translation id="TR_GO_TO_ONBOARDING" />
        </Button>
      }
      items={[createTip('device-initialize', 'TR_DEVICE_NOT_INITIALIZED', 'TR_DEVICE_NOT_INITIALIZED_TEXT')]}
    />
  );
};

/**
 * Picks the instruction by the firmware's major version: the MODEL_1 text for version one, the
 * MODEL_2 text otherwise. The box has no button, so it opens at once to show the instruction.
 */
const DeviceBootloader = () => {
  const description = isMajorVersionOne(useDevice().device?.features)
    ? 'FIRMWARE_CONNECT_IN_NORMAL_MODEL_1'
    : 'FIRMWARE_CONNECT_IN_NORMAL_MODEL_2';
  return (
    <TroubleshootingTips
      label={<Translation id="TR_DEVICE_IN_BOOTLOADER" />}
      items={[createTip('device-bootloader', 'TR_RECONNECT_IN_NORMAL', description)]}
      opened
    />
  );
};

/**
 * Takes the label as a message id and not as children, so a caller can't pass untranslated text
 * unnoticed.
 */
export const RouteButton = ({ route, label }: { route: RouteName; label: MessageId }) => {
  const actions = useActions({ goto });
  return (
    <Button onClick={() => actions.goto(route)}>
      <Translation id={label} />
    </Button>
  );
};

/** Where a wallet is remembered, its device may be the one whose update broke off: a new set-up would be the wrong way. */
const DeviceNoFirmware = () => {
  // Looks at all devices in the state, not just the connected one: a single remembered one among
  // three is enough. The answer picks both the button and the description, which must agree.
  const hasWallets = useSelector(({ devices }) => devices.some(({ remember }) => remember));
  return (
    <TroubleshootingTips
      label={<Translation id="TR_NO_FIRMWARE" />}
      cta={
        hasWallets ? (
          <RouteButton route="firmware-index" label="TR_INSTALL_FIRMWARE" />
        ) : (
          <RouteButton route="onboarding-index" label="TR_GO_TO_ONBOARDING" />
        )
      }
      items={[
        createTip(
          'device-firmware-missing',
          'TR_NO_FIRMWARE',
          hasWallets ? 'TR_NO_FIRMWARE_ANY_MORE' : 'TR_NO_FIRMWARE_EXPLAINED',
        ),
      ]}
    />
  );
};

const DeviceUpdateRequired = () => (
  <TroubleshootingTips
    label={<Translation id="FW_CAPABILITY_UPDATE_REQUIRED" />}
    cta={<RouteButton route="firmware-index" label="TR_SEE_DETAILS" />}
    items={[
      createTip(
        'device-firmware-required',
        'FW_CAPABILITY_UPDATE_REQUIRED',
        'TR_FIRMWARE_UPDATE_REQUIRED_EXPLAINED',
      ),
    ]}
  />
);

/** The help for each reason why the device can't be used. */
export const PREREQUISITE_VIEWS: Record<Prerequisite, ComponentType> = {
  'transport-bridge': Transport,
  'device-disconnected': DeviceConnect,
  'device-unacquired': DeviceAcquire,
  'device-unreadable': DeviceUnreadable,
  'device-unknown': DeviceUnknown,
  'device-seedless': DeviceSeedless,
  'device-recovery-mode': DeviceRecoveryMode,
  'device-initialize': DeviceInitialize,
  'device-bootloader': DeviceBootloader,
  'firmware-missing': DeviceNoFirmware,
  'firmware-required': DeviceUpdateRequired,
};
