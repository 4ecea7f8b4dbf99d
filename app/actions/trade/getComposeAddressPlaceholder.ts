import type { Account } from '../../state/wallet/Account.ts';
import { NETWORKS } from '../../tables/NETWORKS.ts';
import { nameWallet } from '../device/walletCalls.ts';
import type { Thunk } from '../Thunk.ts';

/**
 * An own address of the oldest kind, to price a bitcoin-like payment before the provider has named its address:
 * that output is the dearest of the usual ones. Nothing for coins with one kind, or without the device.
 */
export const getComposeAddressPlaceholder =
  ({ symbol }: Account): Thunk<Promise<string | undefined>> =>
  async (_dispatch, getState, { connect }) => {
    const find = (type: string) => NETWORKS.find((row) => row.symbol === symbol && row.accountType === type);
    const path = (find('legacy') ?? find('segwit'))?.bip43Path.replace('i', '0');
    if (!path) return undefined;

    const { orvel, wallet } = getState();
    const known = wallet.accounts.find((account) => account.symbol === symbol && account.path === path);
    const [unused] = known?.addresses?.unused ?? [];
    if (unused || !orvel.device?.connected || !orvel.device.available) return unused?.address;

    const params = { coin: symbol, path: `${path}/0/0`, showOnBrenik: false };
    const response = await connect.getAddress({ ...nameWallet(orvel.device), ...params });
    return response.success ? response.payload.address : undefined;
  };
