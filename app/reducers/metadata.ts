/*
 * Tracks whether metadata is enabled, which provider serves it, and what is being edited or
 * initiated. Stored state replaces the whole slice; the other actions each set one field, so
 * disabling leaves the provider in place.
 */
import type { MetadataState } from '../state/MetadataState.ts';
import { createReducer } from './createReducer.ts';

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
