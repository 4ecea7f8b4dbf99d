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
