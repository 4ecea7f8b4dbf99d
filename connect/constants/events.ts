/** The channels of the messages that the core sends. */
export const CORE_EVENT = 'CORE_EVENT';
export const UI_EVENT = 'UI_EVENT';
export const DEVICE_EVENT = 'DEVICE_EVENT';
export const TRANSPORT_EVENT = 'TRANSPORT_EVENT';
/**
 * Unlike the UI, device, transport and blockchain channels, this one has no table below that
 * shares its name.
 */
export const RESPONSE_EVENT = 'RESPONSE_EVENT';
export const BLOCKCHAIN_EVENT = 'BLOCKCHAIN_EVENT';

/**
 * openPage waits for BOOTSTRAP: it stops the running time limit and settles the promise, while
 * other types from the frame go to onMessage. The embedded page must send exactly this string, or
 * opening fails with Init_IframeTimeout or, one second after the page has loaded, with
 * Init_IframeBlocked.
 */
export const IFRAME = Object.freeze({
  BOOTSTRAP: 'iframe-bootstrap',
  INIT: 'iframe-init',
  LOADED: 'iframe-loaded',
  ERROR: 'iframe-error',
  CALL: 'iframe-call',
});

/**
 * The strings share no prefix: three of them begin with "open-", "ui-" and "window.", so a test
 * for "popup-" would miss them. Compare with the members instead.
 */
export const POPUP = Object.freeze({
  BOOTSTRAP: 'popup-bootstrap',
  LOADED: 'popup-loaded',
  INIT: 'popup-init',
  ERROR: 'popup-error',
  EXTENSION_USB_PERMISSIONS: 'open-usb-permissions',
  HANDSHAKE: 'popup-handshake',
  CLOSED: 'popup-closed',
  CANCEL_POPUP_REQUEST: 'ui-cancel-popup-request',
  CLOSE_WINDOW: 'window.close',
});

/**
 * AbstractMethod.ask posts a REQUEST_ type and waits for its RECEIVE_ partner, so both ends must
 * use the same pair. FIRMWARE_NOT_COMPATIBLE serves twice: checkFirmwareRange returns it when no
 * popup is in use, and otherwise asks it as a question answered by RECEIVE_CONFIRMATION. SEEDLESS
 * also stands in allowDeviceMode as the name of a device mode.
 */
export const UI = Object.freeze({
  TRANSPORT: 'ui-no_transport',
  BOOTLOADER: 'ui-device_bootloader_mode',
  NOT_IN_BOOTLOADER: 'ui-device_not_in_bootloader_mode',
  REQUIRE_MODE: 'ui-device_require_mode',
  INITIALIZE: 'ui-device_not_initialized',
  SEEDLESS: 'ui-device_seedless',
  FIRMWARE_OLD: 'ui-device_firmware_old',
  FIRMWARE_OUTDATED: 'ui-device_firmware_outdated',
  FIRMWARE_NOT_SUPPORTED: 'ui-device_firmware_unsupported',
  FIRMWARE_NOT_COMPATIBLE: 'ui-device_firmware_not_compatible',
  FIRMWARE_NOT_INSTALLED: 'ui-device_firmware_not_installed',
  FIRMWARE_PROGRESS: 'ui-firmware-progress',
  DEVICE_NEEDS_BACKUP: 'ui-device_needs_backup',
  REQUEST_UI_WINDOW: 'ui-request_window',
  CLOSE_UI_WINDOW: 'ui-close_window',
  REQUEST_PERMISSION: 'ui-request_permission',
  REQUEST_CONFIRMATION: 'ui-request_confirmation',
  REQUEST_PIN: 'ui-request_pin',
  INVALID_PIN: 'ui-invalid_pin',
  REQUEST_PASSPHRASE: 'ui-request_passphrase',
  REQUEST_PASSPHRASE_ON_DEVICE: 'ui-request_passphrase_on_device',
  INVALID_PASSPHRASE: 'ui-invalid_passphrase',
  INVALID_PASSPHRASE_ACTION: 'ui-invalid_passphrase_action',
  CONNECT: 'ui-connect',
  LOADING: 'ui-loading',
  SET_OPERATION: 'ui-set_operation',
  SELECT_DEVICE: 'ui-select_device',
  SELECT_ACCOUNT: 'ui-select_account',
  SELECT_FEE: 'ui-select_fee',
  UPDATE_CUSTOM_FEE: 'ui-update_custom_fee',
  INSUFFICIENT_FUNDS: 'ui-insufficient_funds',
  REQUEST_BUTTON: 'ui-button',
  REQUEST_WORD: 'ui-request_word',
  RECEIVE_PERMISSION: 'ui-receive_permission',
  RECEIVE_CONFIRMATION: 'ui-receive_confirmation',
  RECEIVE_PIN: 'ui-receive_pin',
  RECEIVE_PASSPHRASE: 'ui-receive_passphrase',
  RECEIVE_DEVICE: 'ui-receive_device',
  CHANGE_ACCOUNT: 'ui-change_account',
  RECEIVE_ACCOUNT: 'ui-receive_account',
  RECEIVE_FEE: 'ui-receive_fee',
  RECEIVE_WORD: 'ui-receive_word',
  CHANGE_SETTINGS: 'ui-change_settings',
  CUSTOM_MESSAGE_REQUEST: 'ui-custom_request',
  CUSTOM_MESSAGE_RESPONSE: 'ui-custom_response',
  LOGIN_CHALLENGE_REQUEST: 'ui-login_challenge_request',
  LOGIN_CHALLENGE_RESPONSE: 'ui-login_challenge_response',
  BUNDLE_PROGRESS: 'ui-bundle_progress',
  ADDRESS_VALIDATION: 'ui-address_validation',
  IFRAME_FAILURE: 'ui-iframe_failure',
});

/**
 * CONNECT is also a key of UI and BLOCKCHAIN, with another string in each. BUTTON, PIN,
 * PASSPHRASE, PASSPHRASE_ON_DEVICE and WORD lack the "device-" prefix. AbstractMethod posts
 * CONNECT itself when a first read permission is saved.
 */
export const DEVICE = Object.freeze({
  CONNECT: 'device-connect',
  CONNECT_UNACQUIRED: 'device-connect_unacquired',
  DISCONNECT: 'device-disconnect',
  CHANGED: 'device-changed',
  ACQUIRE: 'device-acquire',
  RELEASE: 'device-release',
  ACQUIRED: 'device-acquired',
  RELEASED: 'device-released',
  USED_ELSEWHERE: 'device-used_elsewhere',
  LOADING: 'device-loading',
  BUTTON: 'button',
  PIN: 'pin',
  PASSPHRASE: 'passphrase',
  PASSPHRASE_ON_DEVICE: 'passphrase_on_device',
  WORD: 'word',
  WAIT_FOR_SELECTION: 'device-wait_for_selection',
});

export const TRANSPORT = Object.freeze({
  START: 'transport-start',
  ERROR: 'transport-error',
  UPDATE: 'transport-update',
  STREAM: 'transport-stream',
  REQUEST: 'transport-request_device',
  DISABLE_WEBUSB: 'transport-disable_webusb',
  START_PENDING: 'transport-start_pending',
});

/**
 * FIAT_RATES_UPDATE is the one string here without the "blockchain-" prefix.
 */
export const BLOCKCHAIN = Object.freeze({
  CONNECT: 'blockchain-connect',
  ERROR: 'blockchain-error',
  BLOCK: 'blockchain-block',
  NOTIFICATION: 'blockchain-notification',
  FIAT_RATES_UPDATE: 'fiat-rates-update',
});
