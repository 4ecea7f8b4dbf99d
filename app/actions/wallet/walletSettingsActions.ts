/*
 * Creates the actions that change the wallet's settings. Where a change depends on the present
 * state, a thunk reads that state first; the others are plain actions. changeCoinVisibility works
 * out the whole list of coins and sends it through changeNetworks. The two functions for the fee
 * both use the symbol of the selected account as their key, so what one stores the other finds
 * while an account of the same coin is selected.
 */
import type { FormFeeLevel } from '../../state/wallet/FeesState.ts';
import type { CustomBackend } from '../../state/wallet/WalletSettings.ts';
import type { NetworkSymbol } from '../../tables/NETWORKS.ts';
import type { ActionOf } from '../AppAction.ts';
import { setFlag } from '../orvel/orvelActions.ts';
import type { Thunk } from '../Thunk.ts';

/**
 * The code is stored in lower case, so EUR becomes eur.
 */
export const setLocalCurrency = (code: string): ActionOf<'@wallet-settings/set-local-currency'> => ({
  type: '@wallet-settings/set-local-currency',
  localCurrency: code.toLowerCase(),
});

/** Hides or shows the balances. Whoever has tried it needn't be told of it any more. */
export const setDiscreetMode =
  (toggled: boolean): Thunk =>
  (dispatch, getState) => {
    dispatch({ type: '@wallet-settings/hide-balance', toggled });
    // The first call sets the flag, whether it hides or shows the balances; later calls find it
    // set and leave it.
    if (!getState().orvel.flags.discreetModeCompleted) dispatch(setFlag('discreetModeCompleted', true));
  };

export const changeNetworks = (payload: NetworkSymbol[]): ActionOf<'@wallet-settings/change-networks'> => ({
  type: '@wallet-settings/change-networks',
  payload,
});

export const changeCoinVisibility =
  (symbol: NetworkSymbol, visible: boolean): Thunk =>
  (dispatch, getState) => {
    const { enabledNetworks } = getState().wallet.settings;
    // The Set keeps a coin that is already enabled from being listed twice. The others keep their
    // order and a new coin goes to the end.
    const networks = visible
      ? [...new Set([...enabledNetworks, symbol])]
      : enabledNetworks.filter((enabled) => enabled !== symbol);
    dispatch(changeNetworks(networks));
  };

/** Remembers the fee of the selected account's network for the next payment, or forgets it. */
export const setLastUsedFeeLevel =
  (feeLevel?: FormFeeLevel): Thunk =>
  (dispatch, getState) => {
    const { account } = getState().wallet.selectedAccount;
    // Without a selected account there is no coin to keep the fee under.
    if (!account) return;
    // An undefined feeLevel is sent too, as that is how a stored one is forgotten.
    dispatch({ type: '@wallet-settings/set-last-used-fee-level', symbol: account.symbol, feeLevel });
  };

export const getLastUsedFeeLevel = (): Thunk<FormFeeLevel | undefined> => (_dispatch, getState) => {
  const { selectedAccount, settings } = getState().wallet;
  // Undefined if no account is selected or nothing is stored for its coin.
  return selectedAccount.account && settings.lastUsedFeeLevel[selectedAccount.account.symbol];
};

export const addTallymoorUrl = (payload: CustomBackend): ActionOf<'@wallet-settings/add-tallymoor-url'> => ({
  type: '@wallet-settings/add-tallymoor-url',
  payload,
});

export const removeTallymoorUrl = (
  payload: CustomBackend,
): ActionOf<'@wallet-settings/remove-tallymoor-url'> => ({
  type: '@wallet-settings/remove-tallymoor-url',
  payload,
});

/** The coins go back to their usual servers. */
export const disableTorBackends = (): ActionOf<'@wallet-settings/clear-tor-tallymoor-urls'> => ({
  type: '@wallet-settings/clear-tor-tallymoor-urls',
});
