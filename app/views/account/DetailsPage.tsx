/*
 * Shows the details of the selected account as rows in one card: its type and its public key.
 * DetailsPage reads the selection from the store and passes the account down, and both rows share
 * the layout of Row. The type row is derived from the account's path, while the key row only
 * gathers data and opens the xpub dialog, which does the showing.
 */
import { Button } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { openModal } from '../../actions/modal/modalActions.ts';
import { WalletLayout } from '../../components/account/WalletLayout.tsx';
import { Card } from '../../components/common/Card.tsx';
import { ExternalLink } from '../../components/common/TorAwareLink.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { URLS } from '../../tables/URLS.ts';
import {
  getAccountTypeDesc,
  getAccountTypeName,
  getAccountTypes,
  getAccountTypeTech,
  getAccountTypeUrl,
} from '../../utils/account/accountType.ts';
import styles from './DetailsPage.module.css';

/**
 * The texts are message ids that Row translates itself, while learnMore is a finished address. The
 * children come after the text block and hold what is special to a row.
 */
interface RowProps {
  title: MessageId;
  description: MessageId;
  learnMore: string;
  children: ReactNode;
}

const Row = ({ title, description, learnMore, children }: RowProps) => (
  <section className={styles.row}>
    <div className={styles.text}>
      <h2 className={styles.title}>
        <Translation id={title} />
      </h2>
      <p className={styles.description}>
        <Translation id={description} />
      </p>
      <ExternalLink href={learnMore} size="small">
        <Translation id="TR_LEARN_MORE" />
      </ExternalLink>
    </div>
    {children}
  </section>
);

/**
 * The description, the link, the name and the technical label are derived from the account's path.
 * The name appears only if the coin has more than one account type, as it would tell nothing apart
 * otherwise; the technical label stays in both cases.
 */
const AccountTypeRow = ({ account: { symbol, path } }: { account: Account }) => (
  <Row
    title="TR_ACCOUNT_DETAILS_TYPE_HEADER"
    description={getAccountTypeDesc(path)}
    learnMore={getAccountTypeUrl(path)}
  >
    <div className={styles.type}>
      {getAccountTypes(symbol).length > 1 && <Translation id={getAccountTypeName(path)} />}
      <div className={styles.tech}>
        <Translation id={getAccountTypeTech(path)} />
      </div>
    </div>
  </Row>
);

/**
 * The key isn't printed on the page. A click passes it to the modal together with the path, index,
 * type, symbol and label, so that the dialog needs no lookup of its own.
 */
const PublicKeyRow = ({ account }: { account: Account }) => {
  const { device, isLocked } = useDevice();
  const actions = useActions({ openModal });
  // The account calls its key descriptor, while the modal's payload calls it xpub; path and index
  // are renamed for the payload in the same way.
  const { descriptor: xpub, path: accountPath, index: accountIndex, accountType, symbol, metadata } = account;
  const { accountLabel } = metadata;
  // Without a device this is false, so a missing device alone doesn't disable the button. It also
  // wins over the lock: with authConfirm set and the device locked, the button is disabled but
  // shows no loading state.
  const isDisabled = !!device?.authConfirm;
  return (
    <Row
      title="TR_ACCOUNT_DETAILS_XPUB_HEADER"
      description="TR_ACCOUNT_DETAILS_XPUB"
      learnMore={URLS.WIKI_XPUB_URL}
    >
      <Button
        variant="secondary"
        data-test="@wallets/details/show-xpub-button"
        isDisabled={isDisabled}
        isLoading={!isDisabled && isLocked()}
        onClick={() =>
          actions.openModal({
            type: 'xpub',
            xpub,
            accountPath,
            accountIndex,
            accountType,
            symbol,
            accountLabel,
          })
        }
      >
        <Translation id="TR_ACCOUNT_DETAILS_XPUB_BUTTON" />
      </Button>
    </Row>
  );
};

export const DetailsPage = () => {
  // The whole selection is kept, not just the account, because WalletLayout takes it as a whole.
  // The account in it may be absent, and then the layout is rendered without the card.
  const selectedAccount = useSelector(({ wallet }) => wallet.selectedAccount);
  const { account } = selectedAccount;
  return (
    <WalletLayout title="TR_ACCOUNT_DETAILS_HEADER" account={selectedAccount} showEmptyHeaderPlaceholder>
      {account && (
        <Card noVerticalPadding>
          <AccountTypeRow account={account} />
          <PublicKeyRow account={account} />
        </Card>
      )}
    </WalletLayout>
  );
};
