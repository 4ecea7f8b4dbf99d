/*
 * Renders the security settings of a device: backup, seed check, firmware, PIN and wiping. The
 * features that the device reports decide which rows appear and what they say, and the clicks are
 * handed to actions that open a route, open a dialog or talk to the device. Every button here is
 * disabled while isLocked() holds.
 */
import { type MessageId, Translation } from '@orvel/content';
import { changePin } from '../../actions/device/changePin.ts';
import { unlockDevice } from '../../actions/device/unlockDevice.ts';
import { openModal } from '../../actions/modal/modalActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { SettingsLayout } from '../../components/settings/SettingsLayout.tsx';
import { ActionButton, SectionItem, SettingsSection } from '../../components/settings/SettingsSection.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import type { RouteName } from '../../tables/ROUTES.ts';
import { URLS } from '../../tables/URLS.ts';
import { getFirmwareVersion, isBitcoinOnly, isFeatureKnown } from '../../utils/device/deviceTraits.ts';
import styles from './SettingsDevice.module.css';

/**
 * Looked up by device.firmware. A status that isn't listed, or none at all, gets TR_SEE_DETAILS in
 * the firmware row, so a new status needs an entry only if it should read differently.
 */
const FIRMWARE_BUTTONS: Record<string, MessageId> = {
  required: 'TR_UPDATE_AVAILABLE',
  outdated: 'TR_UPDATE_AVAILABLE',
  valid: 'TR_UP_TO_DATE',
};

export const SettingsDevice = () => {
  const { device, isLocked } = useDevice();
  const actions = useActions({ goto, changePin, openModal, unlockDevice });
  // This return has to stay below the hooks, which React needs in the same order at each render.
  // After it, device and its features are known to be there and are read without further checks.
  if (!device?.features) return <SettingsLayout />;

  // A null or missing flag hides its row just as false does. It takes isFeatureKnown below to tell
  // a backup of unknown state from one that is done.
  const { needs_backup, unfinished_backup, no_backup, revision } = device.features;
  // Compared with false rather than negated: a null or missing value doesn't prove that there is
  // no PIN, so the row then speaks of changing it. Both wordings lead to the same changePin
  // action.
  const hasNoPin = device.features.pin_protection === false;
  // Returns a handler, so open('backup-index') in the markup navigates only when clicked, not
  // during render.
  const open = (route: RouteName) => () => void actions.goto(route, { cancelable: true });
  const version = (
    <span className={revision ? styles.version : undefined}>
      {getFirmwareVersion(device)}
      {isBitcoinOnly(device) && ' (bitcoin-only)'}
    </span>
  );

  // The two backup rows are independent, so both show if both flags are set. The seed check needs
  // a finished backup: any one of the three flags disables it, for example no_backup alone. While
  // needs_backup is unknown, a row that unlocks the device takes its place. The last button wipes
  // nothing by itself; it opens the dialog that asks for confirmation.
  return (
    <SettingsLayout data-test="@settings/device">
      <SettingsSection title={<Translation id="TR_DEVICE_SECURITY" />}>
        {needs_backup && (
          <SectionItem title={<Translation id="TR_BACKUP_YOUR_DEVICE" />}>
            <ActionButton variant="primary" isDisabled={isLocked()} onClick={open('backup-index')}>
              <Translation id="TR_CREATE_BACKUP" />
            </ActionButton>
          </SectionItem>
        )}
        {unfinished_backup && (
          <SectionItem
            title={<Translation id="TR_BACKUP_RECOVERY_SEED_FAILED_TITLE" />}
            description={<Translation id="TR_BACKUP_RECOVERY_SEED_FAILED_DESC" />}
            learnMore={URLS.FAILED_BACKUP_URL}
          />
        )}
        {isFeatureKnown(device.features, 'needs_backup') ? (
          <SectionItem
            title={<Translation id="TR_CHECK_SEED" />}
            description={<Translation id="TR_CHECK_RECOVERY_SEED_DESCRIPTION" />}
          >
            <ActionButton
              isDisabled={isLocked() || !!(needs_backup || unfinished_backup || no_backup)}
              onClick={open('recovery-index')}
            >
              <Translation id="TR_CHECK_SEED" />
            </ActionButton>
          </SectionItem>
        ) : (
          <SectionItem
            title={<Translation id="TR_BACKUP" />}
            description={
              <>
                <Translation id="TR_BACKUP_IS_UNKNOWN" />{' '}
                <Translation id="TR_BACKUP_IS_UNKNOWN_DESCRIPTION" />
              </>
            }
          >
            <ActionButton isDisabled={isLocked()} onClick={() => void actions.unlockDevice(device)}>
              <Translation id="TR_ENTER_PIN" />
            </ActionButton>
          </SectionItem>
        )}
        <SectionItem
          title={<Translation id="TR_FIRMWARE_VERSION" />}
          description={<Translation id="TR_YOUR_CURRENT_FIRMWARE" values={{ version }} />}
        >
          <ActionButton
            data-test="@settings/device/update-button"
            isDisabled={isLocked()}
            onClick={open('firmware-index')}
          >
            <Translation id={FIRMWARE_BUTTONS[device.firmware ?? ''] ?? 'TR_SEE_DETAILS'} />
          </ActionButton>
        </SectionItem>
        <SectionItem
          title={<Translation id={hasNoPin ? 'TR_PIN' : 'TR_DEVICE_SETTINGS_CHANGE_PIN_TITLE'} />}
          description={
            <Translation
              id={hasNoPin ? 'TR_SET_STRONG_PIN_NUMBER_AGAINST' : 'TR_DEVICE_SETTINGS_CHANGE_PIN_DESC'}
            />
          }
        >
          <ActionButton isDisabled={isLocked()} onClick={() => void actions.changePin()}>
            <Translation id={hasNoPin ? 'TR_ENABLE_PIN' : 'TR_CHANGE_PIN'} />
          </ActionButton>
        </SectionItem>
        <SectionItem
          title={<Translation id="TR_DEVICE_SETTINGS_BUTTON_WIPE_DEVICE" />}
          description={<Translation id="TR_WIPING_YOUR_DEVICE" />}
        >
          <ActionButton
            variant="danger"
            isDisabled={isLocked()}
            onClick={() => actions.openModal({ type: 'wipe-device' })}
          >
            <Translation id="TR_DEVICE_SETTINGS_BUTTON_WIPE_DEVICE" />
          </ActionButton>
        </SectionItem>
      </SettingsSection>
    </SettingsLayout>
  );
};
