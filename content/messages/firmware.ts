/**
 * Holds the English texts for installing, updating and reinstalling firmware, for custom firmware,
 * and for reconnecting the device in bootloader or normal mode. Spread into `english`, its keys
 * become message ids that must not occur in any other message object. Translations have to keep
 * the arguments `{version}` and `{deviceLabel}` under exactly these names. The bootloader version
 * 1.8.0, by contrast, is written into its text, so changing it means changing the translations
 * that repeat it too. Several ids read "Install firmware" in English; they stay separate so that a
 * language can word a button and a title differently.
 */
export const firmware = {
  FIRMWARE_CONNECT_IN_NORMAL_MODEL_1: 'Do not hold any buttons while connecting the cable.',
  FIRMWARE_CONNECT_IN_NORMAL_MODEL_2: 'Do not touch the screen while connecting the cable.',
  FIRMWARE_UPDATE_SUCCESS_DESC: 'Your Vexlon has the latest firmware.',
  FIRMWARE_USER_HAS_SEED_CHECKBOX_DESC: 'Yes, I do!',
  FIRMWARE_USER_TAKES_RESPONSIBILITY_CHECKBOX_DESC: 'I accept the risk',
  TR_BEFORE_ANY_FURTHER_ACTIONS:
    'Before you install firmware, make sure that you have your recovery seed at hand. If anything goes wrong, you need it to get your coins back.',
  TR_CHECK_FINGERPRINT: 'Check fingerprint',
  TR_CHECK_OWN_FINGERPRINT:
    'Compare the fingerprint on your Vexlon with the one that the maker of this firmware has published.',
  TR_CUSTOM_FIRMWARE_BUTTON_DOWNLOAD: 'See firmware files',
  TR_CUSTOM_FIRMWARE_BUTTON_INSTALL: 'Install firmware',
  TR_CUSTOM_FIRMWARE_TITLE_DOWNLOAD: 'Select a compatible firmware',
  TR_CUSTOM_FIRMWARE_TITLE_INSTALL: 'Install firmware',
  TR_CUSTOM_FIRMWARE_TITLE_UPLOAD: 'Upload that firmware',
  TR_CUSTOM_FIRMWARE_VERSION: 'custom',
  TR_DEVICE_IN_BOOTLOADER: 'Vexlon is in bootloader mode',
  TR_DEVICE_LABEL_IS_NOT_BACKED_UP: 'Device {deviceLabel} is not backed up',
  TR_DEVICE_SETTINGS_CUSTOM_FIRMWARE_TITLE: 'Install custom firmware',
  TR_FIRMWARE_INSTALLED_TEXT: 'This device has firmware {version} installed.',
  TR_FIRMWARE_IS_POTENTIALLY_RISKY:
    'Without a backup, you could lose your coins for good if anything goes wrong. We strongly recommend that you back up your wallet first.',
  TR_FIRMWARE_IS_UP_TO_DATE: 'Firmware ready',
  TR_FIRMWARE_NEW_FW_DESCRIPTION:
    'New firmware is ready for your Vexlon. Install it to get the latest features and security improvements.',
  TR_FIRMWARE_NO_UPDATE: 'No update found',
  TR_FIRMWARE_NO_UPDATE_DESCRIPTION:
    'Orvel found no firmware that your Vexlon can install. Check your internet connection, then start Orvel again.',
  TR_FIRMWARE_PARTIALLY_UPDATED: 'One more update to go',
  TR_FIRMWARE_RECONNECT_TO_START: 'Reconnect your Vexlon to start the new firmware.',
  TR_FIRMWARE_REINSTALL_FW_DESCRIPTION:
    'Your Vexlon already has the latest firmware. You can install it again if you need to.',
  TR_FIRMWARE_STATUS_INSTALLATION_COMPLETED: 'Completed',
  TR_FIRMWARE_SUBHEADING:
    'A new Vexlon comes without firmware, so that you always start with the latest version. Install it now.',
  TR_FIRMWARE_UPDATE_REQUIRED_EXPLAINED:
    'The firmware on your Vexlon is too old for this version of Orvel. Update it to continue.',
  TR_FIRMWARE_VALIDATION_ILVAR_V2: 'You need to upgrade to bootloader 1.8.0 first',
  TR_FIRMWARE_VALIDATION_TOO_OLD: 'Firmware is too old for your device',
  TR_FIRMWARE_VALIDATION_UNMATCHING_DEVICE: 'Firmware does not match your device',
  TR_FIRMWARE_VALIDATION_UNRECOGNIZED_FORMAT: 'Unrecognized firmware image type',
  TR_FW_INSTALLATION_FAILED: 'Installation failed',
  TR_FW_INSTALLATION_FAILED_ADVICE:
    'Check your internet connection, reconnect your Vexlon and start the installation again. Confirm it on the device, and leave the cable in until it is complete.',
  TR_HOLD_BOTH_BUTTONS: 'Hold both buttons while connecting device',
  TR_HOLD_LEFT_BUTTON: 'Hold one or both buttons while you reconnect the USB cable.',
  TR_INSTALL: 'Install',
  TR_INSTALLING: 'Installing',
  TR_INSTALL_FIRMWARE: 'Install firmware',
  TR_NEEDS_ATTENTION_BOOTLOADER: 'Vexlon is in Bootloader mode.',
  TR_NO_FIRMWARE: 'Firmware not installed',
  TR_NO_FIRMWARE_ANY_MORE:
    'There is no firmware on your Vexlon. If an update was interrupted, install the firmware now to finish it.',
  TR_NO_FIRMWARE_EXPLAINED: 'Your Vexlon needs firmware to work. Begin the setup to install it.',
  TR_ONBOARDING_CURRENT_VERSION: 'Current version',
  TR_ONBOARDING_NEW_FW_DESCRIPTION:
    'New firmware is ready for your Vexlon. We recommend that you install it before you go on.',
  TR_ONBOARDING_NEW_VERSION: 'New version',
  TR_REBOOT_INTO_BOOTLOADER: 'Restart your Vexlon in bootloader mode',
  TR_RECONNECT_IN_BOOTLOADER: 'Reconnect your Vexlon in bootloader mode',
  TR_RECONNECT_IN_BOOTLOADER_SUCCESS: 'Your Vexlon is in bootloader mode',
  TR_RECONNECT_IN_NORMAL: 'Reconnect your device',
  TR_RECONNECT_IN_NORMAL_SUCCESS: 'Your Vexlon is connected again',
  TR_SECURITY_CHECKPOINT_GOT_SEED: 'Security checkpoint: Do you have your seed?',
  TR_SKIP_UPDATE: 'Skip update',
  TR_SWIPE_YOUR_FINGERS: 'Swipe your finger across the touchscreen while connecting cable.',
  TR_WAIT_FOR_REBOOT: 'Restarting',
};
