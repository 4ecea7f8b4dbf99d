/*
 * Shows the tokens page of the selected account inside the wallet layout. TokensPage reads the
 * store, and Tokens then chooses between the list and an invitation to add a first token. The
 * invitation only opens the add-token dialog, which finds the account by itself.
 */
import { Translation } from '@orvel/content';
import { openModal } from '../../actions/modal/modalActions.ts';
import { AccountEmpty } from '../../components/account/AccountEmpty.tsx';
import { AccountExceptionLayout } from '../../components/account/AccountExceptionLayout.tsx';
import { WalletLayout } from '../../components/account/WalletLayout.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { selectShownAccount } from '../../utils/account/findAccounts.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import { TokenList } from './TokenList.tsx';

const NoTokens = () => {
  const actions = useActions({ openModal });
  return (
    <AccountExceptionLayout
      image="CLOUDY"
      title={<Translation id="TR_TOKENS_EMPTY" />}
      actions={[
        {
          key: 'add',
          children: <Translation id="TR_TOKENS_ADD" />,
          // The payload names no account: AddToken reads the shown one from the store with the
          // same selector as TokensPage.
          onClick: () => actions.openModal({ type: 'add-token' }),
        },
      ]}
    />
  );
};

/**
 * The length of tokens decides here, not account.empty. An account that is marked empty but has
 * tokens gets both the list and the AccountEmpty block below it. The non-null assertion relies on
 * getNetwork knowing the symbol of every account that reaches this point.
 */
const Tokens = ({ account }: { account: Account }) =>
  account.tokens.length ? (
    <>
      <TokenList account={account} network={getNetwork(account.symbol)!} />
      {account.empty && <AccountEmpty account={account} />}
    </>
  ) : (
    <NoTokens />
  );

export const TokensPage = () => {
  // Two selectors serve two consumers: the layout takes the selection as a whole, while the
  // content takes the result of selectShownAccount. If that gives no account, the layout is
  // rendered without content.
  const selectedAccount = useSelector(({ wallet }) => wallet.selectedAccount);
  const account = useSelector(selectShownAccount);
  return (
    <WalletLayout title="TR_TOKENS" account={selectedAccount} showEmptyHeaderPlaceholder>
      {account && <Tokens account={account} />}
    </WalletLayout>
  );
};
