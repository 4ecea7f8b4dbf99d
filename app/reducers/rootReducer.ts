import { combineReducers, type Reducer } from 'redux';
import type { AppAction } from '../actions/AppAction.ts';
import type { AppState, WalletState } from '../state/AppState.ts';
import { analytics } from './analytics.ts';
import { backup } from './backup.ts';
import { desktopUpdate } from './desktopUpdate.ts';
import { devices } from './devices.ts';
import { firmware } from './firmware.ts';
import { guide } from './guide.ts';
import { log } from './log.ts';
import { messageSystem } from './messageSystem.ts';
import { metadata } from './metadata.ts';
import { modal } from './modal.ts';
import { notifications } from './notifications.ts';
import { onboarding } from './onboarding.ts';
import { orvel } from './orvel.ts';
import { protocol } from './protocol.ts';
import { recovery } from './recovery.ts';
import { resize } from './resize.ts';
import { router } from './router.ts';
import { accountSearch } from './wallet/accountSearch.ts';
import { accounts } from './wallet/accounts.ts';
import { blockchain } from './wallet/blockchain.ts';
import { coinmarket } from './wallet/coinmarket.ts';
import { discovery } from './wallet/discovery.ts';
import { fees } from './wallet/fees.ts';
import { fiat } from './wallet/fiat.ts';
import { formDrafts } from './wallet/formDrafts.ts';
import { graph } from './wallet/graph.ts';
import { receive } from './wallet/receive.ts';
import { selectedAccount } from './wallet/selectedAccount.ts';
import { send } from './wallet/send.ts';
import { settings } from './wallet/settings.ts';
import { transactions } from './wallet/transactions.ts';

/**
 * Requires exactly one reducer for each key of the state, typed for that key, so a slice added to
 * the state type but not here fails to compile.
 */
type Slices<State> = { [Name in keyof State]: Reducer<State[Name], AppAction> };

/**
 * The cast changes types only; at run time this is Redux's own combineReducers, which rejects a
 * slice that returns undefined.
 */
const combine = combineReducers as unknown as <State>(slices: Slices<State>) => Reducer<State, AppAction>;

/**
 * The keys become the property names under wallet in the state, so renaming one moves its slice.
 */
const wallet = combine<WalletState>({
  fiat,
  graph,
  settings,
  transactions,
  discovery,
  accounts,
  selectedAccount,
  receive,
  fees,
  blockchain,
  coinmarket,
  send,
  accountSearch,
  formDrafts,
});

export const rootReducer = combine<AppState>({
  orvel,
  router,
  modal,
  devices,
  log,
  notifications,
  resize,
  analytics,
  metadata,
  desktopUpdate,
  messageSystem,
  guide,
  protocol,
  onboarding,
  wallet,
  recovery,
  firmware,
  backup,
});
