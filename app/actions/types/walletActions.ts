import type { Account, NewAccount } from '../../state/wallet/Account.ts';
import type { DiscoveryRecord, DiscoveryUpdate } from '../../state/wallet/DiscoveryRecord.ts';
import type { FormFeeLevel, NetworkFees } from '../../state/wallet/FeesState.ts';
import type { CurrentRates, FiatTicker, LastWeekRates } from '../../state/wallet/FiatState.ts';
import type { GraphData, GraphState } from '../../state/wallet/GraphState.ts';
import type { SelectedAccountState } from '../../state/wallet/SelectedAccountState.ts';
import type { SendFormValues, TxToSign } from '../../state/wallet/SendState.ts';
import type { CustomBackend } from '../../state/wallet/WalletSettings.ts';
import type { WalletTransaction } from '../../state/wallet/WalletTransaction.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import type { NoFields } from './NoFields.ts';

/**
 * Shared by every step between creating and removing a discovery. The payloads have the same type,
 * so only the action's type string tells a start from a stop or a completion.
 */
interface OfDiscovery {
  payload: DiscoveryUpdate;
}

/**
 * Start, success and failure for one account all carry graph data, so each can be matched to what
 * it is about. The aggregated graph's actions carry nothing.
 */
interface OfGraph {
  payload: GraphData;
}

/** What happens to accounts and what is known of them. */
export interface WalletActions {
  '@blockchain/ready': NoFields;
  '@blockchain/reconnect-timeout-start': {
    payload: { symbol: string; id: number; time: number; count: number };
  };
  /** The coin's shortcut, once subscriptions, fees and accounts are fresh. */
  '@blockchain/connected': { payload: string };
  '@blockchain/update-fee': { payload: Record<string, NetworkFees> };

  '@receive/dispose': NoFields;
  '@receive/show-address': { path: string; address: string };
  '@receive/show-unverified-address': { path: string; address: string };

  '@account/dispose': NoFields;
  '@account/create': { payload: NewAccount };
  '@account/remove': { payload: Account[] };
  '@account/update': { payload: Account };
  '@account/change-visibility': { payload: Account };
  '@account/update-selected-account': { payload: SelectedAccountState };

  '@send/store-draft': { key: string; formState: SendFormValues };
  '@send/remove-draft': { key: string };
  /** Without payload nothing is being signed any more. */
  '@send/request-sign-transaction': {
    payload?: { formValues: SendFormValues; transactionInfo: TxToSign };
  };
  '@send/request-push-transaction': { payload?: { tx: string; coin: string } };
  '@send/push-transaction': NoFields;
  /** A server has said that it has a payment that was in doubt, or told as lost. */
  '@send/payment-taken': { txid: string };
  /** Another payment may take a payment off the chain. */
  '@send/payment-doubted': { txid: string };
  /** A payment will never be on the chain: nobody has it, or another one has taken its place. */
  '@send/payment-lost': { txid: string; rival?: string; isOpen?: true };
  '@send/send-raw': { payload: boolean };
  '@send/dispose': NoFields;

  /** With a page, the transactions take its place in the account's history; without, they are new. */
  '@transaction/add': { transactions: WalletTransaction[]; account: Account; page?: number };
  '@transaction/remove': { account: Account; txs: WalletTransaction[] };
  '@transaction/reset': { account: Account };
  '@transaction/replace': { key: string; txid: string; tx: WalletTransaction };
  '@transaction/fetch-init': NoFields;
  '@transaction/fetch-success': NoFields;
  '@transaction/fetch-error': { error: string };

  '@discovery/create': { payload: DiscoveryRecord };
  '@discovery/start': OfDiscovery;
  '@discovery/update': OfDiscovery;
  '@discovery/interrupt': OfDiscovery;
  '@discovery/stop': OfDiscovery;
  '@discovery/complete': OfDiscovery;
  '@discovery/remove': { payload: Pick<DiscoveryRecord, 'deviceState'> };

  '@rate/update': { ticker: FiatTicker; payload: CurrentRates };
  '@rate/remove': { payload: FiatTicker };
  '@rate/last-week-rate-update': { payload: LastWeekRates };
  '@rate/tx-fiat-rate-update': {
    /**
     * The payload is a list, so one action can update many transactions, even of different
     * accounts: each entry names its own `account` and `txid`.
     */
    payload: {
      txid: string;
      /**
       * Any subset of the transaction's fields is accepted, and nothing in the type limits it to
       * rates. Whatever is put in here should therefore be just the fields meant to change.
       */
      updateObject: Partial<WalletTransaction>;
      account: Account;
      ts: number;
    }[];
  };

  '@graph/account-graph-start': OfGraph;
  '@graph/account-graph-success': OfGraph;
  '@graph/account-graph-fail': OfGraph;
  '@graph/aggregated-graph-start': NoFields;
  '@graph/aggregated-graph-success': NoFields;
  '@graph/set-selected-range': { payload: GraphState['selectedRange'] };
  '@graph/set-selected-view': { payload: GraphState['selectedView'] };

  '@account-search/set-coin-filter': { payload?: NetworkSymbol };
  '@account-search/set-search-string': { payload?: string };

  '@formDraft/store-draft': { key: string; formDraft: unknown };
  '@formDraft/remove-draft': { key: string };

  '@wallet-settings/set-local-currency': { localCurrency: string };
  '@wallet-settings/hide-balance': { toggled: boolean };
  '@wallet-settings/change-networks': { payload: NetworkSymbol[] };
  '@wallet-settings/set-last-used-fee-level': { symbol: string; feeLevel?: FormFeeLevel };
  '@wallet-settings/set-tallymoor-urls': { payload: CustomBackend[] };
  '@wallet-settings/add-tallymoor-url': { payload: CustomBackend };
  '@wallet-settings/remove-tallymoor-url': { payload: CustomBackend };
  '@wallet-settings/clear-tor-tallymoor-urls': NoFields;

  '@signVerify/sign-success': { signSignature: string };
  '@signVerify/verify-success': NoFields;
}
