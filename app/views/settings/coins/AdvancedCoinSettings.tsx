/*
 * Shows the dialog for one coin: its default backends, a field for custom servers and the state of
 * its connection. The wallet store supplies the connection and the saved servers, while the
 * defaults come from an action that an effect runs for the current coin. The server section waits
 * behind a loader until that answer is in, but the connection section renders at once, since it
 * reads the store alone.
 */
import { Loader } from '@orvel/components';
import { Translation } from '@orvel/content';
import { useEffect, useState } from 'react';
import { getDefaultBackends } from '../../../actions/settings/settingsActions.ts';
import { AppModal } from '../../../components/common/AppModal.tsx';
import type { DialogProps } from '../../../components/Screens.ts';
import { CustomTallymoorUrls } from '../../../components/settings/CustomTallymoorUrls.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { BlockchainStatus } from '../../../state/wallet/BlockchainState.ts';
import { getNetwork } from '../../../utils/network/getNetwork.ts';
import { getServerTexts } from '../../../utils/settings/getServerTexts.ts';
import styles from './AdvancedCoinSettings.module.css';

const isOnionServer = (url: string) => URL.canParse(url) && new URL(url).hostname.endsWith('.onion');

interface ConnectionInfoProps {
  blockchain?: BlockchainStatus;
  /**
   * Matters while there is no connection: a connected backend hides the Tor hint whatever this
   * says.
   */
  needsTor: boolean;
}

const ConnectionInfo = ({ blockchain, needsTor }: ConnectionInfoProps) => (
  <section className={styles.section} data-test="@settings/advance/connection">
    <h2 className={styles.heading}>
      <Translation id="SETTINGS_ADV_COIN_CONN_INFO_TITLE" />
    </h2>
    <p className={styles.text}>
      {blockchain?.connected ? (
        <>
          <Translation id="SETTINGS_ADV_COIN_CONN_INFO_URL" values={{ url: blockchain.url }} />
          <br />
          <Translation id="SETTINGS_ADV_COIN_CONN_INFO_BLOCK_HASH" values={{ hash: blockchain.blockHash }} />
          <br />
          <Translation
            id="SETTINGS_ADV_COIN_CONN_INFO_BLOCK_HEIGHT"
            values={{ height: blockchain.blockHeight }}
          />
          <br />
          <Translation id="SETTINGS_ADV_COIN_CONN_INFO_VERSION" values={{ version: blockchain.version }} />
        </>
      ) : (
        <>
          <Translation id="SETTINGS_ADV_COIN_CONN_INFO_NO_CONNECTED" />
          {needsTor && (
            <>
              <br />
              <Translation id="SETTINGS_ADV_COIN_CONN_INFO_NEEDS_TOR" />
            </>
          )}
        </>
      )}
    </p>
  </section>
);

export const AdvancedCoinSettings = ({ coin, onCancel }: DialogProps<'advanced-coin-settings'>) => {
  const blockchain = useSelector(({ wallet }) => wallet.blockchain[coin]);
  // True while Tor is off and at least one saved server for this coin has an onion address.
  // Servers of other coins don't count.
  const needsTor = useSelector(
    ({ orvel, wallet }) =>
      !orvel.tor &&
      wallet.settings.tallymoorUrls.some((server) => server.coin === coin && isOnionServer(server.url)),
  );
  const actions = useActions({ getDefaultBackends });
  // The answer is stored with the coin it belongs to. After a switch from one coin to another, the
  // old answer no longer matches and the loader returns instead of the previous coin's servers.
  const [defaults, setDefaults] = useState<{ coin: string; urls?: string[] }>();
  // React takes an effect's return value for a cleanup function, so void discards the promise.
  useEffect(
    () => void actions.getDefaultBackends(coin).then((urls) => setDefaults({ coin, urls })),
    [actions, coin],
  );

  const network = getNetwork(coin);
  // This return has to stay below the hooks, which React requires in the same order on each
  // render.
  if (!network) return null;
  // Stays undefined when the action gave no list, and an empty list joins to an empty string; both
  // leave out the default value line.
  const urls = defaults?.urls?.join(', ');

  return (
    <AppModal
      cancelable
      onCancel={onCancel}
      heading={
        <Translation
          id="SETTINGS_ADV_COIN_MODAL_TITLE"
          values={{ name: network.name, coin: coin.toUpperCase() }}
        />
      }
    >
      {defaults?.coin !== coin && <Loader size={32} className={styles.loader} />}
      {defaults?.coin === coin && (
        <section className={styles.section}>
          <h2 className={styles.heading}>
            <Translation id={getServerTexts(coin).title} />
          </h2>
          <p className={styles.text}>
            <Translation id="SETTINGS_ADV_COIN_TALLYMOOR_DESCRIPTION" />
          </p>
          {urls && (
            <p className={styles.text}>
              <Translation id="TR_DEFAULT_VALUE" values={{ value: urls }} />
            </p>
          )}
          <CustomTallymoorUrls coin={coin} />
        </section>
      )}
      <ConnectionInfo blockchain={blockchain} needsTor={needsTor} />
    </AppModal>
  );
};
