/*
 * Keeps the addresses shown for receiving, one entry for each address, until a dispose empties the
 * list.
 */
import type { ReceiveAddress } from '../../state/wallet/Account.ts';
import { createReducer } from '../createReducer.ts';

const show = (state: ReceiveAddress[], shown: ReceiveAddress) => {
  const index = state.findIndex(({ address }) => address === shown.address);
  // A known address keeps its place and path; only the flag follows the latest showing, so a
  // verified one can become unverified again.
  return index < 0
    ? [shown, ...state]
    : state.with(index, { ...state[index]!, isVerified: shown.isVerified });
};

/** Newest first. */
export const receive = createReducer<ReceiveAddress[]>([], {
  '@receive/dispose': () => [],
  '@receive/show-address': (state, { path, address }) => show(state, { path, address, isVerified: true }),
  '@receive/show-unverified-address': (state, { path, address }) =>
    show(state, { path, address, isVerified: false }),
});
