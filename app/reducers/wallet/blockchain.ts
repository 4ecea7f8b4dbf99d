/*
 * Tracks the connection, latest block and explorer links of each coin's backend. Connection events
 * name a coin by its shortcut, which is lowercased to find the entry, while reconnect timers bring
 * the symbol itself. All updates go through change, which also hands over the coin's default
 * explorer, so links can follow a custom server and return to the default after an error.
 */
import type { BlockchainState, BlockchainStatus } from '../../state/wallet/BlockchainState.ts';
import { COIN_NETWORKS, type Explorer } from '../../tables/NETWORKS.ts';
import { createReducer } from '../createReducer.ts';

/** Ledger servers have no pages, whatever address they were given by. */
const hasPages = (symbol: string) =>
  COIN_NETWORKS.find((network) => network.symbol === symbol)?.networkType !== 'ripple';

/**
 * Kept apart from the state, where a connection may have replaced the links. Each connect starts
 * again from these, so moving between servers never builds on an already moved link.
 */
const EXPLORERS = Object.fromEntries(COIN_NETWORKS.map(({ symbol, explorer }) => [symbol, explorer]));

const initialState: BlockchainState = Object.fromEntries(
  COIN_NETWORKS.map(({ symbol, explorer }) => [
    symbol,
    { connected: false, explorer, blockHash: '0', blockHeight: 0, version: '0' },
  ]),
);

/** The same pages on another server: a server of the user's choice explores its chain itself. */
const moveTo = (url: string, link: string) => {
  // Captures what follows the host. A link with path '/tx/' and a url ending in '/' give that url
  // with a single '/tx/', as the trailing slash is cut first. A link that doesn't match adds
  // nothing.
  const path = /^[a-z]+:\/\/[^/]+([a-z0-9\-._~%!$&'()*+,;=:@/]*)/.exec(link)?.[1] ?? '';
  return url.replace(/\/$/, '') + path;
};

/**
 * Symbols without an entry leave the state as it is, so events for coins not in the table are
 * ignored. The own-property check also keeps inherited names from passing as coins.
 */
const change = (
  state: BlockchainState,
  symbol: string,
  update: (status: BlockchainStatus, explorer: Explorer) => BlockchainStatus,
): BlockchainState =>
  Object.hasOwn(state, symbol) ? { ...state, [symbol]: update(state[symbol]!, EXPLORERS[symbol]!) } : state;

/**
 * A connect builds the status afresh, which drops any earlier error and reconnection. An error
 * keeps the last known block but removes the url, and a new block changes only hash and height.
 * The explorer moves only for http or https urls on networks that have pages.
 */
export const blockchain = createReducer<BlockchainState>(initialState, {
  'blockchain-connect': (state, { payload: { coin, url, blockHash, blockHeight, version } }) =>
    change(state, coin.shortcut.toLowerCase(), (_, { tx, account }) => ({
      url,
      explorer:
        /^https?:/.test(url) && hasPages(coin.shortcut.toLowerCase())
          ? { tx: moveTo(url, tx), account: moveTo(url, account) }
          : { tx, account },
      connected: true,
      blockHash,
      blockHeight,
      version,
    })),
  'blockchain-error': (state, { payload: { coin, error } }) =>
    change(state, coin.shortcut.toLowerCase(), ({ url: _, ...status }, explorer) => ({
      ...status,
      connected: false,
      explorer,
      error,
    })),
  'blockchain-block': (state, { payload: { coin, blockHash, blockHeight } }) =>
    change(state, coin.shortcut.toLowerCase(), (status) => ({ ...status, blockHash, blockHeight })),
  '@blockchain/reconnect-timeout-start': (state, { payload: { symbol, id, time, count } }) =>
    change(state, symbol, (status) => ({ ...status, reconnection: { id, time, count } })),
});
