/*
 * Draws the box of the selected wallet in the navigation bar and reacts to changes in the device
 * list. The outer component reads the store, compares the number of devices with the one it last
 * saw and drives the shaking. The inner one exists only while a device is selected; it opens the
 * device switcher on a click and decides whether the connection status is shown as text or as an
 * icon.
 */
import { cx, DeviceImage } from '@orvel/components';
import { useTranslation } from '@orvel/content';
import { useEffect, useState } from 'react';
import { acquireDevice } from '../../../actions/device/acquireDevice.ts';
import { goto } from '../../../actions/router/goto.ts';
import { DeviceStatus } from '../../../components/device/DeviceStatus.tsx';
import { WalletLabeling } from '../../../components/labeling/WalletLabeling.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { AppDevice } from '../../../state/AppDevice.ts';
import { getModelNumber } from '../../../utils/device/deviceTraits.ts';
import { getDeviceStatus } from '../../../utils/device/getDeviceStatus.ts';
import styles from './DeviceSelector.module.css';

const STATUS_TEXT_TIME = 2000;
/**
 * In these states the picture is dimmed and the status offers a refresh, which acquires the device
 * again.
 */
const NEEDING_REFRESH = ['unacquired', 'used-in-other-window', 'was-used-in-other-window'];

const SelectedDevice = ({ device }: { device: AppDevice }) => {
  const actions = useActions({ goto, acquireDevice });
  const { translationString } = useTranslation();
  const [isHovered, setIsHovered] = useState(false);
  const { connected, metadata } = device;

  // The state of the connection is spelled out for a while whenever it changes.
  const [settledAs, setSettledAs] = useState<boolean>();
  // After 2000 ms `settledAs` equals `connected` and the text gives way to the icon. The cleanup
  // resets it, so a cable pulled and replugged within that time counts as a new change: without
  // the reset `settledAs` would still be true from before, and the text would vanish as soon as
  // the connection returned.
  useEffect(() => {
    const timer = setTimeout(() => setSettledAs(connected), STATUS_TEXT_TIME);
    return () => {
      clearTimeout(timer);
      setSettledAs(undefined);
    };
  }, [connected]);
  // Before the timer fires `settledAs` is undefined and so differs from either state, which shows
  // the text on the first render too.
  const showText = isHovered || settledAs !== connected;

  const needsRefresh = NEEDING_REFRESH.includes(getDeviceStatus(device));
  return (
    <>
      <button
        type="button"
        className={styles.wallet}
        title={translationString('TR_SWITCH_DEVICE')}
        onPointerEnter={() => setIsHovered(true)}
        onPointerLeave={() => setIsHovered(false)}
        onClick={() => actions.goto('orvel-switch-device', { cancelable: true })}
      >
        <span className={cx(styles.picture, needsRefresh && styles.dimmed)} aria-hidden>
          <DeviceImage brenikModel={getModelNumber(device)} height={36} />
        </span>
        <span className={styles.names}>
          <span className={styles.label}>{device.label}</span>
          <span className={styles.name}>
            {(metadata.status === 'enabled' && metadata.walletLabel) || <WalletLabeling device={device} />}
          </span>
        </span>
      </button>
      <DeviceStatus
        device={device}
        onRefreshClick={needsRefresh ? () => actions.acquireDevice(device) : undefined}
        showTextStatus={showText}
        showIconStatus={!showText}
      />
    </>
  );
};

/** The selected wallet, and the way to the others. It shakes when they become more or fewer. */
export const DeviceSelector = () => {
  const { device, count } = useSelector(({ orvel, devices }) => ({
    device: orvel.device,
    count: devices.length,
  }));
  const [seen, setSeen] = useState({ count, isShaking: false });
  // Setting state while rendering makes React render again at once, and the comparison ends the
  // loop because `seen.count` then equals `count`. Going from 0 to 1 doesn't shake, as the first
  // device is no change among others; going from 1 to 2, or from 2 to 1, does. The end of the
  // animation clears the flag, so that the class can be added anew and the next change shakes
  // again.
  if (seen.count !== count) setSeen({ count, isShaking: seen.count > 0 });
  return (
    <div
      className={cx(styles.box, seen.isShaking && styles.shaking)}
      data-test="@menu/switch-device"
      onAnimationEnd={() => setSeen({ count, isShaking: false })}
    >
      {device && <SelectedDevice device={device} />}
    </div>
  );
};
