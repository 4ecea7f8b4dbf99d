/*
 * Builds the notices that stand in for the portfolio's graph. EmptyWallet speaks for a wallet
 * without funds, Exception for one whose accounts couldn't be fully loaded, and both fill the same
 * Notice frame. Exception looks its type up in a table of title, description and remedies, and
 * turns each remedy into a button. The error texts of the discovery are handed to the description
 * as a value.
 */
import { Button, type ButtonProps, H2 } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { restartDiscovery } from '../../actions/account/runDiscovery.ts';
import { applySettings } from '../../actions/device/applySettings.ts';
import { authConfirm } from '../../actions/device/authConfirm.ts';
import { authorizeDevice } from '../../actions/device/authorizeDevice.ts';
import { openModal } from '../../actions/modal/modalActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { Image } from '../../components/common/Image.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import { useDiscovery } from '../../hooks/useDiscovery.ts';
import type { DiscoveryRecord } from '../../state/wallet/DiscoveryRecord.ts';
import type { DiscoveryStatusInfo } from '../../utils/discovery/getDiscoveryStatus.ts';
import { getNetwork } from '../../utils/network/getNetwork.ts';
import styles from './Exception.module.css';

/**
 * Derived from the discovery's status type, so a new kind of exception fails the type check until
 * the table in Exception has an entry for it.
 */
type ExceptionType = Extract<DiscoveryStatusInfo, { status: 'exception' }>['type'];

/**
 * A remedy without a variant counts as primary, which also makes its button depend on a connected
 * device.
 */
interface Remedy extends Pick<ButtonProps, 'variant' | 'icon'> {
  label: MessageId;
  action(): unknown;
}

interface NoticeProps {
  image: 'UNI_SUCCESS' | 'UNI_ERROR';
  title: MessageId;
  description: ReactNode;
  dataTest: string;
  children?: ReactNode;
}

const Notice = ({ image, title, description, dataTest, children }: NoticeProps) => (
  <div className={styles.notice} data-test={dataTest}>
    <Image image={image} />
    <H2>
      <Translation id={title} />
    </H2>
    <div className={styles.description}>{description}</div>
    {children && <div className={styles.buttons}>{children}</div>}
  </div>
);

/**
 * An unfinished backup takes precedence over the success notice: the wallet must not invite coins
 * that a lost device could take with it.
 */
export const EmptyWallet = () => {
  const { device } = useDevice();
  return device?.features?.unfinished_backup ? (
    <Notice
      image="UNI_ERROR"
      title="TR_BACKUP_RECOVERY_SEED_FAILED_TITLE"
      description={<Translation id="TR_FAILED_BACKUP" />}
      dataTest="@dashboard/backup-failed"
    />
  ) : (
    <Notice
      image="UNI_SUCCESS"
      title="TR_YOUR_WALLET_IS_READY_WHAT"
      description={<Translation id="TR_ADDITIONAL_SECURITY_FEATURES" />}
      dataTest="@dashboard/wallet-ready"
    />
  );
};

/** The discovery's own error, or else the first of each coin. */
const getDiscoveryErrorDetails = (discovery?: DiscoveryRecord) =>
  discovery?.error ||
  discovery?.failed
    .filter(({ symbol }, index, all) => all.findIndex((entry) => entry.symbol === symbol) === index)
    .map(({ symbol, error }) => `${getNetwork(symbol)?.name ?? symbol}: ${error}`)
    .join('\n');

/** Why the wallet's accounts aren't there, and what to do. */
export const Exception = ({ type }: { type: ExceptionType }) => {
  const { device, discovery } = useDiscovery();
  const { isLocked } = useDevice();
  const actions = useActions({
    applySettings,
    authConfirm,
    authorizeDevice,
    goto,
    openModal,
    restartDiscovery,
  });

  // The one-button remedy shared by the exceptions that are cured by running the same action
  // again.
  const retry = (action: () => unknown): Remedy[] => [{ label: 'TR_RETRY', icon: 'REFRESH', action }];
  // The search is repeated only after the device has taken the setting. If that fails or gives no
  // result, the notice stays as it is, with its button to try again.
  const enablePassphrase = async () => {
    if ((await actions.applySettings({ use_passphrase: true }))?.success) await actions.restartDiscovery();
  };
  // Each entry is title, description and remedies. The table is built inside the component because
  // its remedies use the bound actions and the current device. For missing accounts the list is
  // empty: the text asks for the device, and no button could replace that.
  const exceptions: Record<ExceptionType, [title: MessageId, description: MessageId, remedies: Remedy[]]> = {
    'auth-failed': [
      'TR_ACCOUNT_EXCEPTION_AUTH_ERROR',
      'TR_ACCOUNT_EXCEPTION_AUTH_ERROR_DESC',
      retry(actions.authorizeDevice),
    ],
    'auth-confirm-failed': [
      'TR_AUTH_CONFIRM_FAILED_TITLE',
      'TR_AUTH_CONFIRM_FAILED_DESC',
      retry(actions.authConfirm),
    ],
    'accounts-missing': ['TR_ACCOUNTS_MISSING', 'TR_ACCOUNTS_MISSING_DESC', []],
    'discovery-empty': [
      'TR_ACCOUNT_EXCEPTION_DISCOVERY_EMPTY',
      'TR_ACCOUNT_EXCEPTION_DISCOVERY_EMPTY_DESC',
      [
        {
          label: 'TR_COIN_SETTINGS',
          variant: 'secondary',
          icon: 'SETTINGS',
          // Secondary, so it stays usable without a connected device.
          action: () => actions.goto('settings-coins'),
        },
        {
          label: 'TR_ADD_ACCOUNT',
          icon: 'PLUS',
          // Does nothing while no device is selected, since the modal needs one.
          action: () => device && actions.openModal({ type: 'add-account', device }),
        },
      ],
    ],
    'discovery-failed': [
      'TR_DASHBOARD_DISCOVERY_ERROR',
      'TR_DASHBOARD_DISCOVERY_ERROR_PARTIAL_DESC',
      retry(actions.restartDiscovery),
    ],
    'device-unavailable': [
      'TR_DASHBOARD_DISCOVERY_ERROR',
      'TR_ACCOUNT_PASSPHRASE_DISABLED',
      [{ label: 'TR_ACCOUNT_ENABLE_PASSPHRASE', icon: 'PLUS', action: enablePassphrase }],
    ],
  };
  const [title, description, remedies] = exceptions[type];
  // Errors are joined one per line. If btc fails twice, with "No answer 1" and "No answer 2",
  // findIndex gives 0 for both, so only the entry at index 0 is kept and the text is "Bitcoin: No
  // answer 1". A coin without a known network goes by its symbol.
  const details = <div className={styles.details}>{getDiscoveryErrorDetails(discovery)}</div>;

  // Primary remedies need the device and are disabled while it is disconnected. Labels serve as
  // keys and variants as part of the test id, so within one exception neither may occur twice.
  return (
    <Notice
      image="UNI_ERROR"
      title={title}
      description={<Translation id={description} values={{ details }} />}
      dataTest={`@exception/${type}`}
    >
      {remedies.map(({ label, variant = 'primary', icon, action }) => (
        <Button
          key={label}
          variant={variant}
          icon={icon}
          isLoading={isLocked(true)}
          isDisabled={variant === 'primary' && !device?.connected}
          onClick={() => action()}
          data-test={`@exception/${type}/${variant}-button`}
        >
          <Translation id={label} />
        </Button>
      ))}
    </Notice>
  );
};
