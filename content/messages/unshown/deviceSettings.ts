/**
 * Holds the English texts of the device settings: name, homescreen, rotation, auto-lock, PIN,
 * passphrase, safety checks and custom firmware. None of them has a placeholder, so they need no
 * values, and a brace added to one would turn it into a text that does. Some state facts that have
 * to stay true of the devices: the picture sizes of 128 x 64 and 144 x 144 pixels must change
 * along with what a model accepts. The warnings about a forgotten passphrase and unofficial
 * firmware tell of losses that can't be undone, so a rewording must keep that meaning.
 */
export const deviceSettings = {
  TR_CHANGE_HOMESCREEN: 'Change homescreen',
  TR_DEVICE_SETTINGS: 'Device settings',
  TR_DEVICE_SETTINGS_AFTER_DELAY: 'Lock after',
  TR_DEVICE_SETTINGS_AUTO_LOCK: 'Auto-lock',
  TR_DEVICE_SETTINGS_AUTO_LOCK_SUBHEADING: "Choose how soon your Vexlon locks itself when you don't use it.",
  TR_DEVICE_SETTINGS_CUSTOM_FIRMWARE_BUTTON: 'Install firmware',
  TR_DEVICE_SETTINGS_CUSTOM_FIRMWARE_DESCRIPTION:
    "Choose this only if you know exactly what you're doing. Unofficial firmware can cost you your coins.",
  TR_DEVICE_SETTINGS_DEVICE_LABEL: 'Device name',
  TR_DEVICE_SETTINGS_DISPLAY_ROTATION: 'Display rotation',
  TR_DEVICE_SETTINGS_HOMESCREEN_IMAGE_SETTINGS:
    'Choose a black and white picture of 128 x 64 pixels for Model Ilvar, or a picture of 144 x 144 pixels for Model Sorn.',
  TR_DEVICE_SETTINGS_HOMESCREEN_SELECT_FROM_GALLERY: 'Select from gallery',
  TR_DEVICE_SETTINGS_HOMESCREEN_TITLE: 'Homescreen',
  TR_DEVICE_SETTINGS_HOMESCREEN_UPLOAD_IMAGE: 'Upload image',
  TR_DEVICE_SETTINGS_PASSPHRASE_DESC:
    'A passphrase opens a Hidden wallet, and every passphrase opens a different one. Nobody can recover a forgotten passphrase.',
  TR_DEVICE_SETTINGS_PASSPHRASE_TITLE: 'Passphrase',
  TR_DEVICE_SETTINGS_PIN_PROTECTION_DESC:
    'A PIN protects your coins if someone else gets hold of your Vexlon.',
  TR_DEVICE_SETTINGS_PIN_PROTECTION_TITLE: 'PIN',
  TR_DEVICE_SETTINGS_SAFETY_CHECKS_BUTTON: 'Change',
  TR_DEVICE_SETTINGS_SAFETY_CHECKS_DESC: 'Choose what your Vexlon does when an action looks unusual.',
  TR_DEVICE_SETTINGS_SAFETY_CHECKS_TITLE: 'Safety checks',
  TR_DROP_IMAGE: 'Drop your image here',
  TR_EAST: 'East',
  TR_INVALID_FILE_SELECTED: "You can't use this file",
  TR_NORTH: 'North',
  TR_SAFETY_CHECKS_BANNER_CHANGE: 'Change',
  TR_SAFETY_CHECKS_DISABLED_WARNING:
    'Safety checks are off. Your Vexlon may let you do things that put your coins at risk.',
  TR_SOUTH: 'South',
  TR_UPLOAD_IMAGE: 'Upload image',
  TR_WEST: 'West',
};
