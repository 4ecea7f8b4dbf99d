/*
 * Fills the action slot in a device's header. The device's status is looked up in a table of
 * problems: a hit gives a warning with a button to solve it, a miss gives the settings icon,
 * provided the device is acquired. The table thus decides both the text and which action the
 * button runs.
 */
import { Icon } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { acquireDevice } from '../../actions/device/acquireDevice.ts';
import { openDeviceSettings, selectAndClose } from '../../actions/device/switchDeviceActions.ts';
import { NotificationCard } from '../../components/common/NotificationCard.tsx';
import { useActions } from '../../hooks/useActions.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { type DeviceStatus, getDeviceStatus } from '../../utils/device/getDeviceStatus.ts';
import styles from './SwitchDevice.module.css';

/** A device that another program holds is taken over; every other problem has a screen that explains it. */
const PROBLEMS: Partial<Record<DeviceStatus, { text: MessageId; isHeldElsewhere?: true }>> = {
  bootloader: { text: 'TR_NEEDS_ATTENTION_BOOTLOADER' },
  initialize: { text: 'TR_NEEDS_ATTENTION_INITIALIZE' },
  seedless: { text: 'TR_NEEDS_ATTENTION_SEEDLESS' },
  'used-in-other-window': { text: 'TR_NEEDS_ATTENTION_USED_IN_OTHER_WINDOW', isHeldElsewhere: true },
  'was-used-in-other-window': { text: 'TR_NEEDS_ATTENTION_WAS_USED_IN_OTHER_WINDOW', isHeldElsewhere: true },
  unacquired: { text: 'TR_NEEDS_ATTENTION_UNACQUIRED', isHeldElsewhere: true },
  'firmware-required': { text: 'TR_NEEDS_ATTENTION_FIRMWARE_REQUIRED' },
  unreadable: { text: 'TR_NEEDS_ATTENTION_UNREADABLE' },
};

/** What is wrong with a device, or else the way to its settings. */
export const DeviceHeaderButton = ({ device }: { device: AppDevice }) => {
  // All three actions take the device that was passed in, which need not be the one currently
  // selected in the app.
  const actions = useActions({ acquireDevice, openDeviceSettings, selectAndClose });
  const { translationString } = useTranslation();
  // Undefined for a status that the table doesn't list, which then counts as no problem. A new
  // status that needs a warning must be added there, or its device falls through to the code
  // below.
  const problem = PROBLEMS[getDeviceStatus(device)];

  if (problem) {
    // For example, `unacquired` runs `acquireDevice`, while `bootloader` selects the device and
    // closes the switcher.
    const solve = problem.isHeldElsewhere ? actions.acquireDevice : actions.selectAndClose;
    return (
      <NotificationCard
        variant="warning"
        className={styles.notice}
        button={{
          children: <Translation id="TR_SOLVE_ISSUE" />,
          'data-test': '@switch-device/solve-issue-button',
          onClick: () => void solve(device),
        }}
      >
        <Translation id={problem.text} />
      </NotificationCard>
    );
  }
  // Has to come after the problem check: an unacquired device should still get its warning and the
  // button to take it over. What is left here without being acquired gets no button.
  if (device.type !== 'acquired') return null;
  return (
    <Icon
      icon="SETTINGS"
      hoverColor="var(--TYPE_DARK_GREY)"
      aria-label={translationString('TR_GO_TO_SETTINGS')}
      onClick={() => void actions.openDeviceSettings(device)}
    />
  );
};
