/*
 * Splits the network table by its testnet flag and renders one group of coins for each half. Both
 * groups are the same component, which gets its own networks and works out the rest from the
 * store.
 */
import { Translation } from '@orvel/content';
import { SettingsLayout } from '../../../components/settings/SettingsLayout.tsx';
import { COIN_NETWORKS } from '../../../tables/NETWORKS.ts';
import { SettingsCoinsGroup } from './SettingsCoinsGroup.tsx';

/**
 * The two filters are exact opposites, so an entry lands in one group or the other. They run once,
 * when the module loads.
 */
const MAINNETS = COIN_NETWORKS.filter(({ testnet }) => !testnet);
const TESTNETS = COIN_NETWORKS.filter(({ testnet }) => testnet);

export const SettingsCoins = () => (
  <SettingsLayout data-test="@settings/coins">
    <SettingsCoinsGroup
      type="mainnet"
      label={<Translation id="TR_COINS" />}
      description={<Translation id="TR_COINS_SETTINGS_ALSO_DEFINES" />}
      networks={MAINNETS}
    />
    <SettingsCoinsGroup
      type="testnet"
      label={<Translation id="TR_TESTNET_COINS" />}
      description={<Translation id="TR_TESTNET_COINS_EXPLAINED" />}
      networks={TESTNETS}
    />
  </SettingsLayout>
);
