import { WalletLayout } from '../../components/account/WalletLayout.tsx';
import { useSelector } from '../../hooks/useSelector.ts';
import { SendForm } from './SendForm.tsx';

export const SendPage = () => {
  const selected = useSelector(({ wallet }) => wallet.selectedAccount);
  return (
    <WalletLayout title="TR_NAV_SEND" account={selected}>
      {selected.status === 'loaded' && (
        <SendForm key={selected.account.key} account={selected.account} network={selected.network} />
      )}
    </WalletLayout>
  );
};
