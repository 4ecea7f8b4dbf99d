/*
 * Holds the message configuration, the messages currently valid and a record of which were
 * dismissed in which category. A plain fetch success only renews the timestamp, while an update
 * replaces config, sequence and timestamp together. A config that is not remote gets timestamp 0.
 */
import type { MessageSystemState } from '../state/MessageSystemState.ts';
import { createReducer } from './createReducer.ts';

const initialState: MessageSystemState = {
  config: null,
  currentSequence: 0,
  timestamp: 0,
  validMessages: { banner: [], context: [], modal: [] },
  dismissedMessages: {},
};

/**
 * Base for an id with no record yet: dismissing it as a banner gives banner true, with context and
 * modal still false. Later dismissals build on the stored record instead.
 */
const NOT_DISMISSED = { banner: false, context: false, modal: false };

export const messageSystem = createReducer<MessageSystemState>(initialState, {
  '@storage/loaded': (_, { payload }) => payload.messageSystem,
  '@message-system/fetch-config-success': (state) => ({ ...state, timestamp: Date.now() }),
  '@message-system/fetch-config-success-update': (state, { payload: config, isRemote }) => ({
    ...state,
    config,
    currentSequence: config.sequence,
    timestamp: isRemote ? Date.now() : 0,
  }),
  '@message-system/save-valid-messages': (state, { payload: validMessages }) => ({ ...state, validMessages }),
  '@message-system/dismiss-message': (state, { id, category }) => ({
    ...state,
    dismissedMessages: {
      ...state.dismissedMessages,
      [id]: { ...(state.dismissedMessages[id] ?? NOT_DISMISSED), [category]: true },
    },
  }),
});
