/**
 * Holds the English texts of the notification list and of the short messages that pop up. Names in
 * braces are filled by the values passed along: NOTIFICATIONS_UNSEEN_TITLE with the count 3 gives
 * "3 Unread". An apostrophe is plain text, as in "couldn't", unless a brace or angle bracket
 * directly follows it, which it would then quote. The payment texts must stay distinct: one says
 * that the money is free again, others that the payment may still go out or may have gone out
 * already. Whoever reads them decides by that whether sending again could pay twice.
 */
export const notifications = {
  EVENT_DEVICE_CONNECT: 'Device {label} connected',
  EVENT_DEVICE_CONNECT_UNACQUIRED: '{label} connected',
  EVENT_WALLET_CREATED: 'New wallet created',
  METADATA_PROVIDER_AUTH_ERROR:
    'Failed to sync labeling data with cloud provider {provider}. User was logged out.',
  METADATA_PROVIDER_NOT_FOUND_ERROR: 'Failed to find metadata in cloud provider.',
  METADATA_PROVIDER_UNEXPECTED_ERROR:
    'Failed to sync labeling data with cloud provider {provider}. User was logged out.',
  NOTIFICATIONS_ALL_TITLE: 'All activity',
  NOTIFICATIONS_EMPTY_DESC: 'You will see all important notifications here, once they happen.',
  NOTIFICATIONS_EMPTY_TITLE: 'No notifications yet',
  NOTIFICATIONS_IMPORTANT_TITLE: 'Notifications',
  NOTIFICATIONS_SEEN_TITLE: 'All read',
  NOTIFICATIONS_TITLE: 'Notifications',
  NOTIFICATIONS_UNSEEN_TITLE: '{count} Unread',
  TOAST_ACQUIRE_ERROR: 'Acquire error {error}',
  TOAST_AUTH_CONFIRM_ERROR: 'Passphrase confirmation error: {error}',
  TOAST_AUTH_CONFIRM_ERROR_DEFAULT: 'Invalid passphrase',
  TOAST_AUTH_FAILED: 'Authorization error: {error}',
  TOAST_AUTO_UPDATER_ERROR: 'Auto updater error ({state})',
  TOAST_AUTO_UPDATER_NEW_VERSION_FIRST_RUN: 'New version ({version}) installed successfully.',
  TOAST_AUTO_UPDATER_NOT_INSTALLED:
    'The update couldn’t be installed. Check that you may change the program’s file, then try again.',
  TOAST_AUTO_UPDATER_NO_NEW: 'No new updates available.',
  TOAST_BACKUP_SUCCESS: 'Backup success',
  // The same in every language.
  TOAST_COIN_SCHEME_PROTOCOL: '{header}{body}',
  TOAST_COIN_SCHEME_PROTOCOL_ACTION: 'Autofill send form',
  TOAST_COIN_SCHEME_PROTOCOL_HEADER: 'Get to an account to send',
  TOAST_COPY_TO_CLIPBOARD: 'Copied to clipboard',
  TOAST_DEVICE_WIPED: 'Device wiped successfully ',
  TOAST_DISCOVERY_ERROR: 'Account discovery error {error}',
  TOAST_FILE_NOT_SAVED:
    "{file} couldn't be saved. Check that your download folder can be written to and has room.",
  TOAST_FILE_SAVED: 'Saved as {file}',
  TOAST_NOT_STORED:
    "Your latest changes aren't stored on this computer, perhaps because the disk is full. Free some space before you close Orvel: this message goes away once they are stored.",
  TOAST_PIN_CHANGED: 'PIN changed successfully',
  TOAST_RAW_TX_SENT: 'Transaction sent. TXID: {txid}',
  TOAST_SETTINGS_APPLIED: 'Settings changed successfully',
  TOAST_SIGN_MESSAGE_ERROR: 'Sign message error: {error}',
  TOAST_SIGN_MESSAGE_SUCCESS: 'Message signing successful',
  TOAST_SIGN_TX_ERROR: 'Sign transaction error: {error}',
  TOAST_TX_BUTTON: 'View details',
  TOAST_TX_CONFIRMED: 'Transaction {amount} on {account} successfully confirmed',
  TOAST_TX_FAILED: 'A transaction on {account} failed. It moved nothing, but its fee was paid.',
  TOAST_TX_LOST:
    'This payment did not go out, and its money is free again. Check your transactions before you send it again. TXID: {txid}',
  TOAST_TX_NOT_STORED:
    'This payment was not sent: it could not be stored on this computer first, perhaps because the disk is full. Free some space and send it again, or switch off "Remember" for this wallet.',
  TOAST_TX_RECEIVED: '{amount} received on {account}',
  TOAST_TX_PUSH_KEPT:
    'The server has not sent this payment yet, but may still do so. Check your transactions before you send it again. TXID: {txid}',
  TOAST_TX_PUSH_UNKNOWN:
    'The server did not answer, so this payment may have gone out. Check your transactions before you send it again. TXID: {txid}',
  TOAST_TX_SENT: '{amount} sent from {account}',
  TOAST_TRADE_NOT_STORED:
    'This trade was not paid: it could not be stored on this computer first, perhaps because the disk is full. Free some space and pay again.',
  TOAST_VERIFY_ADDRESS_ERROR: 'Verify address error: {error}',
  TOAST_VERIFY_MESSAGE_ERROR: 'Verify message error: {error}',
  TOAST_VERIFY_MESSAGE_SUCCESS: 'Message verification successful',
  TOAST_WALLET_NOT_REMOVED:
    'The wallet is still stored on this computer, perhaps because the disk is full. Free some space, start Orvel again, and eject the wallet if it is still there.',
  TR_ADD_TOKEN_TOAST_SUCCESS: 'Token added',
  TR_BRIDGE_DEV_MODE_START: 'Starting Vexlon Bridge on port 21324',
  TR_BRIDGE_DEV_MODE_STOP: 'Starting Vexlon Bridge on default port',
  TR_NOTIFICATIONS: 'Notifications',
  TR_SELECT_DEVICE: 'Select device',
  TR_STORAGE_CLEARED: 'Storage cleared',
  TR_UNACQUIRED: 'Unrecognized device',
};
