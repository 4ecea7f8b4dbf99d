/*
 * Turns a notification entry into an element. A table gives for each type the variant, the
 * message, perhaps an icon, and what further values its text needs; the entry's own text fields
 * are values without being named. Types whose text or action needs more than the entry also name a
 * wrapper, which adds that and then draws the view. The view is passed in, so the same table
 * serves whoever draws entries.
 */
import type { IconName } from '@orvel/components';
import type { MessageId, TranslationValues } from '@orvel/content';
import type { ComponentType } from 'react';
import type { NotificationEntry } from '../../state/NotificationEntry.ts';
import type { NotificationVariant } from '../../utils/notification/notificationVariants.ts';
import type { NotificationView } from './NotificationView.tsx';
import {
  WithAction,
  WithCoinProtocolScheme,
  WithProvider,
  WithTransaction,
  type WrapperProps,
} from './wrappers.tsx';

interface Template<Entry> {
  variant: NotificationVariant;
  /**
   * A function where one type has two texts, chosen by a field of the entry.
   */
  message: MessageId | ((entry: Entry) => MessageId);
  icon?: IconName;
  /** Beside the entry's own fields, which are values too. */
  values?(entry: Entry): TranslationValues;
  /** Adds what only the state knows, and the action. */
  Wrapper?: ComponentType<WrapperProps<Entry>>;
}

/**
 * The literal types kept by as const let the results be spread into a Template, whose variant
 * isn't just any string.
 */
const error = (message: MessageId) => ({ variant: 'error', message }) as const;
const success = (message: MessageId, icon?: IconName) => ({ variant: 'success', message, icon }) as const;
const info = (message: MessageId, icon?: IconName) => ({ variant: 'info', message, icon }) as const;

/**
 * Every type needs a row, and its functions see the entry narrowed to that type, so isFailed or
 * devMode can be read without a check.
 */
const TEMPLATES: { [Type in NotificationEntry['type']]: Template<NotificationEntry & { type: Type }> } = {
  'coin-scheme-protocol': {
    variant: 'transparent',
    message: 'TOAST_COIN_SCHEME_PROTOCOL',
    Wrapper: WithCoinProtocolScheme,
  },
  'acquire-error': error('TOAST_ACQUIRE_ERROR'),
  'auth-failed': error('TOAST_AUTH_FAILED'),
  'auth-confirm-error': {
    ...error('TOAST_AUTH_CONFIRM_ERROR'),
    values: (entry) => ({ error: entry.error || { id: 'TOAST_AUTH_CONFIRM_ERROR_DEFAULT' } }),
  },
  'discovery-error': error('TOAST_DISCOVERY_ERROR'),
  'backup-failed': error('TOAST_BACKUP_FAILED'),
  'backup-success': success('TOAST_BACKUP_SUCCESS', 'SETTINGS'),
  'settings-applied': success('TOAST_SETTINGS_APPLIED', 'SETTINGS'),
  'pin-changed': success('TOAST_PIN_CHANGED', 'SETTINGS'),
  'device-wiped': success('TOAST_DEVICE_WIPED', 'SETTINGS'),
  'copy-to-clipboard': success('TOAST_COPY_TO_CLIPBOARD'),
  'file-saved': success('TOAST_FILE_SAVED', 'DOWNLOAD'),
  'file-not-saved': error('TOAST_FILE_NOT_SAVED'),
  'tx-received': { ...info('TOAST_TX_RECEIVED', 'RECEIVE'), Wrapper: WithTransaction },
  'tx-sent': { ...success('TOAST_TX_SENT', 'SEND'), Wrapper: WithTransaction },
  'tx-confirmed': {
    variant: 'info',
    message: ({ isFailed }) => (isFailed ? 'TOAST_TX_FAILED' : 'TOAST_TX_CONFIRMED'),
    Wrapper: WithTransaction,
  },
  'raw-tx-sent': success('TOAST_RAW_TX_SENT', 'SEND'),
  'tx-lost': error('TOAST_TX_LOST'),
  'tx-not-stored': {
    variant: 'error',
    message: ({ isTrade }) => (isTrade ? 'TOAST_TRADE_NOT_STORED' : 'TOAST_TX_NOT_STORED'),
  },
  'tx-push-kept': error('TOAST_TX_PUSH_KEPT'),
  'tx-push-unknown': error('TOAST_TX_PUSH_UNKNOWN'),
  'sign-tx-error': { ...error('TOAST_SIGN_TX_ERROR'), values: (entry) => ({ error: entry.error }) },
  'verify-address-error': error('TOAST_VERIFY_ADDRESS_ERROR'),
  'sign-message-error': error('TOAST_SIGN_MESSAGE_ERROR'),
  'verify-message-error': error('TOAST_VERIFY_MESSAGE_ERROR'),
  'sign-message-success': success('TOAST_SIGN_MESSAGE_SUCCESS'),
  'verify-message-success': success('TOAST_VERIFY_MESSAGE_SUCCESS'),
  error: { ...error('TOAST_GENERIC_ERROR'), values: (entry) => ({ error: entry.error }) },
  'clear-storage': success('TR_STORAGE_CLEARED'),
  'not-stored': error('TOAST_NOT_STORED'),
  'wallet-not-removed': error('TOAST_WALLET_NOT_REMOVED'),
  'bridge-dev-restart': {
    variant: 'info',
    message: ({ devMode }) => (devMode ? 'TR_BRIDGE_DEV_MODE_START' : 'TR_BRIDGE_DEV_MODE_STOP'),
  },
  'metadata-not-found-error': error('METADATA_PROVIDER_NOT_FOUND_ERROR'),
  'metadata-auth-error': { ...error('METADATA_PROVIDER_AUTH_ERROR'), Wrapper: WithProvider },
  'metadata-unexpected-error': { ...error('METADATA_PROVIDER_UNEXPECTED_ERROR'), Wrapper: WithProvider },
  'auto-updater-error': error('TOAST_AUTO_UPDATER_ERROR'),
  'auto-updater-not-installed': error('TOAST_AUTO_UPDATER_NOT_INSTALLED'),
  'auto-updater-no-new': info('TOAST_AUTO_UPDATER_NO_NEW'),
  'auto-updater-new-version-first-run': info('TOAST_AUTO_UPDATER_NEW_VERSION_FIRST_RUN'),
  'add-token-success': success('TR_ADD_TOKEN_TOAST_SUCCESS'),
  'user-feedback-send-success': success('TR_GUIDE_FEEDBACK_SENT'),
  'user-feedback-send-error': error('TR_GUIDE_FEEDBACK_ERROR'),
  'device-connect': {
    ...info('EVENT_DEVICE_CONNECT'),
    // The device is an object, which getTextFields drops, so its label has to be passed on by
    // name.
    values: ({ device }) => ({ label: device?.label }),
    Wrapper: WithAction,
  },
  'device-connect_unacquired': {
    variant: 'warning',
    message: 'EVENT_DEVICE_CONNECT_UNACQUIRED',
    values: () => ({ label: { id: 'TR_UNACQUIRED' } }),
    Wrapper: WithAction,
  },
  '@orvel/auth-device': info('EVENT_WALLET_CREATED'),
};

/** The core names the state in which a device can't do what was asked. */
const DEVICE_STATES: Record<string, MessageId> = {
  'ui-device_seedless': 'TR_YOUR_DEVICE_IS_SEEDLESS',
  'ui-device_not_initialized': 'TR_DEVICE_NOT_INITIALIZED',
  'ui-device_bootloader_mode': 'TR_DEVICE_IN_BOOTLOADER',
};

/**
 * Keeps strings alone. Objects, numbers and flags are left out, so a template whose error may be
 * an object passes it on through values.
 */
const getTextFields = (entry: NotificationEntry) =>
  Object.fromEntries(
    Object.entries(entry).filter(([, value]) => typeof value === 'string'),
  ) as TranslationValues;

/**
 * Replaces an error code of the table by a message to be translated, and leaves other errors as
 * they are. The code ui-device_seedless becomes the id TR_YOUR_DEVICE_IS_SEEDLESS, whereas No
 * answer goes through as text.
 */
const explain = ({ error: code, ...values }: TranslationValues): TranslationValues => {
  const id = typeof code === 'string' ? DEVICE_STATES[code] : undefined;
  return { ...values, error: id ? { id } : code };
};

/** An entry with its text, icon and action, drawn by the view. */
export const renderNotification = (entry: NotificationEntry, View: NotificationView) => {
  // The types rule out an unknown type, but at run time one without a row gets the general text
  // instead of failing here. The cast is there because a union of templates can't be called with
  // the whole entry.
  const { variant, message, icon, values, Wrapper } = (TEMPLATES[entry.type] ??
    info('TR_404_DESCRIPTION')) as Template<NotificationEntry>;
  // Values of the template win over fields of the same name, and explain runs last so that it sees
  // an error from either source.
  const props = {
    notification: entry,
    variant,
    icon,
    message: {
      id: typeof message === 'function' ? message(entry) : message,
      values: explain({ ...getTextFields(entry), ...values?.(entry) }),
    },
  };
  // React takes the key apart from the spread props, so it is written out; the id keeps an element
  // with its entry when the list changes.
  return Wrapper ? <Wrapper key={entry.id} View={View} {...props} /> : <View key={entry.id} {...props} />;
};
