/*
 * Adds up what the given accounts are worth in the user's currency and prints it inside a
 * placeholder that can hide it. A skeleton stands in while accounts or prices are awaited, and a
 * notice appears when the total is partial.
 */
import { FormattedNumber } from '@orvel/content';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Account } from '../../state/wallet/Account.ts';
import { getTotalFiatBalance } from '../../utils/account/getTotalFiatBalance.ts';
import { isTestnet } from '../../utils/network/getNetwork.ts';
import { isPriceAwaited } from '../../utils/rates/isPriceAwaited.ts';
import { HiddenPlaceholder } from './HiddenPlaceholder.tsx';
import { NoRatesTooltip } from './NoRatesTooltip.tsx';
import { SkeletonRectangle } from './Skeleton.tsx';
import styles from './TotalFiatValue.module.css';

interface Props {
  accounts: readonly Account[];
  /** Not all accounts are known yet. */
  isLoading?: boolean;
  /** Of the blur in discreet mode. */
  intensity?: number;
  'data-test'?: string;
}

/** What accounts are worth together, once that can be told. */
export const TotalFiatValue = ({ accounts, isLoading, intensity, 'data-test': dataTest }: Props) => {
  // An account holds the total back only if its balance isn't zero, it isn't on a testnet and its
  // price is still awaited. A balance of "0" becomes the number 0 and is passed over.
  const { coins, currency, isAwaited } = useSelector(({ wallet }) => ({
    coins: wallet.fiat.coins,
    currency: wallet.settings.localCurrency,
    isAwaited: accounts.some(
      ({ symbol, formattedBalance }) =>
        Number(formattedBalance) && !isTestnet(symbol) && isPriceAwaited(wallet, symbol),
    ),
  }));
  if (isLoading || isAwaited) return <SkeletonRectangle width="6em" height="1em" animate />;
  // Beside a total the notice shrinks to its icon; without one it is shown in full.
  const { total, isPartial } = getTotalFiatBalance(accounts, currency, coins);
  return (
    <span className={styles.total}>
      {total && (
        <HiddenPlaceholder intensity={intensity} data-test={dataTest}>
          <FormattedNumber value={total.toFixed()} currency={currency} />
        </HiddenPlaceholder>
      )}
      {isPartial && <NoRatesTooltip iconOnly={!!total} customTooltip="TR_TOTAL_WITHOUT_PRICE" />}
    </span>
  );
};
