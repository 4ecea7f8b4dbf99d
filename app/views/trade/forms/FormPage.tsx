/*
 * Puts a trade form on the screen only once the store holds its provider list and the account's
 * coin is in it. FormPage works out the traded coins from the store and passes the account to its
 * child function; otherwise it draws the layout itself with a message. A list that is there but
 * lacks the coin gives the "no providers" text, while an absent list goes to MissingList, which
 * picks the skeleton or the failure by the shared isLoading flag. Retrying runs loadSwapryData.
 */
import { Button, Icon, type IconName } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { loadSwapryData } from '../../../actions/trade/tradeActions.ts';
import { SkeletonRectangle } from '../../../components/common/Skeleton.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useLoadingSkeleton } from '../../../hooks/useLoadingSkeleton.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { Account } from '../../../state/wallet/Account.ts';
import type { FlowType } from '../../../state/wallet/CoinmarketState.ts';
import { TRADE_FLOWS } from '../../../tables/TRADE_FLOWS.ts';
import { getAssetSymbol } from '../../../utils/trade/tradeAssets.ts';
import { selectPartnerInfo } from '../../../utils/trade/tradeSelectors.ts';
import { CoinmarketLayout } from '../frame/CoinmarketLayout.tsx';
import { TradePage } from '../frame/TradePage.tsx';
import shared from '../trade.module.css';
import { Inputs } from './formPieces.tsx';
import styles from './forms.module.css';

/**
 * Uses the same Inputs frame and form classes as a filled form, so the fields keep their places
 * when the form takes over.
 */
export const CoinmarketSkeleton = () => {
  const { shouldAnimate: animate } = useLoadingSkeleton();
  const field = <SkeletonRectangle width="100%" height="48px" animate={animate} />;
  return (
    <div className={styles.form} data-test="@trade/skeleton">
      <Inputs from={field} to={field} />
      <div className={styles.fractions} />
      <div className={styles.footer}>
        <SkeletonRectangle width="68px" animate={animate} />
        <SkeletonRectangle width="180px" animate={animate} />
        <SkeletonRectangle width="200px" height="38px" animate={animate} />
      </div>
    </div>
  );
};

/** Stands in a form's place. */
export const FormMessage = ({
  text,
  icon,
  children,
}: {
  text: MessageId;
  icon?: IconName;
  children?: ReactNode;
}) => (
  <div className={shared.message}>
    {icon && <Icon icon={icon} size={24} />}
    <p>
      <Translation id={text} />
    </p>
    {children}
  </div>
);

export const LoadingFailed = ({ onRetry }: { onRetry(): void }) => (
  <FormMessage text="TR_COINMARKET_LOADING_FAILED">
    <Button variant="secondary" icon="REFRESH" onClick={onRetry}>
      <Translation id="TR_TRY_AGAIN" />
    </Button>
  </FormMessage>
);

/** While the list that a form needs is on its way, or has failed. */
export const MissingList = () => {
  const actions = useActions({ loadSwapryData });
  // Both callers render this only while the list is absent, so a load that isn't running is shown
  // as failed.
  const isLoading = useSelector(({ wallet }) => wallet.coinmarket.isLoading);
  return isLoading ? <CoinmarketSkeleton /> : <LoadingFailed onRetry={actions.loadSwapryData} />;
};

/** Shows a form once its list is there and some provider trades the account's coin. */
export const FormPage = ({ type, children }: { type: FlowType; children(account: Account): ReactNode }) => {
  const { texts } = TRADE_FLOWS[type];
  const info = useSelector((state) => selectPartnerInfo(state, type));
  // Matters to the exchange alone: there the coin's symbol must also come back unchanged from
  // getAssetSymbol, or the form stays closed even though the list holds the ticker.
  const assets = useSelector(({ wallet }) => wallet.coinmarket.exchange.exchangeCoinInfo);
  // Info that has sellSymbols is judged by those, other info by supportedCryptoCurrencies. It
  // stays undefined without info, and that is how the page below tells a missing list from a coin
  // nobody trades.
  const coins = info && ('sellSymbols' in info ? info.sellSymbols : info.supportedCryptoCurrencies);
  // Tokens of other chains bear tickers of coins.
  const isTraded = ({ symbol }: Account) =>
    !!coins?.has(symbol) && (type !== 'exchange' || getAssetSymbol(symbol, assets) === symbol);
  return (
    <TradePage title={texts.title}>
      {(account) =>
        isTraded(account) ? (
          children(account)
        ) : (
          <CoinmarketLayout account={account}>
            {coins ? <FormMessage text={texts.noProviders} /> : <MissingList />}
          </CoinmarketLayout>
        )
      }
    </TradePage>
  );
};
