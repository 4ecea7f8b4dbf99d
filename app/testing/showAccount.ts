/*
 * Makes the state patch for a wallet whose discovery is complete and whose account page is open.
 * Device, router, discovery and selected account are derived from the one account, so they agree
 * with each other, and the caller's device and wallet fields are laid over them.
 */
import type { AppState } from '../state/AppState.ts';
import type { Account } from '../state/wallet/Account.ts';
import type { DiscoveryRecord } from '../state/wallet/DiscoveryRecord.ts';
import type { WalletTransaction } from '../state/wallet/WalletTransaction.ts';
import { DiscoveryStatus } from '../tables/ACTION_TYPES.ts';
import { getNetwork } from '../utils/network/getNetwork.ts';
import { buildUrl } from '../utils/router/buildUrl.ts';
import { routeInfoForUrl } from '../utils/router/routeInfoForUrl.ts';
import type { Patch } from './createState.ts';
import { createDevice } from './records.ts';

interface Options {
  transactions?: WalletTransaction[];
  /** The wallet's other accounts. */
  others?: Account[];
  device?: Parameters<typeof createDevice>[0];
  wallet?: Patch<AppState['wallet']>;
}

/** The state of a discovered wallet with this account's page open. */
export const showAccount = (
  account: Account,
  { transactions = [], others = [], ...more }: Options = {},
): Patch<AppState> => {
  const { deviceState, symbol, index: accountIndex, accountType } = account;
  const device = createDevice({ state: deviceState, ...more.device });
  const accounts = [account, ...others];
  // The Set drops repeats: two btc accounts and then an eth account give ['btc', 'eth'].
  const networks = [...new Set(accounts.map((known) => known.symbol))];
  const params = { symbol, accountIndex, accountType };
  const discovery: DiscoveryRecord = {
    deviceState,
    networks,
    status: DiscoveryStatus.COMPLETED,
    authConfirm: false,
    index: 0,
    total: 0,
    loaded: 0,
    bundleSize: 0,
    failed: [],
  };
  // The route fields are parsed back from the built URL, so the two match.
  const url = buildUrl('wallet-index', params);
  // Settings are merged after the wallet patch, so passing some keeps enabledNetworks; other
  // wallet fields replace the defaults whole. The chain stands ten blocks above
  // createTransaction's default height.
  return {
    orvel: { device, loaded: true },
    devices: [device],
    router: { url, ...routeInfoForUrl(url) },
    wallet: {
      accounts,
      discovery: [discovery],
      selectedAccount: { status: 'loaded', account, network: getNetwork(symbol)!, discovery, params },
      transactions: { transactions: { [account.key]: transactions } },
      blockchain: { [symbol]: { connected: true, blockHeight: 700_010 } },
      ...more.wallet,
      settings: { enabledNetworks: networks, ...more.wallet?.settings },
    },
  };
};
