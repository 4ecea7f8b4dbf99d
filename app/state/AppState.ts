/*
 * Puts the separate state types together into one tree, with `AppState` at the root and everything
 * about accounts and payments grouped under `wallet`. It holds types only and no behaviour. No
 * branch is optional, so a complete state needs a value for each, even if that is an empty list.
 */
import type { AppDevice } from './AppDevice.ts';
import type { BackupState } from './BackupState.ts';
import type { DesktopUpdateState } from './DesktopUpdateState.ts';
import type { FirmwareState } from './FirmwareState.ts';
import type { GuideState } from './GuideState.ts';
import type { LogState } from './LogState.ts';
import type { MessageSystemState } from './MessageSystemState.ts';
import type { MetadataState } from './MetadataState.ts';
import type { ModalState } from './ModalState.ts';
import type { NotificationEntry } from './NotificationEntry.ts';
import type { OnboardingState } from './OnboardingState.ts';
import type { AnalyticsState, OrvelState, ResizeState } from './OrvelState.ts';
import type { ProtocolState } from './ProtocolState.ts';
import type { RecoveryState } from './RecoveryState.ts';
import type { RouterState } from './RouterState.ts';
import type { Account, ReceiveAddress } from './wallet/Account.ts';
import type { BlockchainState } from './wallet/BlockchainState.ts';
import type { CoinmarketState, FormDraftsState } from './wallet/CoinmarketState.ts';
import type { DiscoveryRecord } from './wallet/DiscoveryRecord.ts';
import type { FeesState } from './wallet/FeesState.ts';
import type { FiatState } from './wallet/FiatState.ts';
import type { GraphState } from './wallet/GraphState.ts';
import type { AccountSearchState, SelectedAccountState } from './wallet/SelectedAccountState.ts';
import type { SendState } from './wallet/SendState.ts';
import type { WalletSettings } from './wallet/WalletSettings.ts';
import type { TransactionsState } from './wallet/WalletTransaction.ts';

/** What the renderer knows of the user's accounts. */
export interface WalletState {
  fiat: FiatState;
  graph: GraphState;
  settings: WalletSettings;
  transactions: TransactionsState;
  discovery: DiscoveryRecord[];
  accounts: Account[];
  selectedAccount: SelectedAccountState;
  receive: ReceiveAddress[];
  fees: FeesState;
  blockchain: BlockchainState;
  coinmarket: CoinmarketState;
  send: SendState;
  accountSearch: AccountSearchState;
  formDrafts: FormDraftsState;
}

/** Everything that the renderer knows. */
export interface AppState {
  /**
   * Its `device` is a copy of the selected record in `devices`, so a change to one has to be
   * carried over to the other.
   */
  orvel: OrvelState;
  router: RouterState;
  /**
   * A union told apart by `context`, so one modal at most is open; none is a context of its own.
   */
  modal: ModalState;
  /**
   * One entry for each wallet, so a device with several opened passphrases appears several times.
   */
  devices: AppDevice[];
  log: LogState;
  /**
   * Toasts and events share this list and differ by `context`.
   */
  notifications: NotificationEntry[];
  resize: ResizeState;
  analytics: AnalyticsState;
  /**
   * Where labels are stored; the keys of each wallet are in its own entry in `devices`.
   */
  metadata: MetadataState;
  desktopUpdate: DesktopUpdateState;
  messageSystem: MessageSystemState;
  guide: GuideState;
  protocol: ProtocolState;
  onboarding: OnboardingState;
  wallet: WalletState;
  recovery: RecoveryState;
  firmware: FirmwareState;
  backup: BackupState;
}
