import type { MessageId } from '@orvel/content';
import type { AppDevice, DeviceReport } from './AppDevice.ts';
import type { UpdateState } from './DesktopUpdateState.ts';

/** What went wrong: in the words of a device or a server, or in ours, which are translated. */
export type ErrorText = string | { id: MessageId; values?: Record<string, ErrorText> };

interface TransactionFields {
  formattedAmount: string;
  device?: AppDevice;
  descriptor: string;
  symbol: string;
  txid: string;
  /** The transaction moved nothing. */
  isFailed?: boolean;
}

/** What is told of each type beside its name. */
type ToastFields =
  | { type: 'acquire-error'; device?: DeviceReport; error: string }
  | { type: 'auth-confirm-error'; error?: string }
  | {
      type:
        | 'auth-failed'
        | 'discovery-error'
        | 'sign-message-error'
        | 'verify-message-error'
        | 'verify-address-error';
      error: string;
    }
  | { type: 'error' | 'sign-tx-error'; error: ErrorText }
  | { type: 'auto-updater-error'; state: UpdateState }
  | { type: 'auto-updater-new-version-first-run'; version: string }
  | { type: 'bridge-dev-restart'; devMode: boolean }
  | { type: 'coin-scheme-protocol'; scheme: string; address: string; amount?: string; autoClose: false }
  | { type: 'file-saved' | 'file-not-saved'; file: string }
  | { type: 'raw-tx-sent' | 'tx-lost' | 'tx-push-kept' | 'tx-push-unknown'; txid: string }
  | { type: 'tx-not-stored'; isTrade: boolean }
  | ({ type: 'tx-sent' | 'tx-received' | 'tx-confirmed' } & TransactionFields)
  | {
      type:
        | 'add-token-success'
        | 'auto-updater-no-new'
        | 'auto-updater-not-installed'
        | 'backup-failed'
        | 'backup-success'
        | 'clear-storage'
        | 'copy-to-clipboard'
        | 'device-wiped'
        | 'not-stored'
        | 'pin-changed'
        | 'settings-applied'
        | 'metadata-auth-error'
        | 'metadata-not-found-error'
        | 'metadata-unexpected-error'
        | 'sign-message-success'
        | 'verify-message-success'
        | 'wallet-not-removed'
        | 'user-feedback-send-error'
        | 'user-feedback-send-success';
    };

interface CommonFields {
  /** Milliseconds until a toast closes by itself, or false for one that stays. */
  autoClose?: number | false;
  device?: DeviceReport;
  seen?: boolean;
}

export type ToastPayload = ToastFields & CommonFields;

export type EventPayload =
  | ToastPayload
  | ({ type: 'device-connect' | 'device-connect_unacquired' | '@orvel/auth-device' } & CommonFields);

/** Something that happened, for a toast or for the list of notifications. */
export type NotificationEntry = EventPayload & {
  context: 'toast' | 'event';
  /** About the time of creation in milliseconds; later entries have higher ones. */
  id: number;
  closed?: boolean;
};
