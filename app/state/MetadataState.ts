/** Where the labels are stored. The token is a secret. */
export interface MetadataProviderDetails {
  type: 'dropbox' | 'google' | 'fileSystem';
  isCloud: boolean;
  token?: string;
  user?: string;
}

export interface MetadataState {
  enabled: boolean;
  initiating: boolean;
  provider?: MetadataProviderDetails;
  /** The label that is being edited. */
  editing?: string;
}

/** A label and what it belongs to. */
export type MetadataAddPayload = {
  /** Tells it from other labels: the wallet's state, the account's path, "txid-index", or the address. */
  defaultValue: string;
  /** Missing or empty: no label. */
  value?: string;
} & (
  | { type: 'walletLabel'; deviceState: string }
  | { type: 'accountLabel' | 'addressLabel'; accountKey: string }
  | { type: 'outputLabel'; accountKey: string; txid: string; outputIndex: number }
);
