/*
 * Draws the dashboard's cards for backup, PIN, passphrase and discreet mode, and a heading that
 * counts how many are done. A hook builds the list of steps on each render from the device's
 * features, the wallet settings and the stored flags, so a card changes when that state does and
 * not because its button was clicked. Each step carries two faces, one for before and one for
 * after it is done. The component picks one face per card and wraps its action so that a click is
 * also reported to analytics. Whether the cards are folded away is itself a stored flag, not state
 * of the component.
 */
import { Button, type IconName, SecurityCard } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import { changePin } from '../../actions/device/changePin.ts';
import { createDeviceInstance } from '../../actions/device/createDeviceInstance.ts';
import { enablePassphrase } from '../../actions/device/enablePassphrase.ts';
import { setFlag } from '../../actions/orvel/orvelActions.ts';
import { goto } from '../../actions/router/goto.ts';
import { setDiscreetMode } from '../../actions/wallet/walletSettingsActions.ts';
import { Section } from '../../components/common/Section.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useAnalytics } from '../../hooks/useAnalytics.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import { useDiscovery } from '../../hooks/useDiscovery.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import { isBackedUp } from '../../utils/backup/backupProgress.ts';
import { isFeatureKnown } from '../../utils/device/deviceTraits.ts';
import styles from './SecurityFeatures.module.css';

/**
 * What a card shows and does in one of its two states. The result of `action` is ignored, so a
 * promise it returns is not awaited before the click is reported.
 */
interface Face {
  heading: MessageId;
  description?: MessageId;
  label: MessageId;
  /**
   * Doubles as the analytics name when `event` is unset, so renaming it for a test can also rename
   * what is reported.
   */
  dataTest: string;
  /** For analytics, where it differs from `dataTest`. */
  event?: string;
  /**
   * Sent along with the event. Only the discreet mode toggle fills it, with the value it switches
   * to.
   */
  payload?: { value: boolean };
  action(): unknown;
  isDisabled?: boolean;
}

/**
 * `isDone` decides which of the two faces is drawn. `icon` is also the React key of the card, so
 * no two steps may share one.
 */
interface SecurityStep {
  icon: IconName;
  isDone: boolean;
  toDo: Face;
  done: Face;
}

/**
 * Returns the steps in the order in which they are drawn. Without a device there are no features,
 * so backup, PIN and passphrase count as not done, while discreet mode depends on stored state
 * alone.
 */
const useSecuritySteps = (): SecurityStep[] => {
  const actions = useActions({ changePin, createDeviceInstance, enablePassphrase, goto, setDiscreetMode });
  const { device, isLocked } = useDevice();
  const { isDiscreet, hasTriedDiscreet } = useSelector(({ orvel, wallet }) => ({
    isDiscreet: wallet.settings.discreetMode,
    hasTriedDiscreet: orvel.flags.discreetModeCompleted,
  }));
  const features = device?.features;
  const openSettings = () => actions.goto('settings-device');
  // A device that hasn't told whether it needs a backup must not pass for one that is backed up.
  // Until this is true the step stays open and its backup button is disabled. It also implies
  // `features`, which lets TypeScript accept them in the `isBackedUp` call.
  const isBackupKnown = !!features && isFeatureKnown(features, 'needs_backup');

  return [
    {
      icon: 'BACKUP',
      isDone: isBackupKnown && isBackedUp(features),
      // The device shows its seed only once.
      toDo: features?.unfinished_backup
        ? {
            heading: 'TR_BACKUP_RECOVERY_SEED_FAILED_TITLE',
            description: 'TR_FAILED_BACKUP',
            label: 'TR_SEE_DETAILS',
            dataTest: 'backup-failed',
            action: openSettings,
          }
        : {
            heading: 'TR_BACKUP_YOUR_DEVICE',
            description: 'TR_RECOVERY_SEED_IS_OFFLINE',
            label: 'TR_BACKUP_NOW',
            dataTest: 'backup',
            event: 'create-backup',
            action: () => actions.goto('backup-index'),
            isDisabled: !isBackupKnown,
          },
      done: {
        heading: 'TR_BACKUP_SEED_CREATED_SUCCESSFULLY',
        label: 'TR_CHECK_SEED_IN_SETTINGS',
        dataTest: 'seed-link',
        action: openSettings,
      },
    },
    {
      icon: 'PIN',
      isDone: !!features?.pin_protection,
      toDo: {
        heading: 'TR_PIN',
        description: 'TR_SET_STRONG_PIN_NUMBER_AGAINST',
        label: 'TR_ENABLE_PIN',
        dataTest: 'pin',
        event: 'set-pin',
        // Disabled while the device is locked, unlike the face for a PIN that is set, which merely
        // opens the settings and so needs no such check.
        action: () => actions.changePin(),
        isDisabled: isLocked(),
      },
      done: {
        heading: 'TR_DEVICE_PIN_PROTECTION_ENABLED',
        label: 'TR_CHANGE_PIN_IN_SETTINGS',
        dataTest: 'pin-link',
        event: 'change-pin',
        action: openSettings,
      },
    },
    {
      icon: 'WALLET_HIDDEN',
      isDone: !!features?.passphrase_protection,
      toDo: {
        heading: 'TR_PASSPHRASE_PROTECTION',
        description: 'TR_ENABLE_PASSPHRASE_DESCRIPTION',
        label: 'TR_ENABLE_PASSPHRASE',
        dataTest: 'hidden-wallet',
        event: 'enable-passphrase',
        // The check narrows the type for the call. A missing device also means missing features,
        // and those already disable the button.
        action: () => device && actions.enablePassphrase(device),
        isDisabled: isLocked() || !features || !isFeatureKnown(features, 'passphrase_protection'),
      },
      done: {
        heading: 'TR_PASSPHRASE_PROTECTION_ENABLED',
        label: 'TR_CREATE_HIDDEN_WALLET',
        dataTest: 'create-hidden-wallet',
        // This face appears only when `passphrase_protection` is on, which takes a device, so the
        // check serves the type and doesn't swallow clicks.
        action: () => device && actions.createDeviceInstance(device),
        isDisabled: isLocked(),
      },
    },
    {
      icon: 'DISCREET',
      isDone: hasTriedDiscreet,
      toDo: {
        heading: 'TR_DISCREET_MODE',
        description: 'TR_TRY_TO_TEMPORARILY_HIDE',
        label: 'TR_TRY_DISCREET_MODE',
        dataTest: 'discreet',
        event: 'enable-discreet',
        // The step is done by the `discreetModeCompleted` flag and not by the mode, so the card
        // can show its done face while the mode is off.
        action: () => actions.setDiscreetMode(true),
      },
      done: {
        heading: 'TR_DISCREET_MODE_TRIED_OUT',
        label: isDiscreet ? 'TR_DISABLE_DISCREET_MODE' : 'TR_ENABLE_DISCREET_MODE',
        dataTest: 'toggle-discreet',
        payload: { value: !isDiscreet },
        // Label, payload and action all derive from the same `isDiscreet`: while the mode is on,
        // the label offers to disable it, and both the payload and the action carry false.
        action: () => actions.setDiscreetMode(!isDiscreet),
      },
    },
  ];
};

/** The protections of a wallet: which are on, and the way to the others. */
export const SecurityFeatures = () => {
  const actions = useActions({ setFlag });
  const { report } = useAnalytics();
  const isHidden = useSelector(({ orvel }) => orvel.flags.securityStepsHidden);
  // Disables the button of every card while discovery is loading, on top of each face's own
  // `isDisabled`. With no discovery status the comparison is false and only the face decides.
  const isDiscovering = useDiscovery().getDiscoveryStatus()?.status === 'loading';
  const steps = useSecuritySteps();
  // With backup and PIN done, for example, the heading gets n = 2 and m = 4.
  const n = steps.filter(({ isDone }) => isDone).length;

  return (
    <Section
      heading={<Translation id="TR_SECURITY_FEATURES_COMPLETED_N" values={{ n, m: steps.length }} />}
      actions={
        <Button
          variant="tertiary"
          isWhite
          icon={isHidden ? 'ARROW_DOWN' : 'ARROW_UP'}
          aria-expanded={!isHidden}
          onClick={() => actions.setFlag('securityStepsHidden', !isHidden)}
        >
          <Translation id={isHidden ? 'TR_SHOW_BUTTON' : 'TR_HIDE_BUTTON'} />
        </Button>
      }
    >
      {!isHidden && (
        <div className={styles.cards}>
          {steps.map(({ icon, isDone, toDo, done }) => {
            // The default for `event` applies when a face leaves it out: the open PIN card reports
            // `set-pin`, while the finished backup card reports its `dataTest`, `seed-link`.
            const {
              heading,
              description,
              label,
              dataTest,
              event = dataTest,
              payload,
              action,
              isDisabled,
            } = isDone ? done : toDo;
            return (
              <SecurityCard
                key={icon}
                icon={icon}
                variant={isDone ? 'secondary' : 'primary'}
                heading={<Translation id={heading} />}
                description={description && <Translation id={description} />}
                cta={{
                  label: <Translation id={label} />,
                  dataTest,
                  isDisabled: isDiscovering || isDisabled,
                  // The action starts first and the report follows without waiting for it, so the
                  // event counts clicks and not successes. Both `event` and `payload` were fixed
                  // at render, so a state change caused by the action can't alter what is
                  // reported.
                  action: () => {
                    action();
                    report({ type: `dashboard/security-card/${event}`, payload });
                  },
                }}
              />
            );
          })}
        </div>
      )}
    </Section>
  );
};
