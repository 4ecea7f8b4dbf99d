/*
 * Joins the shown account, the revealed addresses and the transactions into the lists of fresh and
 * used addresses, and lays them out on the receive page. Both lists reveal an address through the
 * same handler, so the lock check applies to them alike.
 */
import { createSelector } from 'reselect';
import { showAddress } from '../../actions/receive/showAddress.ts';
import { WalletLayout } from '../../components/account/WalletLayout.tsx';
import { WalletLayoutHeader } from '../../components/account/WalletLayoutHeader.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppState } from '../../state/AppState.ts';
import { selectShownAccount } from '../../utils/account/findAccounts.ts';
import { getAccountTransactions } from '../../utils/account/getAccountTransactions.ts';
import { getReceiveAddresses } from '../../utils/receive/receiveAddresses.ts';
import { FreshAddress } from './FreshAddress.tsx';
import { UsedAddresses } from './UsedAddresses.tsx';

/**
 * Works the addresses out again only when the account, the receive state or the transactions
 * change by reference; otherwise the last object is returned and the page need not render for it.
 * Without an account the result is empty.
 */
const selectAddresses = createSelector(
  [
    selectShownAccount,
    ({ wallet }: AppState) => wallet.receive,
    ({ wallet }: AppState) => wallet.transactions.transactions,
  ],
  (account, revealed, transactions) =>
    account && {
      account,
      ...getReceiveAddresses(account, revealed, getAccountTransactions(transactions, account)),
    },
);

export const ReceivePage = () => {
  const selectedAccount = useSelector(({ wallet }) => wallet.selectedAccount);
  const addresses = useSelector(selectAddresses);
  const { device, isLocked } = useDevice();
  const actions = useActions({ showAddress });
  // Keeps the title and layout on screen while the device or the account is not there yet.
  if (!device || !addresses) return <WalletLayout title="TR_NAV_RECEIVE" account={selectedAccount} />;

  const { account, fresh, used } = addresses;
  // Without the device the user is asked whether to see the address unverified.
  const locked = isLocked(true);
  // Checks the lock itself, because `UsedAddresses` is not told about it through a prop.
  const show = (path: string, address: string) => {
    if (!locked) void actions.showAddress(path, address);
  };

  // The `key` makes React mount the used addresses anew for another account, so no local state
  // carries over. The fresh address is also disabled while `authConfirm` is set on the device.
  return (
    <WalletLayout title="TR_NAV_RECEIVE" account={selectedAccount}>
      <WalletLayoutHeader title="TR_NAV_RECEIVE" />
      <FreshAddress
        account={account}
        fresh={fresh}
        isDisabled={locked || !!device.authConfirm}
        showAddress={show}
      />
      <UsedAddresses key={account.key} account={account} addresses={used} showAddress={show} />
    </WalletLayout>
  );
};
