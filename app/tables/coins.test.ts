/*
 * Compares the application's coin tables with the core's coins.json and with the simulator's
 * prices, so that a change on one side alone fails here.
 */
import { readFileSync } from 'node:fs';
import { PRICED_COINS } from '@orvel/simulator';
import { expect, test } from 'vitest';
import { BITCOIN_FORMATS } from './BITCOIN_FORMATS.ts';
import { FIAT_TABLE } from './FIAT_TABLE.ts';
import { COIN_NETWORKS } from './NETWORKS.ts';

const file = new URL('../../connect/public/data/coins.json', import.meta.url);
const { bitcoin }: { bitcoin: Record<string, unknown>[] } = JSON.parse(readFileSync(file, 'utf8'));

// The core derives a coin's addresses by its own table. With other versions here, the form would refuse them.
test("a coin's addresses are those of the core", () => {
  for (const { symbol, networkType } of COIN_NETWORKS) {
    if (networkType !== 'bitcoin') continue;
    const coin = bitcoin.find(({ coin_shortcut }) => coin_shortcut === symbol.toUpperCase());
    const { pubKeyHash, scriptHash, bech32 } = BITCOIN_FORMATS[symbol] ?? {};
    // The symbol is there to name the coin in a failure. JSON has null but no undefined, so a
    // missing prefix becomes null. A coin that the core lacks gives undefined on the right and
    // fails too.
    expect({ symbol, pubKeyHash, scriptHash, bech32: bech32 || null }).toEqual({
      symbol,
      pubKeyHash: coin?.address_type,
      scriptHash: coin?.address_type_p2sh,
      bech32: coin?.bech32_prefix,
    });
  }
});

test('each coin has a price, under the name that the price service has for it', () => {
  const tickers = FIAT_TABLE.tickers.map(({ coingeckoId, symbol }) => [coingeckoId, symbol]);
  expect(Object.fromEntries(tickers)).toEqual(PRICED_COINS);
  const coins = COIN_NETWORKS.filter(({ testnet }) => !testnet).map(({ symbol }) => symbol);
  // Sorted lists, unlike the object above, also reveal a ticker that is there twice.
  expect(FIAT_TABLE.tickers.map(({ symbol }) => symbol).sort()).toEqual(coins.sort());
});
