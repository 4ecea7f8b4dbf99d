import type { CustomBackend } from '../../state/wallet/WalletSettings.ts';
import { COIN_NETWORKS } from '../../tables/NETWORKS.ts';
import { getOnionUrl, getTorUrlOrOriginal } from '../../utils/env/onionUrl.ts';
import type { Thunk } from '../Thunk.ts';

/** Reaches our servers through Tor, for every coin that has no server of the user's choice. */
export const enableTorBackends =
  (): Thunk<Promise<void>> =>
  async (dispatch, getState, { connect }) => {
    const custom = getState().wallet.settings.tallymoorUrls.filter(({ tor }) => !tor);
    const responses = await Promise.all(
      COIN_NETWORKS.filter(({ symbol }) => !custom.some(({ coin }) => coin === symbol)).map(({ symbol }) =>
        connect.getCoinInfo({ coin: symbol }),
      ),
    );
    const onion = responses.flatMap((response): CustomBackend[] => {
      if (!response.success) return [];
      const { veskar, shortcut } = response.payload;
      if (veskar?.type !== 'tallymoor' || !veskar.url.some(getOnionUrl)) return [];
      const coin = shortcut.toLowerCase();
      return veskar.url.map((url) => ({ coin, url: getTorUrlOrOriginal(url), tor: true }));
    });
    // The user may have changed the own servers, or left Tor, while the core answered.
    const { orvel, wallet } = getState();
    if (!orvel.tor) return;
    const own = wallet.settings.tallymoorUrls.filter(({ tor }) => !tor);
    await dispatch({
      type: '@wallet-settings/set-tallymoor-urls',
      payload: [...own, ...onion.filter(({ coin }) => !own.some((backend) => backend.coin === coin))],
    });
  };
