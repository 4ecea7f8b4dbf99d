/*
 * Lists the wallet's coins with balance, fiat value and rate, as a table or as tiles. The entries
 * come from getAssets, which combines the device's accounts with the discovery, and each is drawn
 * by Asset. The layout is a flag in the store: the header icons write it, and both they and the
 * body read it back. The discovery's status adds a placeholder while loading, or one general
 * failure if there is nothing else to show.
 */
import { Button, CoinLogo, cx, Icon } from '@orvel/components';
import { type MessageId, Translation, useTranslation } from '@orvel/content';
import { setFlag } from '../../actions/orvel/orvelActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { setCoinFilter, setSearchString } from '../../actions/wallet/accountSearchActions.ts';
import { CoinBalance } from '../../components/account/CoinBalance.tsx';
import { FiatValue } from '../../components/common/FiatValue.tsx';
import { Section } from '../../components/common/Section.tsx';
import { SkeletonCircle, SkeletonRectangle } from '../../components/common/Skeleton.tsx';
import { Ticker } from '../../components/common/Ticker.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDeviceAccounts } from '../../hooks/useDeviceAccounts.ts';
import { useDiscovery } from '../../hooks/useDiscovery.ts';
import { useLoadingSkeleton } from '../../hooks/useLoadingSkeleton.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import styles from './AssetsCard.module.css';
import { type DashboardAsset, getAssets } from './getAssets.ts';

/**
 * Heads for the table, in the order of the three cells that Asset renders: coin, value, rate.
 * Tiles go without them.
 */
const COLUMNS = ['TR_ASSETS', 'TR_VALUES', 'TR_EXCHANGE_RATE'] as const;
/**
 * isGrid is both what an icon stores in the flag and what it is compared with. If the flag is
 * true, the GRID icon is the green, pressed one, and clicking TABLE stores false.
 */
const MODES = [
  { icon: 'TABLE', label: 'TR_ASSETS_AS_TABLE', isGrid: false },
  { icon: 'GRID', label: 'TR_ASSETS_AS_TILES', isGrid: true },
] as const;

const Failure = ({ text }: { text: MessageId }) => (
  <div className={styles.failure}>
    <Icon icon="WARNING" size={14} color="var(--TYPE_RED)" />
    <Translation id={text} />
  </div>
);

/** A row or a tile: the style sheet decides. */
const Asset = ({ network: { symbol, name, testnet }, assetFailed, assetBalance }: DashboardAsset) => {
  const actions = useActions({ goto, setCoinFilter, setSearchString });
  // Opens the coin's first normal account and narrows the account search to the same coin. An
  // earlier search text is dropped, because it would go on filtering beside the new coin filter.
  const open = () => {
    actions.goto('wallet-index', { symbol, accountIndex: 0, accountType: 'normal' });
    actions.setCoinFilter(symbol);
    actions.setSearchString(undefined);
  };
  // A failed asset shows a message where its balances would be, so that no amount is mistaken for
  // the real one. A test network gets no ticker, but its rate cell stays, which keeps three cells
  // in each entry.
  return (
    <div className={styles.asset} data-test={`@dashboard/asset/${symbol}`}>
      <button type="button" className={styles.coin} onClick={open}>
        <CoinLogo symbol={symbol} size={24} />
        <span className={styles.name}>{name}</span>
        <span className={styles.symbol}>{symbol.toUpperCase()}</span>
      </button>
      <div className={styles.value}>
        {assetFailed ? (
          <Failure text="TR_DASHBOARD_ASSET_FAILED" />
        ) : (
          <>
            <CoinBalance value={assetBalance} symbol={symbol} />
            <span className={styles.fiat}>
              <FiatValue amount={assetBalance} symbol={symbol} showApproximationIndicator />
            </span>
          </>
        )}
      </div>
      <div className={styles.rate}>{!testnet && <Ticker symbol={symbol} />}</div>
    </div>
  );
};

/**
 * Uses the same three cells and classes as Asset, so the placeholder takes the shape of a row or a
 * tile along with the real entries.
 */
const AssetSkeleton = () => {
  const { shouldAnimate } = useLoadingSkeleton();
  return (
    <div className={styles.asset} data-test="@dashboard/asset-skeleton">
      <div className={styles.coin}>
        <SkeletonCircle animate={shouldAnimate} />
        <SkeletonRectangle width={110} animate={shouldAnimate} />
      </div>
      <div className={styles.value}>
        <SkeletonRectangle width={160} animate={shouldAnimate} />
      </div>
      <div className={styles.rate}>
        <SkeletonRectangle animate={shouldAnimate} />
      </div>
    </div>
  );
};

export const AssetsCard = () => {
  const actions = useActions({ goto, setFlag });
  const { translationString } = useTranslation();
  const isGridMode = useSelector(({ orvel }) => orvel.flags.dashboardAssetsGridMode);
  const { discovery, getDiscoveryStatus } = useDiscovery();
  const assets = getAssets(useDeviceAccounts(), discovery);
  // Undefined when there is no status to report; then neither the placeholder nor the general
  // failure appears.
  const status = getDiscoveryStatus()?.status;

  // The placeholder follows the assets already found, so a running search adds to the list instead
  // of replacing it. The general failure needs an empty list: with at least one asset, trouble is
  // told by that asset's own assetFailed.
  return (
    <Section
      heading={<Translation id="TR_MY_ASSETS" />}
      actions={
        <>
          <Button variant="tertiary" isWhite icon="PLUS" onClick={() => actions.goto('settings-coins')}>
            <Translation id="TR_ENABLE_MORE_COINS" />
          </Button>
          {MODES.map(({ icon, label, isGrid }) => (
            <Icon
              key={icon}
              icon={icon}
              color={isGrid === isGridMode ? 'var(--BG_GREEN)' : 'var(--TYPE_LIGHT_GREY)'}
              aria-label={translationString(label)}
              aria-pressed={isGrid === isGridMode}
              onClick={() => actions.setFlag('dashboardAssetsGridMode', isGrid)}
            />
          ))}
        </>
      }
    >
      <div className={isGridMode ? styles.grid : styles.table}>
        {!isGridMode && (
          <div className={cx(styles.asset, styles.head)}>
            {COLUMNS.map((id) => (
              <span key={id}>
                <Translation id={id} />
              </span>
            ))}
          </div>
        )}
        {assets.map((asset) => (
          <Asset key={asset.network.symbol} {...asset} />
        ))}
        {status === 'loading' && <AssetSkeleton />}
        {status === 'exception' && !assets.length && (
          <div className={styles.asset}>
            <Failure text="TR_DASHBOARD_ASSETS_ERROR" />
          </div>
        )}
      </div>
    </Section>
  );
};
