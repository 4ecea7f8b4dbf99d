/*
 * Declares the shape of the state tree as two nested interfaces; nothing here exists at run time.
 * Each slice's type comes from its own module through a type-only import, so these imports can't
 * close a cycle between the modules when the program runs. The slices about accounts sit one level
 * deeper, under `wallet`. No field is optional, so a state built by hand has to supply each slice.
 */
import type { NotificationEntry } from '../actions/notifications/NotificationEntry.ts';
import type { AnalyticsState } from './analytics.ts';
import type { BackupState } from './backup.ts';
import type { DesktopUpdateState } from './desktopUpdate.ts';
import type { AppDevice } from './devices.ts';
import type { FirmwareState } from './firmware.ts';
import type { GuideState } from './guide.ts';
import type { LogState } from './log.ts';
import type { MessageSystemState } from './messageSystem.ts';
import type { MetadataState } from './metadata.ts';
import type { ModalState } from './modal.ts';
import type { OnboardingState } from './onboarding.ts';
import type { OrvelState } from './orvel.ts';
import type { ProtocolState } from './protocol.ts';
import type { RecoveryState } from './recovery.ts';
import type { ResizeState } from './resize.ts';
import type { RouterState } from './router.ts';
import type { AccountSearchState } from './wallet/accountSearch.ts';
import type { Account } from './wallet/accounts.ts';
import type { BlockchainState } from './wallet/blockchain.ts';
import type { CoinmarketState } from './wallet/coinmarket.ts';
import type { DiscoveryRecord } from './wallet/discovery.ts';
import type { FeesState } from './wallet/fees.ts';
import type { FiatState } from './wallet/fiat.ts';
import type { FormDraftsState } from './wallet/formDrafts.ts';
import type { GraphState } from './wallet/graph.ts';
import type { ReceiveAddress } from './wallet/receive.ts';
import type { SelectedAccountState } from './wallet/selectedAccount.ts';
import type { SendState } from './wallet/send.ts';
import type { WalletSettings } from './wallet/settings.ts';
import type { TransactionsState } from './wallet/transactions.ts';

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
  orvel: OrvelState;
  /**
   * The URL is kept in parts: "/accounts#/btc/0" gives the pathname "/accounts" and the hash
   * "/btc/0".
   */
  router: RouterState;
  modal: ModalState;
  /**
   * One record for each wallet, not for each device: a device with three hidden wallets open has
   * three records with the same id.
   */
  devices: AppDevice[];
  log: LogState;
  notifications: NotificationEntry[];
  resize: ResizeState;
  analytics: AnalyticsState;
  metadata: MetadataState;
  desktopUpdate: DesktopUpdateState;
  /**
   * Dismissals are kept by message id, with a separate flag for each place where a message can
   * show.
   */
  messageSystem: MessageSystemState;
  guide: GuideState;
  protocol: ProtocolState;
  onboarding: OnboardingState;
  wallet: WalletState;
  recovery: RecoveryState;
  firmware: FirmwareState;
  backup: BackupState;
}
