/*
 * Checks that a ticker finds its rates by contract and chain, or by symbol when it has no
 * contract.
 */
import { expect, test } from 'vitest';
import { findCoinRates } from './findCoinRates.ts';

/**
 * The order matters: the last two share a contract, so a ticker that names no chain gets index 2,
 * the first match.
 */
const coins = [
  { symbol: 'usdt' },
  { symbol: 'usdt', mainNetworkSymbol: 'eth', tokenAddress: '0xFa15e' },
  { symbol: 'usdt', mainNetworkSymbol: 'etc', tokenAddress: '0xDac17' },
  { symbol: 'usdt', mainNetworkSymbol: 'eth', tokenAddress: '0xDac17' },
];

test.each([
  ['a token by its contract, whatever its symbol', { symbol: 'USDT (0xdac1)', tokenAddress: '0xdAC17' }, 2],
  ['on its own chain', { symbol: 'usdt', mainNetworkSymbol: 'eth', tokenAddress: '0xDAC17' }, 3],
  ['a coin, and no token of its name', { symbol: 'USDT' }, 0],
  ['nothing for an unknown contract', { symbol: 'usdt', tokenAddress: '0x1' }, undefined],
])('finds %s', (_, ticker, index) =>
  expect(findCoinRates(coins, ticker)).toBe(index === undefined ? undefined : coins[index]),
);
