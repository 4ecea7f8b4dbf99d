/*
 * Tells whether a symbol belongs to a testnet; unknown ones don't.
 */
import { getNetwork } from './getNetwork.ts';

export const isTestnet = (symbol: string): boolean => !!getNetwork(symbol)?.testnet;
