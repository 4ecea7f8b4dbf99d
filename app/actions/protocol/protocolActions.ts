/*
 * Names the payment link scheme, ties it to its network and builds the actions that keep a link's
 * request, fill the send form and reset.
 */
import type { CoinProtocol } from '../../state/ProtocolState.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import type { ActionOf } from '../AppAction.ts';

export const PROTOCOL_SCHEME = { BITCOIN: 'bitcoin' } as const;

/**
 * An unlisted scheme gives undefined, and the type makes callers deal with that.
 */
export const PROTOCOL_TO_NETWORK: Record<string, NetworkSymbol | undefined> = {
  [PROTOCOL_SCHEME.BITCOIN]: 'btc',
};

export const fillSendForm = (payload: boolean): ActionOf<'@protocol/fill-send-form'> => ({
  type: '@protocol/fill-send-form',
  payload,
});

/**
 * The amount stays undefined when the link names none.
 */
export const saveCoinProtocol = (
  scheme: string,
  address: string,
  amount?: CoinProtocol['amount'],
): ActionOf<'@protocol/save-coin-protocol'> => ({
  type: '@protocol/save-coin-protocol',
  payload: { scheme, address, amount },
});

export const resetProtocol = (): ActionOf<'@protocol/reset'> => ({ type: '@protocol/reset' });
