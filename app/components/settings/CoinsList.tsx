/*
 * Shows the networks as toggle cards with a tooltip each. The selection belongs to the caller, who
 * hears of a click through onToggleFn. Without a device nothing is shown.
 */
import { Tooltip } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useDevice } from '../../hooks/useDevice.ts';
import type { NetworkEntry, NetworkSymbol } from '../../tables/NETWORKS.ts';
import { getUnavailableCapabilityMessage } from '../../utils/device/getUnavailableCapabilityMessage.ts';
import { Coin } from './Coin.tsx';
import styles from './CoinsList.module.css';

export interface CoinsListProps {
  networks: readonly NetworkEntry[];
  selectedNetworks: readonly NetworkSymbol[];
  /**
   * isSelected is the new state: a click on a selected coin passes false.
   */
  onToggleFn(symbol: NetworkSymbol, isSelected: boolean): void;
}

/** The coins to choose from. Those that the device can't use say why. */
export const CoinsList = ({ networks, selectedNetworks, onToggleFn }: CoinsListProps) => {
  const { device, isLocked } = useDevice();
  if (!device) return null;
  return (
    <div className={styles.list}>
      {networks.map(({ symbol, accountType, name, label, tooltip }) => {
        const reason = device.unavailableCapabilities?.[symbol];
        // The reason why the device can't use a coin goes before the network's own tooltip. The
        // major version counts as 2 while the features are unknown.
        const hint = getUnavailableCapabilityMessage(reason, device.features?.major_version ?? 2) ?? tooltip;
        const selected = selectedNetworks.includes(symbol);
        // The key includes accountType, so entries with the same symbol stay apart. A missing
        // capability or a locked device disables the card; a tooltip alone doesn't.
        return (
          <Tooltip key={`${symbol}/${accountType}`} content={hint && <Translation id={hint} />}>
            <Coin
              symbol={symbol}
              name={name}
              label={label}
              selected={selected}
              disabled={!!reason || isLocked()}
              onClick={() => onToggleFn(symbol, !selected)}
            />
          </Tooltip>
        );
      })}
    </div>
  );
};
