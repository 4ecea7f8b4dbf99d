/*
 * Shows a group of coins under a title that counts them. The same two lists feed both the title
 * and the list of coins, so they agree, and toggles go straight to the caller's handler.
 */
import { type MessageId, Translation } from '@orvel/content';
import { CoinsList, type CoinsListProps } from '../../../components/settings/CoinsList.tsx';
import { useDevice } from '../../../hooks/useDevice.ts';
import type { NetworkEntry, NetworkSymbol } from '../../../tables/NETWORKS.ts';
import styles from './CoinsGroup.module.css';

interface Coins {
  networks: readonly NetworkEntry[];
  /** Of this group or of any other. */
  enabledNetworks: readonly NetworkSymbol[];
}

interface CoinsGroupProps extends Coins, Pick<CoinsListProps, 'onToggleFn'> {
  testnet?: boolean;
}

/**
 * Counts only enabled networks of this group. With three networks here, and two of them plus a
 * foreign one enabled, the title gives 3 and 2 active. Without a device the title is left out, but
 * the list below remains.
 */
const CoinsCount = ({ networks, enabledNetworks, label }: Coins & { label: MessageId }) => {
  const { device } = useDevice();
  if (!device) return null;
  const enabled = networks.filter(({ symbol }) => enabledNetworks.includes(symbol));
  return (
    <h3 className={styles.title}>
      <Translation id={label} values={{ count: networks.length }} /> • {enabled.length}{' '}
      <Translation id="TR_ACTIVE" />
    </h3>
  );
};

/**
 * The testnet flag changes only the title's wording; the caller must pass matching networks.
 */
export const CoinsGroup = ({ networks, enabledNetworks, testnet, onToggleFn }: CoinsGroupProps) => (
  <div className={styles.group}>
    <CoinsCount
      networks={networks}
      enabledNetworks={enabledNetworks}
      label={testnet ? 'TR_TESTNET_COINS_COUNT' : 'TR_COINS_COUNT'}
    />
    <CoinsList networks={networks} selectedNetworks={enabledNetworks} onToggleFn={onToggleFn} />
  </div>
);
