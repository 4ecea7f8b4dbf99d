import { useState } from 'react';
import { WalletLayout } from '../../components/account/WalletLayout.tsx';
import { useSelector } from '../../hooks/useSelector.ts';
import { selectShownAccount } from '../../utils/account/findAccounts.ts';
import { SignVerifyForm } from './SignVerifyForm.tsx';
import type { SignVerifyTab } from './useSignVerifyForm.ts';

/** Proves that an address is the user's, or checks somebody else's proof. */
export const SignVerifyPage = () => {
  const selectedAccount = useSelector(({ wallet }) => wallet.selectedAccount);
  const account = useSelector(selectShownAccount);
  const [tab, setTab] = useState<SignVerifyTab>('sign');
  return (
    <WalletLayout title="TR_NAV_SIGN_VERIFY" account={selectedAccount}>
      {/* Another tab or account starts with an empty form. */}
      {account && (
        <SignVerifyForm key={`${tab}/${account.key}`} account={account} tab={tab} setTab={setTab} />
      )}
    </WalletLayout>
  );
};
