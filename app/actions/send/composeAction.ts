import type { ComposedLevels, ComposeState, SendFormValues } from '../../state/wallet/SendState.ts';
import type { Thunk } from '../Thunk.ts';
import { composeBitcoinTransaction } from './composeBitcoinTransaction.ts';
import { composeEthereumTransaction, composeRippleTransaction } from './composeSingleOutput.ts';

const COMPOSERS = {
  bitcoin: composeBitcoinTransaction,
  ethereum: composeEthereumTransaction,
  ripple: composeRippleTransaction,
};

/** A form's payment at each fee level, or nothing while there is nothing to compose. No device is asked. */
export const composeAction = (
  values: SendFormValues,
  state: ComposeState,
): Thunk<Promise<ComposedLevels | undefined>> => COMPOSERS[state.account.networkType](values, state);
