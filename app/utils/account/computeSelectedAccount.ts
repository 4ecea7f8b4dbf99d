import type { AppState } from '../../state/AppState.ts';
import type { AccountParams } from '../../state/RouterState.ts';
import type { AccountNotice, SelectedAccountState } from '../../state/wallet/SelectedAccountState.ts';
import { DiscoveryStatus } from '../../tables/ACTION_TYPES.ts';
import { areAccountsMissing } from '../discovery/areAccountsMissing.ts';
import { getDiscoveryForDevice } from '../discovery/getDiscovery.ts';
import { isDiscoveryRunning } from '../discovery/getDiscoveryStatus.ts';
import { getNetwork } from '../network/getNetwork.ts';

/** What the user should know beside the account, or beside the reason why there is none. */
export const getSelectedAccountModes = (
  { orvel, wallet }: AppState,
  selected?: SelectedAccountState,
): AccountNotice[] | undefined => {
  const { device, loaded } = orvel;
  if (!device || !loaded) return undefined;
  const modes: AccountNotice[] = [];
  if (selected?.status === 'loaded') {
    if (isDiscoveryRunning(selected.discovery)) modes.push('account-loading-others');
    if (!wallet.blockchain[selected.network.symbol]?.connected) modes.push('backend-disconnected');
  }
  if (!device.connected) modes.push('device-disconnected');
  else if (device.authConfirm) modes.push('auth-confirm-failed');
  else if (!device.available) modes.push('device-unavailable');
  return modes.length ? modes : undefined;
};

/** The account that the address names, or the wallet's first. */
export const computeSelectedAccount = (state: AppState): SelectedAccountState => {
  const { orvel, router, wallet } = state;
  const { device } = orvel;
  if (!device) return { status: 'loading', loader: 'waiting-for-device' };
  if (device.authFailed) return { status: 'exception', loader: 'auth-failed' };
  const discovery = getDiscoveryForDevice(state);
  if (!discovery) return { status: 'loading', loader: 'auth' };

  const mode = getSelectedAccountModes(state);
  const [first] = discovery.networks;
  if (!first) return { status: 'exception', loader: 'discovery-empty', mode };

  const params: AccountParams =
    router.params && 'symbol' in router.params
      ? router.params
      : { accountIndex: 0, accountType: 'normal', symbol: first };
  const choice = { network: getNetwork(params.symbol)!, discovery, params, mode };
  const isNamed = (entry: (typeof discovery.failed)[number] | (typeof wallet.accounts)[number]) =>
    entry.symbol === params.symbol &&
    entry.index === params.accountIndex &&
    entry.accountType === params.accountType;

  if (!discovery.networks.includes(params.symbol)) {
    return { status: 'exception', loader: 'account-not-enabled', ...choice };
  }
  if (discovery.failed.some(isNamed)) return { status: 'exception', loader: 'account-not-loaded', ...choice };

  const account = wallet.accounts.find((known) => known.deviceState === device.state && isNamed(known));
  if (account?.visible) {
    const selected = { status: 'loaded', account, ...choice } as const;
    return { ...selected, mode: getSelectedAccountModes(state, selected) };
  }
  if (!device.connected && areAccountsMissing(state, discovery))
    return { status: 'exception', loader: 'account-missing', ...choice };
  if (discovery.error) return { status: 'exception', loader: 'discovery-error', ...choice };
  if (discovery.status !== DiscoveryStatus.COMPLETED) return { status: 'loading', loader: 'account-loading' };
  return { status: 'exception', loader: 'account-not-exists', ...choice };
};
