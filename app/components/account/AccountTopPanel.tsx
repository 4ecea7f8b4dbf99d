/*
 * Shows the selected account's name, page links, ticker, balance and fiat worth in one navigation
 * panel. The account is read from the store and not taken as a prop, so the panel is mounted
 * without arguments and follows the selection. While there is no account, a skeleton in a panel of
 * the same width stands in, and it moves only during the account's own loading.
 */
import { CoinLogo } from '@orvel/components';
import { useSelector } from '../../hooks/useSelector.ts';
import { isTestnet } from '../../utils/network/getNetwork.ts';
import { FiatValue } from '../common/FiatValue.tsx';
import { FormattedCryptoAmount } from '../common/FormattedCryptoAmount.tsx';
import { NavigationPanel } from '../common/NavigationPanel.tsx';
import { SkeletonCircle, SkeletonRectangle } from '../common/Skeleton.tsx';
import { Ticker } from '../common/Ticker.tsx';
import { AccountLabeling } from '../labeling/AccountLabeling.tsx';
import { MetadataLabeling } from '../labeling/MetadataLabeling.tsx';
import styles from './AccountTopPanel.module.css';
import { WalletNavigation } from './WalletNavigation.tsx';

/**
 * WalletNavigation gets no account here, so it lists just the rows without a condition, such as
 * transactions, send and receive.
 */
const AccountTopPanelSkeleton = ({ animate }: { animate: boolean }) => (
  <NavigationPanel
    maxWidth="small"
    title={<SkeletonRectangle width="260px" height="26px" animate={animate} />}
    navigation={<WalletNavigation />}
  >
    <div className={styles.figures}>
      <div className={styles.balance}>
        <SkeletonCircle size="24px" animate={animate} />
        <SkeletonRectangle width="160px" height="24px" animate={animate} />
      </div>
    </div>
  </NavigationPanel>
);

/** Heads every page of the selected account. */
export const AccountTopPanel = () => {
  // Status and loader must both match: an account missing for another reason, such as an
  // exception, gets a still skeleton.
  const { account, isLoading } = useSelector(({ wallet: { selectedAccount } }) => ({
    account: selectedAccount.account,
    isLoading: selectedAccount.status === 'loading' && selectedAccount.loader === 'account-loading',
  }));
  // Past this line the account is set, so its fields are read without checks.
  if (!account) return <AccountTopPanelSkeleton animate={isLoading} />;

  // The one formattedBalance feeds both the coin amount and the fiat worth, so the two can't drift
  // apart.
  const { key, path, symbol, formattedBalance, metadata } = account;
  return (
    <NavigationPanel
      maxWidth="small"
      title={
        <MetadataLabeling
          payload={{
            type: 'accountLabel',
            accountKey: key,
            defaultValue: path,
            value: metadata.accountLabel,
          }}
          defaultVisibleValue={<AccountLabeling account={account} />}
        />
      }
      navigation={<WalletNavigation account={account} />}
      ticker={!isTestnet(symbol) && <Ticker symbol={symbol} tooltipPos="bottom" />}
    >
      <div className={styles.figures}>
        <div className={styles.balance} data-test="@wallet/account/balance">
          <CoinLogo symbol={symbol} size={24} />
          <FormattedCryptoAmount value={formattedBalance} symbol={symbol} />
        </div>
        <div className={styles.worth}>
          <FiatValue amount={formattedBalance} symbol={symbol} showApproximationIndicator />
        </div>
      </div>
    </NavigationPanel>
  );
};
