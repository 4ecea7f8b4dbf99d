import { createReducer } from './createReducer.ts';

/** A payment that another program has asked for through a coin's address scheme. */
export interface CoinProtocol {
  scheme: string;
  address: string;
  amount?: number;
}

export interface ProtocolState {
  sendForm: Partial<CoinProtocol> & { shouldFillSendForm?: boolean };
}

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
