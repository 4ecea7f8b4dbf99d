/*
 * Shows the send form inside the wallet layout once the selected account has loaded. The form is
 * keyed by the account, so a switch of accounts mounts a new form instead of reusing the old one's
 * state.
 */
import { WalletLayout } from '../../components/account/WalletLayout.tsx';
import { useSelector } from '../../hooks/useSelector.ts';
import { selectShownAccount } from '../../utils/account/findAccounts.ts';
import { SendForm } from './SendForm.tsx';

export const SendPage = () => {
  const selected = useSelector(({ wallet }) => wallet.selectedAccount);
  const account = useSelector(selectShownAccount);
  return (
    <WalletLayout title="TR_NAV_SEND" account={selected}>
      {selected.status === 'loaded' && account && (
        <SendForm key={account.key} account={account} network={selected.network} />
      )}
    </WalletLayout>
  );
};
