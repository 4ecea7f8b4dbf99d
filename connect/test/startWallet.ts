// biome-ignore lint/style/noRestrictedImports: part of the tests, which run on local chains
import { startChain, useWebWorkers } from '@orvel/simulator';
import type { PrecomposeParams } from '../core/methods/ComposeTransaction.ts';
import type { AccountInfo } from '../core/methods/GetAccountInfo.ts';
import type { RequestedOutput } from '../core/methods/tx/index.ts';
import type { Response } from '../message/index.ts';
import { startHost, waitFor } from './startHost.ts';

/** The payload of a call that has to succeed. */
export const succeed = async <Result>(call: Promise<Response<Result>>): Promise<Result> => {
  const response = await call;
  if (!response.success) throw new Error(`${response.payload.code}: ${response.payload.error}`);
  return response.payload;
};

/** A host as `startHost` gives it, whose coins live on local chains. */
export async function startWallet({
  coins = ['regtest'],
  ...options
}: Parameters<typeof startHost>[0] & { coins?: string[] } = {}) {
  useWebWorkers();
  const [host, chain] = await Promise.all([startHost(options), startChain()]);
  const { connect } = host;
  for (const coin of coins) {
    const veskar = { type: 'tallymoor', url: [`${chain.url}/${coin}`] };
    await succeed(connect.blockchainSetCustomBackend({ coin, veskar }));
  }
  await waitFor(async () => (await connect.getFeatures()).success, 'the device');

  const getAccount = async (path: string, coin = coins[0]!): Promise<AccountInfo> =>
    succeed(connect.getAccountInfo({ coin, path, details: 'txs' }));

  /** Composes a payment at one fee rate, as the application does. */
  const compose = async (
    { path, addresses, utxo }: AccountInfo,
    outputs: RequestedOutput[],
    { coin = coins[0]!, fee = '5', ...more }: Partial<PrecomposeParams> & { fee?: string } = {},
  ) => {
    const account = { path: path!, addresses: addresses!, utxo: utxo! };
    const params = { coin, outputs, account, feeLevels: [{ feePerUnit: fee }], ...more };
    const [result] = await succeed(connect.composeTransaction(params));
    if (result?.type !== 'final') throw new Error(`Not composed: ${JSON.stringify(result)}`);
    return result;
  };

  return {
    ...host,
    chain,
    getAccount,
    compose,
    /** An account with money: one confirmed output for each amount. */
    fund: async (path: string, amounts: string[], coin = coins[0]!) => {
      const { addresses, descriptor } = await getAccount(path, coin);
      const address = addresses?.unused[0]?.address ?? descriptor;
      for (const amount of amounts) await chain.control(coin, 'pay', { address, amount });
      await chain.control(coin, 'mine', 1);
      return getAccount(path, coin);
    },
    stop: async () => {
      await Promise.all([host.stop(), chain.stop()]);
    },
  };
}

export type Wallet = Awaited<ReturnType<typeof startWallet>>;
