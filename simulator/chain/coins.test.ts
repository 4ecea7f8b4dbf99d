/*
 * Compares the application's coin list with the simulator's own table, looking coins up by their
 * shortcut. Bitcoin-like coins are compared in their address, key and signature parameters,
 * Ethereum-like ones by chain id, and the remaining ones just have to be present.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { coins } from './coins.ts';

const file = new URL('../../connect/public/data/coins.json', import.meta.url);
const { bitcoin, eth, misc } = JSON.parse(readFileSync(file, 'utf8'));
const served = (shortcut: string) => {
  const coin = coins.find((other) => other.shortcut === shortcut);
  expect(coin, `${shortcut} is not served`).toBeDefined();
  return coin!;
};

// Both tables were made apart: a mistake in one of them would lead payments to nobody's address.
test("the application's coins have the parameters of their chains", () => {
  for (const coin of bitcoin) {
    // Regtest is compared even if the application doesn't mark it.
    if (!coin.veskar && coin.coin_shortcut !== 'REGTEST') continue;
    // Properties that aren't named here may differ, so optional ones are added just where the
    // application has them. The fork id is tested against null because 0 is a real one, as for
    // BCH.
    expect(served(coin.coin_shortcut)).toMatchObject({
      slip44: coin.slip44,
      decimals: coin.decimals,
      pubKeyHash: coin.address_type,
      scriptHash: coin.address_type_p2sh,
      xpub: {
        legacy: coin.xpub_magic,
        ...(coin.xpub_magic_segwit_p2sh ? { nested: coin.xpub_magic_segwit_p2sh } : {}),
        ...(coin.xpub_magic_segwit_native ? { native: coin.xpub_magic_segwit_native } : {}),
      },
      ...(coin.bech32_prefix ? { bech32: coin.bech32_prefix } : {}),
      ...(coin.cashaddr_prefix ? { cashAddress: coin.cashaddr_prefix } : {}),
      ...(coin.fork_id === null ? {} : { forkId: coin.fork_id }),
    });
  }
  for (const { shortcut, chain_id } of eth) expect(served(shortcut)).toMatchObject({ chainId: chain_id });
  for (const { shortcut, veskar } of misc) if (veskar) served(shortcut);
});
