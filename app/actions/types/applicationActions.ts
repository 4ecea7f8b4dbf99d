import type { Locale, MessageCatalogue } from '@orvel/content';
import type { AppDevice, ButtonRequest, DeviceMetadata, ProcessMode } from '../../state/AppDevice.ts';
import type { AppState } from '../../state/AppState.ts';
import type { UpdateInfo, UpdateProgress, UpdateWindow } from '../../state/DesktopUpdateState.ts';
import type { GuideIndexNode, GuideView } from '../../state/GuideState.ts';
import type { LogEntry } from '../../state/LogState.ts';
import type { MessageCategory, MessageSystemConfig } from '../../state/MessageSystemState.ts';
import type { MetadataProviderDetails } from '../../state/MetadataState.ts';
import type { NotificationEntry } from '../../state/NotificationEntry.ts';
import type { AnalyticsState, DebugSettings, OrvelFlags, OrvelSettings } from '../../state/OrvelState.ts';
import type { CoinProtocol } from '../../state/ProtocolState.ts';
import type { UserModalPayload } from '../../state/UserModalPayload.ts';
import type { Account } from '../../state/wallet/Account.ts';
import type { AppName } from '../../tables/ROUTES.ts';
import type { NoFields } from './NoFields.ts';

interface Switch {
  payload: boolean;
}

interface OfDevice {
  payload: AppDevice;
}

/** What the application and its windows do, with the fields of each action. */
export interface ApplicationActions {
  /** The state with all that the local database holds. */
  /** The orders are those of the first stored transaction of each account that has any below zero. */
  '@storage/loaded': { payload: AppState; firstOrders?: Record<string, number> };

  '@orvel/init': NoFields;
  '@orvel/ready': NoFields;
  '@orvel/error': { error: string };
  '@orvel/set-db-error': { payload?: 'blocked' | 'blocking' | 'unreadable' };
  '@orvel/brenik-connect-initialized': NoFields;
  '@orvel/select-device': { payload?: AppDevice };
  '@orvel/update-selected-device': OfDevice;
  '@orvel/update-passphrase-mode': OfDevice & { hidden: boolean; alwaysOnDevice?: boolean };
  '@orvel/auth-device': OfDevice & { state: string };
  '@orvel/auth-failed': OfDevice;
  '@orvel/request-auth-confirm': NoFields;
  '@orvel/receive-auth-confirm': OfDevice & { success: boolean };
  '@orvel/create-device-instance': OfDevice;
  '@orvel/forget-device': OfDevice;
  '@orvel/remember-lost-device': OfDevice;
  '@orvel/set-unconfirmed-wipe': { payload?: AppDevice['id'] };
  '@orvel/remember-device': OfDevice & { remember: boolean; forceRemember?: boolean };
  '@orvel/set-language': { locale: Locale; messages: MessageCatalogue };
  '@orvel/set-debug-mode': { payload: Partial<DebugSettings> };
  '@orvel/set-flag': { key: keyof OrvelFlags; value: boolean };
  '@orvel/online-status': Switch;
  '@orvel/tor-status': Switch;
  '@orvel/onion-links': Switch;
  '@orvel/app-changed': { payload: AppName };
  /** Without a request the list of the device is emptied. */
  '@orvel/add-button-request': { device: AppDevice | undefined; payload?: ButtonRequest };
  '@orvel/set-process-mode': { device: AppDevice; payload?: ProcessMode };
  '@orvel/set-theme': OrvelSettings['theme'];
  '@orvel/set-autodetect': { payload: Partial<OrvelSettings['autodetect']> };
  '@orvel/lock-device': Switch;
  '@orvel/lock-router': Switch;
  '@orvel/lock-ui': Switch;

  '@modal/close': NoFields;
  '@modal/open-user-context': { payload: UserModalPayload };

  '@log/add': { payload: LogEntry };
  '@log/toggle-exclude-balance-related': NoFields;

  '@notification/toast': { payload: NotificationEntry };
  '@notification/event': { payload: NotificationEntry };
  '@notification/close': { payload: number };
  '@notification/reset-unseen': { payload?: NotificationEntry[] };
  '@notification/remove': { payload: NotificationEntry | NotificationEntry[] };

  '@router/location-change': { url: string };
  '@resize/update-window-size': { screenWidth: number | null; screenHeight: number | null };

  '@analytics/init': { payload: Required<AnalyticsState> };
  '@analytics/enable': NoFields;
  '@analytics/dispose': NoFields;

  '@metadata/enable': NoFields;
  '@metadata/disable': NoFields;
  '@metadata/set-device-metadata': { payload: { deviceState: string; metadata: DeviceMetadata } };
  '@metadata/set-provider': { payload?: MetadataProviderDetails };
  '@metadata/wallet-loaded': { payload: { deviceState: string; walletLabel?: string } };
  '@metadata/account-loaded': { payload: Account };
  '@metadata/account-add': { payload: Account };
  '@metadata/set-editing': { payload?: string };
  '@metadata/set-initiating': Switch;

  '@desktop-update/enable': NoFields;
  '@desktop-update/checking': NoFields;
  '@desktop-update/available': { payload: UpdateInfo };
  '@desktop-update/not-available': { payload?: UpdateInfo };
  '@desktop-update/download': NoFields;
  '@desktop-update/downloading': { payload: UpdateProgress };
  '@desktop-update/ready': { payload: UpdateInfo };
  '@desktop-update/window': { payload: UpdateWindow };
  '@desktop-update/open-early-access-enable': NoFields;
  '@desktop-update/open-early-access-disable': NoFields;
  '@desktop-update/allow-prerelease': Switch;

  '@message-system/fetch-config-success': NoFields;
  '@message-system/fetch-config-success-update': { payload: MessageSystemConfig; isRemote: boolean };
  '@message-system/save-valid-messages': { payload: Record<MessageCategory, string[]> };
  '@message-system/dismiss-message': { id: string; category: MessageCategory };

  '@guide/open': NoFields;
  '@guide/close': NoFields;
  '@guide/set-view': { payload: GuideView };
  '@guide/set-index-node': { payload: GuideIndexNode };
  '@guide/open-node': { payload: GuideIndexNode };
  '@guide/unset-node': NoFields;

  '@protocol/fill-send-form': Switch;
  '@protocol/save-coin-protocol': { payload: CoinProtocol };
  '@protocol/reset': NoFields;
}
