/*
 * Picks the screen that explains why an account can't be shown, by the loader of the exception.
 * The screens fill AccountExceptionLayout with their texts and, where the user can do something,
 * with buttons that start an action or lead to a page or dialog. Several of these buttons show as
 * loading while the device is locked. A loader that the table doesn't know ends in a plain line of
 * text.
 */
import { H2 } from '@orvel/components';
import { Translation } from '@orvel/content';
import type { ComponentType } from 'react';
import { restartDiscovery } from '../../actions/account/runDiscovery.ts';
import { authorizeDevice } from '../../actions/device/authorizeDevice.ts';
import { openModal } from '../../actions/modal/modalActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { changeCoinVisibility } from '../../actions/wallet/walletSettingsActions.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import type { SelectedAccountState } from '../../state/wallet/SelectedAccountState.ts';
import { isWalletUsable } from '../../utils/device/deviceTraits.ts';
import { AccountExceptionLayout } from './AccountExceptionLayout.tsx';

/**
 * Narrowed to this one status, so that the screens can read loader, network and discovery without
 * checking it again.
 */
type Exception = Extract<SelectedAccountState, { status: 'exception' }>;

/**
 * This is a hook, since it calls useDevice. It has to run in each render of the component that
 * uses it, not under a condition.
 */
const useRetryAction = (retry: () => unknown) => ({
  key: 'retry',
  icon: 'REFRESH' as const,
  isLoading: useDevice().isLocked(),
  children: <Translation id="TR_RETRY" />,
  // The click event isn't passed on to retry, and a promise it returns isn't awaited.
  onClick: () => void retry(),
});

const AuthFailed = () => (
  <AccountExceptionLayout
    image="UNI_ERROR"
    title={<Translation id="TR_ACCOUNT_EXCEPTION_AUTH_ERROR" />}
    description={<Translation id="TR_ACCOUNT_EXCEPTION_AUTH_ERROR_DESC" />}
    actions={[useRetryAction(useActions({ authorizeDevice }).authorizeDevice)]}
  />
);

/**
 * The spread comes first, so that isLoading: false wins and a locked device doesn't make this
 * button show as loading. The description is the error of the discovery itself, if there is one.
 */
const DiscoveryError = ({ discovery }: Exception) => (
  <AccountExceptionLayout
    image="UNI_ERROR"
    title={<Translation id="TR_ACCOUNT_EXCEPTION_DISCOVERY_ERROR" />}
    description={discovery?.error}
    actions={[{ ...useRetryAction(useActions({ restartDiscovery }).restartDiscovery), isLoading: false }]}
  />
);

/**
 * Has the title of DiscoveryError but a fixed description, and its retry button does follow the
 * lock of the device.
 */
const AccountNotLoaded = () => (
  <AccountExceptionLayout
    image="CLOUDY"
    title={<Translation id="TR_ACCOUNT_EXCEPTION_DISCOVERY_ERROR" />}
    description={<Translation id="TR_ACCOUNT_EXCEPTION_DISCOVERY_DESCRIPTION" />}
    actions={[useRetryAction(useActions({ restartDiscovery }).restartDiscovery)]}
  />
);

const DiscoveryEmpty = () => {
  const { device, isLocked } = useDevice();
  const actions = useActions({ goto, openModal });
  const isDisabled = !isWalletUsable(device);
  // An unusable wallet disables both buttons without showing them as loading. The lock of the
  // device matters only when the wallet is usable.
  const state = { isDisabled, isLoading: !isDisabled && isLocked() };
  return (
    <AccountExceptionLayout
      image="CLOUDY"
      title={<Translation id="TR_ACCOUNT_EXCEPTION_DISCOVERY_EMPTY" />}
      description={<Translation id="TR_ACCOUNT_EXCEPTION_DISCOVERY_EMPTY_DESC" />}
      actions={[
        {
          ...state,
          key: 'settings',
          variant: 'secondary',
          children: <Translation id="TR_COIN_SETTINGS" />,
          onClick: () => void actions.goto('settings-coins'),
        },
        {
          ...state,
          key: 'add',
          children: <Translation id="TR_ADD_ACCOUNT" />,
          // The dialog is opened for a certain device, so without one a click does nothing.
          onClick: () => device && actions.openModal({ type: 'add-account', device }),
        },
      ]}
    />
  );
};

const AccountNotEnabled = ({ network }: Exception) => {
  const { isLocked } = useDevice();
  const actions = useActions({ changeCoinVisibility });
  // Has to stay below the hooks, because React needs the same hooks to run in each render.
  if (!network) return null;
  const values = { networkName: network.name };
  return (
    <AccountExceptionLayout
      image="CLOUDY"
      title={<Translation id="TR_ACCOUNT_EXCEPTION_NOT_ENABLED" values={values} />}
      actions={[
        {
          key: 'enable',
          icon: 'PLUS',
          isLoading: isLocked(),
          children: <Translation id="TR_ENABLE_NETWORK_BUTTON" values={values} />,
          // changeCoinVisibility lists a coin once however often it is enabled, so a repeated
          // click adds nothing.
          onClick: () => actions.changeCoinVisibility(network.symbol, true),
        },
      ]}
    />
  );
};

/**
 * Passes no actions, so the layout leaves out the row of buttons.
 */
const AccountMissing = () => (
  <AccountExceptionLayout
    image="CLOUDY"
    title={<Translation id="TR_ACCOUNTS_MISSING" />}
    description={<Translation id="TR_ACCOUNTS_MISSING_DESC" />}
  />
);

const AccountNotExists = () => (
  <AccountExceptionLayout image="CLOUDY" title={<Translation id="TR_ACCOUNT_EXCEPTION_NOT_EXIST" />} />
);

/**
 * The Record type demands a screen for each loader, so one that is added to the state won't
 * compile until it has an entry here.
 */
const SCREENS: Record<Exception['loader'], ComponentType<Exception>> = {
  'auth-failed': AuthFailed,
  'discovery-empty': DiscoveryEmpty,
  'discovery-error': DiscoveryError,
  'account-not-enabled': AccountNotEnabled,
  'account-not-loaded': AccountNotLoaded,
  'account-missing': AccountMissing,
  'account-not-exists': AccountNotExists,
};

/** Why the account can't be shown, and the way out. */
export const AccountException = ({ account }: { account: Exception }) => {
  // By its type the table is complete. Admitting undefined here makes the fallback below reachable
  // for a value that the types don't foresee.
  const Screen: ComponentType<Exception> | undefined = SCREENS[account.loader];
  return Screen ? (
    <Screen {...account} />
  ) : (
    <H2 textAlign="center">Exception {account.loader} not implemented</H2>
  );
};
