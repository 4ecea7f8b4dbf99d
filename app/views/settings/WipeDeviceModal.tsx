/*
 * Asks for confirmation before a device is wiped. The reported backup state decides which points
 * must be ticked and which notices appear, and the wipe button is enabled only when every shown
 * point is ticked and the device isn't locked. The ticks are local state, matched to the points by
 * index.
 */
import { Button } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { wipeDevice } from '../../actions/device/wipeDevice.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import { CheckItem } from '../../components/common/CheckItem.tsx';
import { Image } from '../../components/common/Image.tsx';
import { NotificationCard } from '../../components/common/NotificationCard.tsx';
import type { DialogProps } from '../../components/Screens.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import { isFeatureKnown } from '../../utils/device/deviceTraits.ts';
import styles from './dialogs.module.css';

/**
 * The order matters: without a sure backup only the first pair is kept, and a pair's index is also
 * that of its tick.
 */
const POINTS = [
  ['TR_WIPE_DEVICE_CHECKBOX_1_TITLE', 'TR_WIPE_DEVICE_CHECKBOX_1_DESCRIPTION'],
  ['TR_WIPE_DEVICE_CHECKBOX_2_TITLE', 'TR_WIPE_DEVICE_CHECKBOX_2_DESCRIPTION'],
] as const;

export const WipeDeviceModal = ({ onCancel }: DialogProps<'wipe-device'>) => {
  const { device, isLocked } = useDevice();
  const actions = useActions({ wipeDevice });
  // There is a tick for each of POINTS, even if fewer are shown, so the indexes still fit when the
  // device's state changes while the dialog is open.
  const [checked, setChecked] = useState(POINTS.map(() => false));
  const { needs_backup, unfinished_backup, no_backup } = device?.features ?? {};
  const isLost = needs_backup || unfinished_backup || no_backup;
  // Unknown needs features that are there but don't tell about the backup. A missing device
  // doesn't count as unknown.
  const isUnknown = !!device?.features && !isFeatureKnown(device.features, 'needs_backup');
  // The second point says that the coins are safe, which is untrue without a backup.
  const points = isLost || isUnknown ? POINTS.slice(0, 1) : POINTS;

  // Only the shown points are tested. With one point, ticks of [true, false] are enough; with
  // both, the same ticks keep the button disabled.
  const button = (
    <div className={styles.buttons}>
      <Button
        variant="danger"
        data-test="@wipe/wipe-button"
        isDisabled={isLocked() || !points.every((_, index) => checked[index])}
        onClick={() => void actions.wipeDevice()}
      >
        <Translation id="TR_DEVICE_SETTINGS_BUTTON_WIPE_DEVICE" />
      </Button>
    </div>
  );

  // A click on a point stores a copy made by with(), as React skips the update when it is given
  // the same array again.
  return (
    <AppModal
      cancelable
      onCancel={onCancel}
      size="small"
      heading={<Translation id="TR_WIPE_DEVICE_HEADING" />}
      description={<Translation id="TR_WIPE_DEVICE_TEXT" />}
      bottomBar={button}
    >
      <div className={styles.choices}>
        <Image image="UNI_ERROR" className={styles.picture} />
        {isLost && (
          <NotificationCard variant="error" role="alert">
            <Translation id="TR_DEVICE_LABEL_IS_NOT_BACKED_UP" values={{ deviceLabel: device?.label }} />
          </NotificationCard>
        )}
        {isUnknown && (
          <NotificationCard variant="warning">
            <Translation id="TR_BACKUP_IS_UNKNOWN" /> <Translation id="TR_BACKUP_IS_UNKNOWN_DESCRIPTION" />
          </NotificationCard>
        )}
        {points.map(([title, description], index) => (
          <CheckItem
            key={title}
            title={<Translation id={title} />}
            description={<Translation id={description} />}
            isChecked={checked[index]}
            onClick={() => setChecked(checked.with(index, !checked[index]))}
          />
        ))}
      </div>
    </AppModal>
  );
};
