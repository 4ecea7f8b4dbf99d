/*
 * Finds a coin's row by its exact symbol, through a map built once at import; an unknown symbol
 * gives null.
 */
import { COIN_NETWORKS, type NetworkEntry } from '../../tables/NETWORKS.ts';

const bySymbol = new Map<string, NetworkEntry>(COIN_NETWORKS.map((network) => [network.symbol, network]));

/** The row of a coin's normal accounts. */
export const getNetwork = (symbol: string): NetworkEntry | null => bySymbol.get(symbol) ?? null;

/**
 * False for an unknown symbol too.
 */
export const isTestnet = (symbol: string): boolean => !!getNetwork(symbol)?.testnet;
