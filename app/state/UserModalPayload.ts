import type { AccountType, NetworkSymbol, NetworkType } from '../tables/NETWORKS.ts';
import type { RouteName } from '../tables/ROUTES.ts';
import type { AppDevice } from './AppDevice.ts';
import type { Deferred } from './createDeferred.ts';
import type { WalletTransaction } from './wallet/WalletTransaction.ts';

export interface ShownAddress {
  device: AppDevice;
  address: string;
  addressPath: string;
  networkType: NetworkType;
  symbol: NetworkSymbol;
}

/** What a code or a link asks to be paid. */
export interface PaymentRequest {
  address: string;
  /** In the coin's own unit, or the text that stands there in place of a number: its field tells what is wrong. */
  amount?: string;
  destinationTag?: string;
}

/** A row of a file with payments. */
export type ImportedPayment = Record<string, string>;

/** The modals whose opener awaits the user's answer, with the answer. Unanswered, it is false or undefined. */
export interface Decisions {
  'qr-reader': PaymentRequest | undefined;
  'review-transaction': boolean;
  'coinmarket-buy-terms': boolean;
  'coinmarket-sell-terms': boolean;
  'coinmarket-exchange-terms': boolean;
  'coinmarket-exchange-dex-terms': boolean;
  'coinmarket-spend-again': boolean;
  'import-transaction': ImportedPayment[] | undefined;
  'metadata-provider': boolean;
}

type DecisionModal = {
  [Type in keyof Decisions]: {
    type: Type;
    decision: Deferred<Decisions[Type]>;
  } & (Type extends `coinmarket-${string}` ? { provider?: string } : unknown) &
    (Type extends 'review-transaction' ? { device: AppDevice } : unknown);
}[keyof Decisions];

/** The modals that the application opens itself. */
export type UserModalPayload =
  | DecisionModal
  | { type: 'add-account'; device: AppDevice; symbol?: NetworkSymbol; noRedirect?: true }
  | ({ type: 'unverified-address' } & ShownAddress)
  | ({ type: 'address'; confirmed?: boolean; cancelable?: boolean } & ShownAddress)
  | {
      type: 'xpub';
      xpub: string;
      accountPath: string;
      accountIndex: number;
      accountType: AccountType;
      symbol: NetworkSymbol;
      accountLabel?: string;
    }
  | { type: 'device-background-gallery'; device: AppDevice }
  | { type: 'transaction-detail'; tx: WalletTransaction; rbfForm?: boolean }
  | { type: 'passphrase-duplicate'; device: AppDevice; duplicate: AppDevice }
  | { type: 'coinmarket-leave-spend'; routeToContinue: RouteName }
  | { type: 'advanced-coin-settings'; coin: NetworkSymbol }
  | { type: 'wipe-device' | 'pin-mismatch' | 'disconnect-device' | 'log' | 'add-token' | 'safety-checks' };
