import { createReducer } from './createReducer.ts';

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

export const metadata = createReducer<MetadataState>(
  { enabled: false, initiating: false },
  {
    '@storage/loaded': (_, { payload }) => payload.metadata,
    '@metadata/enable': (state) => ({ ...state, enabled: true }),
    '@metadata/disable': (state) => ({ ...state, enabled: false }),
    '@metadata/set-provider': (state, { payload: provider }) => ({ ...state, provider }),
    '@metadata/set-editing': (state, { payload: editing }) => ({ ...state, editing }),
    '@metadata/set-initiating': (state, { payload: initiating }) => ({ ...state, initiating }),
  },
);
