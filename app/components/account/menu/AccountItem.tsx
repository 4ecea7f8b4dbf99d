/*
 * Renders one entry of the accounts menu, with its name, coin balance and fiat worth, and the
 * skeleton shown in its place while accounts load. Both ways out of an entry, to the account and
 * to its tokens, run through one function that closes the menu and then navigates. An account that
 * failed keeps its entry and its link but shows a message where the amounts would be.
 */
import { Button, CoinLogo, cx } from '@orvel/components';
import { Translation } from '@orvel/content';
import { memo } from 'react';
import { goto } from '../../../actions/router/goto.ts';
import { useActions } from '../../../hooks/useActions.ts';
import { useLoadingSkeleton } from '../../../hooks/useLoadingSkeleton.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import { FiatValue } from '../../common/FiatValue.tsx';
import { SkeletonCircle, SkeletonRectangle } from '../../common/Skeleton.tsx';
import { DefaultAccountName } from '../../labeling/AccountLabeling.tsx';
import { CoinBalance } from '../CoinBalance.tsx';
import styles from './AccountItem.module.css';

interface Props {
  account: Account;
  selected: boolean;
  closeMenu?(): void;
}

const TokensCount = ({ count, onClick }: { count: number; onClick(): void }) => (
  <Button variant="tertiary" icon="PLUS" size={10} className={styles.tokens} onClick={onClick}>
    <Translation id="TR_TOKENS_COUNT" values={{ count }} />
  </Button>
);

/**
 * memo compares the props by reference, so an entry renders again only for a new account object, a
 * changed selection or a new closeMenu. The caller has to keep closeMenu stable for this to help.
 */
export const AccountItem = memo(({ account, selected, closeMenu }: Props) => {
  const actions = useActions({ goto });
  const { symbol, accountType, index, networkType, formattedBalance, tokens, metadata, failed } = account;

  // Coin, type and index together identify the account in the route. closeMenu is missing in the
  // column menu, which stays in place.
  const open = (route: 'wallet-index' | 'wallet-tokens') => {
    closeMenu?.();
    void actions.goto(route, { symbol, accountIndex: index, accountType });
  };

  const testId = `@account-menu/${symbol}/${accountType}/${index}`;
  // The tokens button stands beside the main button, since HTML doesn't allow one inside the other
  // and its click would also reach the outer one. An empty label falls back to the default name,
  // just as a missing one does.
  return (
    <div className={cx(styles.item, selected && styles.selected)}>
      <button
        type="button"
        className={styles.head}
        data-test={testId}
        aria-current={selected}
        onClick={() => open('wallet-index')}
      >
        <CoinLogo symbol={symbol} size={20} />
        <span className={styles.lines}>
          <span className={styles.name} data-test={`${testId}/label`}>
            {metadata.accountLabel || <DefaultAccountName account={account} />}
          </span>
          {failed ? (
            <span className={styles.fiat}>
              <Translation id="TR_DASHBOARD_ASSET_FAILED" />
            </span>
          ) : (
            <>
              <CoinBalance value={formattedBalance} symbol={symbol} />
              <span className={styles.fiat}>
                <FiatValue amount={formattedBalance} symbol={symbol} showApproximationIndicator />
              </span>
            </>
          )}
        </span>
      </button>
      {networkType === 'ethereum' && tokens.length > 0 && (
        <TokensCount count={tokens.length} onClick={() => open('wallet-tokens')} />
      )}
    </div>
  );
});

export const AccountItemSkeleton = ({ animate }: { animate?: boolean }) => {
  const { shouldAnimate } = useLoadingSkeleton();
  // An explicit false wins over the hook's value. Only a missing prop falls back to it.
  const shape = { animate: animate ?? shouldAnimate };
  return (
    <div className={styles.skeleton} data-test="@account-menu/skeleton">
      <SkeletonCircle size="18px" {...shape} />
      <div className={styles.lines}>
        <SkeletonRectangle width="180px" height="20px" {...shape} />
        <SkeletonRectangle width="100px" height="16px" {...shape} />
        <SkeletonRectangle width="100px" height="16px" {...shape} />
      </div>
    </div>
  );
};
