/*
 * Renders one group of coins with a switch for each and two buttons for the whole group. The store
 * keeps a single list of enabled networks for all groups, so the component first separates its own
 * symbols from the rest and passes the rest along whenever it writes the list. A coin that the
 * device can't use shows the reason in place of its controls. Single switches go through
 * changeCoinVisibility, the group buttons through changeNetworks.
 */
import { Button, CoinLogo, Switch } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { openModal } from '../../../actions/modal/modalActions.ts';
import { changeCoinVisibility, changeNetworks } from '../../../actions/wallet/walletSettingsActions.ts';
import { SettingsRow, SettingsSection } from '../../../components/settings/SettingsSection.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useDevice } from '../../../hooks/useDevice.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { NetworkEntry, NetworkSymbol } from '../../../tables/NETWORKS.ts';
import { getUnavailableCapabilityMessage } from '../../../utils/device/getUnavailableCapabilityMessage.ts';
import styles from './SettingsCoinsGroup.module.css';

interface SettingsCoinsGroupProps {
  /**
   * Used in the test ids of the two group buttons; which coins appear depends on networks alone.
   */
  type: 'mainnet' | 'testnet';
  label: ReactNode;
  description: ReactNode;
  networks: NetworkEntry[];
}

const SettingsCoin = ({ name, symbol }: Pick<NetworkEntry, 'name' | 'symbol'>) => (
  <div className={styles.coin}>
    <CoinLogo symbol={symbol} size={24} />
    {name}
    <span className={styles.note}>{symbol.toUpperCase()}</span>
  </div>
);

export const SettingsCoinsGroup = ({ type, label, description, networks }: SettingsCoinsGroupProps) => {
  const { device, isLocked } = useDevice();
  const enabled = useSelector(({ wallet }) => wallet.settings.enabledNetworks);
  const actions = useActions({ changeCoinVisibility, changeNetworks, openModal });
  // Everything below reads the device's capabilities, so there is nothing to render without one.
  // The hooks above have already run, which keeps their order stable.
  if (!device) return null;

  const symbols = networks.map(({ symbol }) => symbol);
  // Enabled networks that belong to another group. With btc, ltc and test enabled and a group of
  // btc, ltc and eth, this is [test], and enabledHere becomes 3 - 1 = 2. That is neither 0 nor 3,
  // so both group buttons stay usable on an unlocked device.
  const others = enabled.filter((symbol) => !symbols.includes(symbol));
  const enabledHere = enabled.length - others.length;
  // Gives a message id when the coin can't be used on this device, and something falsy otherwise.
  // Without features the major version counts as 1.
  const getObstacle = (symbol: NetworkSymbol) =>
    getUnavailableCapabilityMessage(
      device.unavailableCapabilities?.[symbol],
      device.features?.major_version ?? 1,
    );

  // changeNetworks takes the full list, not a difference. Both handlers therefore include others,
  // or a click in one group would switch off the coins of the other. In the example above,
  // deactivating all sends just [test].
  const buttons = (
    <>
      <Button
        variant="tertiary"
        isWhite
        icon="CHECK"
        data-test={`@settings/wallet/coins-group/${type}/activate-all`}
        isDisabled={isLocked() || enabledHere === symbols.length}
        onClick={() =>
          actions.changeNetworks([...others, ...symbols].filter((symbol) => !getObstacle(symbol)))
        }
      >
        <Translation id="TR_ACTIVATE_ALL" />
      </Button>
      <Button
        variant="tertiary"
        isWhite
        icon="CROSS"
        data-test={`@settings/wallet/coins-group/${type}/deactivate-all`}
        isDisabled={isLocked() || enabledHere === 0}
        onClick={() => actions.changeNetworks(others)}
      >
        <Translation id="TR_DEACTIVATE_ALL" />
      </Button>
    </>
  );

  return (
    <SettingsSection title={label} description={description} buttons={buttons}>
      {networks.map(({ name, symbol }) => {
        // A coin with an obstacle gets neither a switch nor the button for its advanced dialog.
        const obstacle = getObstacle(symbol);
        return (
          <SettingsRow key={symbol} className={styles.row}>
            <SettingsCoin name={name} symbol={symbol} />
            {obstacle ? (
              <span className={styles.note}>
                <Translation id={obstacle} />
              </span>
            ) : (
              <div className={styles.controls}>
                <Button
                  variant="tertiary"
                  icon="SETTINGS"
                  className={styles.advanced}
                  data-test={`@settings/wallet/network/${symbol}/advance`}
                  onClick={() => actions.openModal({ type: 'advanced-coin-settings', coin: symbol })}
                >
                  <span className={styles.advancedText}>
                    <Translation id="TR_ADVANCED_SETTINGS" />
                  </span>
                </Button>
                <Switch
                  aria-label={name}
                  checked={enabled.includes(symbol)}
                  isDisabled={isLocked()}
                  onChange={(isOn) => actions.changeCoinVisibility(symbol, isOn)}
                />
              </div>
            )}
          </SettingsRow>
        );
      })}
    </SettingsSection>
  );
};
