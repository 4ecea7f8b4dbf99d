/*
 * Guides the user through backing up the device, from the first explanation to an optional PIN.
 * Backup reads the device, the locks and the backup state from the store and picks a view in a
 * fixed order: a prompt, a missing device, a backup made earlier, then the phase of the current
 * one. The phase comes from getBackupPhase and drives the heading, the progress bar and the body.
 * The checkboxes write their ticks to the store, where they decide whether the main buttons can be
 * pressed.
 */
import type { FourLengths } from '@orvel/components';
import { Translation, useTranslation } from '@orvel/content';
import { backupDevice, toggleCheckboxByKey } from '../../actions/backup/backupActions.ts';
import { changePin } from '../../actions/device/changePin.ts';
import { AppModal } from '../../components/common/AppModal.tsx';
import { CheckItem } from '../../components/common/CheckItem.tsx';
import { Image } from '../../components/common/Image.tsx';
import { LearnMoreLink } from '../../components/common/LearnMoreLink.tsx';
import { Loading } from '../../components/common/Loading.tsx';
import { ExternalLink } from '../../components/common/TorAwareLink.tsx';
import { ConfirmOnDevicePill } from '../../components/device/ConfirmOnDevicePill.tsx';
import type { ForegroundAppProps } from '../../components/Screens.ts';
import { ButtonCta, CloseButton, LeaveButton } from '../../components/setup/buttons.tsx';
import styles from '../../components/setup/dialog.module.css';
import { ReconnectModal } from '../../components/setup/ReconnectModal.tsx';
import { SeedExplanation } from '../../components/setup/SeedExplanation.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import {
  AFTER_BACKUP_CHECKBOXES,
  type BackupCheckbox,
  PRE_BACKUP_CHECKBOXES,
} from '../../tables/BACKUP_CHECKBOXES.ts';
import { LOCK_DEVICE } from '../../tables/LOCKS.ts';
import { URLS } from '../../tables/URLS.ts';
import { canContinueBackup, canStartBackup, getBackupPhase } from '../../utils/backup/backupProgress.ts';

/**
 * Keyed by phase. Done and failed are both the last of the three steps, as either one ends the
 * process.
 */
const BACKUP_STEPS = { initial: 1, 'in-progress': 2, done: 3, failed: 3 };
const HEADINGS = {
  initial: 'TR_CREATE_BACKUP',
  'in-progress': 'TR_CREATE_BACKUP',
  done: 'TR_BACKUP_CREATED',
  failed: 'TOAST_BACKUP_FAILED',
} as const;
const HEIGHT: FourLengths = ['90vh', '90vh', '650px', '650px'];

/**
 * Serves the lists before and after the backup. The ticks are kept in the store as an array of
 * keys, so the keys of the two lists must differ, or a tick from the first would already count in
 * the second.
 */
const Checkboxes = ({ items }: { items: BackupCheckbox[] }) => {
  const actions = useActions({ toggleCheckboxByKey });
  const userConfirmed = useSelector(({ backup }) => backup.userConfirmed);
  return (
    <div className={styles.list}>
      {items.map(({ key, title, description }) => (
        <CheckItem
          key={key}
          title={<Translation id={title} />}
          description={<Translation id={description} />}
          isChecked={userConfirmed.includes(key)}
          data-test={`@backup/check-item/${key}`}
          onClick={() => actions.toggleCheckboxByKey(key)}
        />
      ))}
    </div>
  );
};

/** The device has had its one backup before this visit. */
const AlreadyDone = ({ hasFailed, onClose }: { hasFailed: boolean; onClose(): void }) => {
  // Becomes part of the message ids: a failed backup gives BACKUP_BACKUP_ALREADY_FAILED_HEADING
  // and the matching description. Both variants must therefore exist under exactly these names.
  const outcome = hasFailed ? 'FAILED' : 'FINISHED';
  return (
    <AppModal
      size="small"
      cancelable
      onCancel={onClose}
      heading={<Translation id={`BACKUP_BACKUP_ALREADY_${outcome}_HEADING`} />}
    >
      <div className={styles.body}>
        <Image image={hasFailed ? 'UNI_ERROR' : 'UNI_SUCCESS'} />
        <p className={styles.text}>
          <Translation id={`BACKUP_BACKUP_ALREADY_${outcome}_DESCRIPTION`} />{' '}
          {hasFailed && (
            <ExternalLink href={URLS.FAILED_BACKUP_URL}>
              <Translation id="TR_LEARN_MORE" />
            </ExternalLink>
          )}
        </p>
        <CloseButton onClick={onClose} />
      </div>
    </AppModal>
  );
};

/** The backup of a device whose set-up went without one. */
export const Backup = ({ modal, cancelable, closeModalApp: leave }: ForegroundAppProps) => {
  const { translationString } = useTranslation();
  const actions = useActions({ backupDevice, changePin });
  // Inside the selector, modal is the store's modal state, not the prop of the same name. The
  // context tells whether the device is asking for something, which puts the confirm pill above
  // the prompt.
  const { device, locks, state, isAsked } = useSelector(({ orvel, backup, modal }) => ({
    device: orvel.device,
    locks: orvel.locks,
    state: backup,
    isAsked: modal.context === '@modal/context-device',
  }));
  // Drops its arguments, so the click event of a button or a value from the modal never reaches
  // closeModalApp.
  const close = () => leave();

  // Comes before the device checks, so an open prompt stays visible whatever state the device is
  // in. This and the returns below must stay after the hooks, which React needs called in the same
  // order on each render.
  if (modal) {
    return (
      <AppModal
        aria-label={translationString('TR_CREATE_BACKUP')}
        header={isAsked && <ConfirmOnDevicePill device={device} />}
        useFixedHeight
        fixedHeight={HEIGHT}
        centerContent
      >
        {modal}
      </AppModal>
    );
  }
  // From here on the features are known to exist, which the code below relies on.
  if (!device?.features || !device.connected) return <ReconnectModal onClose={close} />;

  const { needs_backup, unfinished_backup, pin_protection } = device.features;
  // The initial status is what tells an old backup from a new one: after a backup in this visit
  // the device also reports needs_backup as false, but the status has moved on and the phases
  // below take over. The typeof test keeps out a device that doesn't report unfinished_backup.
  // With needs_backup false, an unfinished_backup of true shows the failed view and false the
  // finished one.
  if (state.status === 'initial' && needs_backup === false && typeof unfinished_backup === 'boolean') {
    return <AlreadyDone hasFailed={unfinished_backup} onClose={close} />;
  }

  const phase = getBackupPhase(state, device.features);
  // Used in the done phase only, where the main button stays disabled until the ticks satisfy
  // canContinueBackup.
  const isUnderstood = canContinueBackup(state.userConfirmed);
  // The PIN change needs the device, so its button waits while the device is locked. With a PIN
  // already set the same button merely closes the dialog, and the lock doesn't matter.
  const isWaiting = phase === 'done' && !pin_protection && locks.includes(LOCK_DEVICE);
  // Closes only then: the page behind would use the device to open the wallet.
  const createPin = async () => {
    // If the change fails or is cancelled and gives a falsy result, the dialog stays open, and the
    // user can try again or skip the PIN.
    if (await actions.changePin()) close();
  };

  // Cancelling is ruled out while the backup is in progress, even if the opener allows it. The
  // four phases exclude one another, so just one block of the body is rendered. In the failed
  // phase the link to learn more depends on the device: it appears only if unfinished_backup is
  // set, whereas the error text comes from the backup state.
  return (
    <AppModal
      heading={<Translation id={HEADINGS[phase]} />}
      cancelable={cancelable && phase !== 'in-progress'}
      onCancel={close}
      useFixedHeight
      fixedHeight={HEIGHT}
      totalProgressBarSteps={3}
      currentProgressBarStep={BACKUP_STEPS[phase]}
      data-test="@backup"
    >
      <div className={styles.body}>
        {phase === 'initial' && (
          <>
            <p className={styles.text}>
              <SeedExplanation />
            </p>
            <Checkboxes items={PRE_BACKUP_CHECKBOXES} />
            <div className={styles.buttons}>
              <ButtonCta
                isDisabled={!canStartBackup(state.userConfirmed, locks)}
                data-test="@backup/start-button"
                onClick={() => void actions.backupDevice()}
              >
                <Translation id="TR_CREATE_BACKUP" />
              </ButtonCta>
              <LeaveButton label="TR_CANCEL" onClick={close} />
            </div>
          </>
        )}
        {phase === 'in-progress' && <Loading noBackground />}
        {phase === 'done' && (
          <>
            <p className={styles.text}>
              <Translation id="TR_BACKUP_FINISHED_TEXT" />
            </p>
            <Checkboxes items={AFTER_BACKUP_CHECKBOXES} />
            <div className={styles.buttons}>
              <ButtonCta
                isDisabled={!isUnderstood || isWaiting}
                onClick={() => (pin_protection ? close() : void createPin())}
              >
                <Translation id={pin_protection ? 'TR_CLOSE' : 'TR_CONTINUE_TO_PIN'} />
              </ButtonCta>
              {!pin_protection && <LeaveButton label="TR_SKIP_PIN" onClick={close} />}
            </div>
          </>
        )}
        {phase === 'failed' && (
          <>
            <Image image="UNI_ERROR" />
            <p role="alert" className={styles.text}>
              {state.error}
            </p>
            {unfinished_backup && <LearnMoreLink url="FAILED_BACKUP_URL" />}
            <LeaveButton onClick={close} />
          </>
        )}
      </div>
    </AppModal>
  );
};
