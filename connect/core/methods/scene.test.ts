/*
 * Runs a simulated world and a wallet with the scene's seed side by side, and points the wallet's
 * coins at the world's backends. It then compares each scene account with what the device derives,
 * and spends from two of them.
 */
import { RECEIVERS, SCENE_ACCOUNTS, SCENE_SEED, startWorld } from '@orvel/simulator';
import { expect, onTestFinished, test } from 'vitest';
import { startWallet, succeed } from '../../test/startWallet.ts';

test("the usual scene's accounts are the device's, and what they received in the past can be spent", async () => {
  // Port 0 lets the system choose a free port, so the addresses are read from world.backends
  // afterwards.
  const [world, wallet] = await Promise.all([
    startWorld({ port: 0, servicesPort: 0 }),
    startWallet({ seed: SCENE_SEED, coins: [] }),
  ]);
  // Registered before the first expectation, so both are stopped even when one fails.
  onTestFinished(world.stop);
  onTestFinished(wallet.stop);
  const { connect } = wallet;

  for (const { coin, path, descriptor } of Object.values(SCENE_ACCOUNTS)) {
    const veskar = { type: coin === 'xrp' ? 'ripple' : 'tallymoor', url: [world.backends[coin]!] };
    await succeed(connect.blockchainSetCustomBackend({ coin, veskar }));
    expect(await wallet.getAccount(path, coin)).toMatchObject({ descriptor, empty: false });
  }

  for (const { coin, path } of [SCENE_ACCOUNTS.everyday, SCENE_ACCOUNTS.older]) {
    const account = await wallet.getAccount(path, coin);
    const { transaction } = await wallet.compose(account, [{ type: 'send-max', address: RECEIVERS.btc }], {
      coin,
    });
    const { txid } = await succeed(connect.signTransaction({ coin, ...transaction, push: true }));
    expect((await world.chain.state(coin)).pending).toContain(txid);
  }
});
