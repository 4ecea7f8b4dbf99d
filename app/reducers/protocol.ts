/*
 * Holds payment details taken from a coin protocol link until the send form uses them. Saving new
 * details replaces the old ones and sets shouldFillSendForm to false, so filling has to be
 * requested afterwards.
 */
import type { ProtocolState } from '../state/ProtocolState.ts';
import { createReducer } from './createReducer.ts';

const initialState: ProtocolState = { sendForm: {} };

export const protocol = createReducer<ProtocolState>(initialState, {
  '@protocol/fill-send-form': ({ sendForm }, { payload: shouldFillSendForm }) => ({
    sendForm: { ...sendForm, shouldFillSendForm },
  }),
  '@protocol/save-coin-protocol': (_, { payload: { scheme, address, amount } }) => ({
    sendForm: { scheme, address, amount, shouldFillSendForm: false },
  }),
  '@protocol/reset': () => initialState,
});
