/*
 * Turns an account into the name a user sees: its own label if it has one, else the network's
 * title and a number counted from 1. When the account belongs to a wallet other than the selected
 * one, the name of that wallet goes in front, and the device's label too if it is another device.
 */
import { Translation } from '@orvel/content';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { findAccountDevice } from '../../utils/device/findAccountDevice.ts';
import { isSameDevice } from '../../utils/device/isSameDevice.ts';
import { getNetworkTitleId } from '../../utils/network/getNetworkTitleId.ts';
import { TabularNums } from '../common/TabularNums.tsx';
import { WalletLabeling } from './WalletLabeling.tsx';

/** "Bitcoin #1": the name that an account has without a label. */
export const DefaultAccountName = ({ account }: { account: Pick<Account, 'symbol' | 'index'> }) => (
  <Translation
    id="LABELING_ACCOUNT"
    values={{ networkName: { id: getNetworkTitleId(account.symbol) }, index: account.index + 1 }}
  />
);

/** Names an account, or the first of several; one of another wallet together with that wallet. */
export const AccountLabeling = ({ account }: { account?: Account | readonly Account[] }) => {
  // Brings the three forms of the prop into one list: nothing gives [], one account gives
  // [account], and a list stays as it is.
  const accounts = [account ?? []].flat();
  const [first] = accounts;
  const { owner, isOtherDevice } = useSelector(({ orvel: { device }, devices }) => {
    // One account of the selected wallet is enough to leave the wallet's name out. Without a
    // selected device nothing counts as foreign.
    const isForeign = first && device && accounts.every(({ deviceState }) => deviceState !== device.state);
    const owner = isForeign ? findAccountDevice(first, devices) : undefined;
    return { owner, isOtherDevice: !isSameDevice(device, owner) };
  });
  if (!first) return null;
  return (
    <TabularNums>
      {owner && (
        <>
          <WalletLabeling device={owner} useDeviceLabel={isOtherDevice} />{' '}
        </>
      )}
      {first.metadata.accountLabel || <DefaultAccountName account={first} />}
    </TabularNums>
  );
};
