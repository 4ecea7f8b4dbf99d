/*
 * Makes the state patch for tests of sending: one connected device, the given accounts, fee levels
 * and fiat rates. The first account decides the device's wallet and is the selected one, so the
 * list can't be empty.
 */
import type { AppState } from '../state/AppState.ts';
import type { Account } from '../state/wallet/Account.ts';
import { getNetwork } from '../utils/network/getNetwork.ts';
import type { Patch } from './createState.ts';
import { createDevice } from './records.ts';

const LEVELS = [
  { label: 'low', feePerUnit: '1', blocks: 36 },
  { label: 'economy', feePerUnit: '5', blocks: 18 },
  { label: 'normal', feePerUnit: '10', blocks: 3 },
  { label: 'high', feePerUnit: '20', blocks: 1 },
] as const;

export const selecting = (account: Account) =>
  ({
    status: 'loaded',
    account,
    network: getNetwork(account.symbol),
  }) as AppState['wallet']['selectedAccount'];

/** The first of these accounts is open and can pay, at 1, 5, 10 or 20 sat/B or at 10 gwei. */
export const sendState = (accounts: Account[], wallet: Patch<AppState['wallet']> = {}): Patch<AppState> => {
  const device = createDevice({ state: accounts[0]!.deviceState });
  // The euro rate is half the dollar rate: 40_000 gives 20_000.
  const rates = (symbol: string, usd: number, tokenAddress?: string) => ({
    symbol,
    tokenAddress,
    current: { symbol, ts: 1, rates: { usd, eur: usd / 2 } },
  });
  // The eth level is 8 gwei in wei, which with 21000 gas costs 0.000168 ETH. Fields in `wallet`
  // replace these whole, so passing fees drops the levels of both coins.
  return {
    devices: [device],
    orvel: { device, online: true },
    wallet: {
      accounts,
      selectedAccount: selecting(accounts[0]!),
      fees: {
        btc: { maxFee: 2000, dustLimit: 546, levels: [...LEVELS] },
        eth: { levels: [{ label: 'normal', feePerUnit: '8000000000', feeLimit: '21000', blocks: 2 }] },
      },
      // First a token that bears the coin's ticker.
      fiat: { coins: [rates('btc', 0.01, '0xFake'), rates('btc', 40_000), rates('eth', 2000)] },
      ...wallet,
    },
  };
};
