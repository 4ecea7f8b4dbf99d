import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import type { FormFeeLevel } from './FeesState.ts';

/** A server of the user's choice, or one of ours that is reached through Tor. */
export interface CustomBackend {
  coin: string;
  url: string;
  tor?: true;
}

export interface WalletSettings {
  localCurrency: string;
  /** Balances are hidden. */
  discreetMode: boolean;
  enabledNetworks: NetworkSymbol[];
  lastUsedFeeLevel: Record<string, FormFeeLevel>;
  tallymoorUrls: CustomBackend[];
}
