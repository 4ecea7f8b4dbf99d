/*
 * Shows banners for the notices of an account, in the order in which they come. AccountMode looks
 * up each notice in BANNERS and renders the component it finds. The two banners defined here offer
 * a button that starts a device action and shows as loading while the device is locked.
 */
import { Translation } from '@orvel/content';
import type { ComponentType } from 'react';
import { applySettings } from '../../actions/device/applySettings.ts';
import { authConfirm } from '../../actions/device/authConfirm.ts';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import type { AccountNotice } from '../../state/wallet/SelectedAccountState.ts';
import { NotificationCard } from '../common/NotificationCard.tsx';
import { BackendDisconnected } from './BackendDisconnected.tsx';

const AuthConfirmFailed = () => {
  const { isLocked } = useDevice();
  const actions = useActions({ authConfirm });
  return (
    <NotificationCard
      variant="warning"
      button={{
        icon: 'REFRESH',
        isLoading: isLocked(),
        'data-test': '@passphrase-mismatch/retry-button',
        children: <Translation id="TR_AUTH_CONFIRM_FAILED_RETRY" />,
        // The wrapper drops the click event, so authConfirm is called without arguments.
        onClick: () => void actions.authConfirm(),
      }}
    >
      <Translation id="TR_AUTH_CONFIRM_FAILED_TITLE" />
    </NotificationCard>
  );
};

const DeviceUnavailable = () => {
  const { isLocked } = useDevice();
  const actions = useActions({ applySettings });
  return (
    <NotificationCard
      variant="info"
      button={{
        isLoading: isLocked(),
        children: <Translation id="TR_ACCOUNT_ENABLE_PASSPHRASE" />,
        // Sends this one setting and no others, which turns on what the banner says is disabled.
        onClick: () => void actions.applySettings({ use_passphrase: true }),
      }}
    >
      <Translation id="TR_ACCOUNT_PASSPHRASE_DISABLED" />
    </NotificationCard>
  );
};

/**
 * Partial, unlike the table in AccountException: a notice may go without a banner, and a new one
 * added to the type raises no error here.
 */
const BANNERS: Partial<Record<AccountNotice, ComponentType>> = {
  'auth-confirm-failed': AuthConfirmFailed,
  'backend-disconnected': BackendDisconnected,
  'device-unavailable': DeviceUnavailable,
};

/** A banner for each trouble with the device or the backend that the user can do something about. */
export const AccountMode = ({ mode = [] }: { mode?: readonly AccountNotice[] }) =>
  mode.map((notice) => {
    // Undefined for a notice without a banner, which React renders as nothing. The notice also
    // serves as the key, so it should occur once in mode.
    const Banner = BANNERS[notice];
    return Banner && <Banner key={notice} />;
  });
