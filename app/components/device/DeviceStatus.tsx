/*
 * Shows whether a device is connected, disconnected or in need of attention, as a dot, a text or
 * both. The kind is worked out from the device and then picks both the text and the class. A
 * warning becomes a refresh icon when the caller can handle the click.
 */
import { cx, Icon } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getDeviceStatus, statusNeedsAttention } from '../../utils/device/getDeviceStatus.ts';
import styles from './DeviceStatus.module.css';

type DeviceStatusKind = 'connected' | 'disconnected' | 'warning';

const TEXTS: Record<DeviceStatusKind, MessageId> = {
  connected: 'TR_CONNECTED',
  disconnected: 'TR_DISCONNECTED',
  warning: 'TR_WARNING',
};

/**
 * The connection is checked first, so a disconnected device gives no warning, whatever its status.
 */
const getKind = (device: AppDevice): DeviceStatusKind => {
  if (!device.connected) return 'disconnected';
  return statusNeedsAttention(getDeviceStatus(device)) ? 'warning' : 'connected';
};

interface DeviceStatusProps {
  device: AppDevice;
  /** Offered in the place of a warning. */
  onRefreshClick?(): void;
  showIconStatus?: boolean;
  showTextStatus?: boolean;
}

export const DeviceStatus = ({
  device,
  onRefreshClick,
  showIconStatus = true,
  showTextStatus = false,
}: DeviceStatusProps) => {
  const { translationString } = useTranslation();
  const kind = getKind(device);
  // The icon replaces dot and text alike, so the two `show` flags don't matter here.
  if (kind === 'warning' && onRefreshClick) {
    return (
      <Icon
        icon="REFRESH"
        size={16}
        color="var(--TYPE_ORANGE)"
        className={styles.refresh}
        aria-label={translationString('TR_SOLVE_ISSUE')}
        onClick={(event) => {
          // Keeps the click from also setting off a clickable element around the icon.
          event.stopPropagation();
          onRefreshClick();
        }}
      />
    );
  }
  return (
    <span className={cx(styles.status, styles[kind])}>
      <span className={cx(styles.text, !showTextStatus && styles.gone)}>
        <Translation id={TEXTS[kind]} isNested />
      </span>
      <span className={cx(styles.dot, !showIconStatus && styles.gone)} />
    </span>
  );
};
