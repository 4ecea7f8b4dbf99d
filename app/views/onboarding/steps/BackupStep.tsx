/*
 * Leads through the backup of the seed in four phases, with one box for each. The phase isn't kept
 * here: getBackupPhase derives it from the backup state and the device's features, so the view
 * follows the store. In the first phase the cards write their ticks to the store, and those ticks
 * together with the locks decide whether the backup can start.
 */
import { Icon } from '@orvel/components';
import { Translation } from '@orvel/content';
import { backupDevice, toggleCheckboxByKey } from '../../../actions/backup/backupActions.ts';
import { goToNextStep } from '../../../actions/onboarding/onboardingActions.ts';
import { goto } from '../../../actions/router/goto.ts';
import { Image } from '../../../components/common/Image.tsx';
import { ButtonCta } from '../../../components/setup/buttons.tsx';
import { OnboardingStepBox } from '../../../components/setup/OnboardingStepBox.tsx';
import { SeedExplanation } from '../../../components/setup/SeedExplanation.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import { AFTER_BACKUP_CHECKBOXES } from '../../../tables/BACKUP_CHECKBOXES.ts';
import { canContinueBackup, getBackupPhase } from '../../../utils/backup/backupProgress.ts';
import { getModelNumber } from '../../../utils/device/deviceTraits.ts';
import { SkipStep } from '../SkipStepConfirmation.tsx';
import styles from './BackupStep.module.css';

/**
 * Each card is a toggle whose state lives in the store under its key; a second click goes through
 * the same action. The key is also part of the test id, by which the end-to-end tests find the
 * cards.
 */
const BackupSeedCards = ({ userConfirmed }: { userConfirmed: string[] }) => {
  const actions = useActions({ toggleCheckboxByKey });
  return (
    <fieldset className={styles.cards}>
      <legend className={styles.instruction}>
        <Translation id="TR_ONBOARDING_CLICK_TO_CONFIRM" />
      </legend>
      {AFTER_BACKUP_CHECKBOXES.map(({ key, icon, title }) => (
        <button
          key={key}
          type="button"
          className={styles.card}
          aria-pressed={userConfirmed.includes(key)}
          data-test={`@backup/check-item/${key}`}
          onClick={() => actions.toggleCheckboxByKey(key)}
        >
          <Icon icon={icon} size={28} color="var(--TYPE_DARK_GREY)" className={styles.icon} />
          <span className={styles.label}>
            <Translation id={title} />
          </span>
          <span className={styles.check}>
            <Icon icon="CHECK" size={18} color="currentColor" />
          </span>
        </button>
      ))}
    </fieldset>
  );
};

export const BackupStep = () => {
  const actions = useActions({ backupDevice, goToNextStep, goto });
  const { device, locks, state } = useSelector(({ orvel, backup }) => ({
    device: orvel.device,
    locks: orvel.locks,
    state: backup,
  }));
  // The phase is derived from the features, so nothing can be shown before they are known.
  if (!device?.features) return null;
  // Shared by the first two phases, so image, heading and text stay in place when the backup
  // starts.
  const introduction = {
    image: 'BACKUP',
    heading: <Translation id="TR_CREATE_BACKUP" />,
    description: <SeedExplanation />,
  } as const;

  switch (getBackupPhase(state, device.features)) {
    // The only phase that can be skipped. The start button stays disabled until canContinueBackup
    // accepts both the ticks and the current locks.
    case 'initial':
      return (
        <OnboardingStepBox
          {...introduction}
          innerActions={
            <ButtonCta
              isDisabled={!canContinueBackup(state.userConfirmed, locks)}
              onClick={() => void actions.backupDevice()}
            >
              <Translation id="TR_START_BACKUP" />
            </ButtonCta>
          }
          outerActions={<SkipStep variant="backup" />}
        >
          <BackupSeedCards userConfirmed={state.userConfirmed} />
        </OnboardingStepBox>
      );
    // No buttons here: the user goes on at the device, and the model number tells the box which
    // device to show.
    case 'in-progress':
      return <OnboardingStepBox {...introduction} confirmOnDevice={getModelNumber(device)} />;
    // Goes to whatever step comes next, while SkipStep names its target, set-pin, itself.
    case 'done':
      return (
        <OnboardingStepBox
          image="BACKUP"
          heading={<Translation id="TR_BACKUP_CREATED" />}
          description={<Translation id="TR_BACKUP_FINISHED_TEXT" />}
          innerActions={
            <ButtonCta onClick={() => actions.goToNextStep()}>
              <Translation id="TR_BACKUP_FINISHED_BUTTON" />
            </ButtonCta>
          }
        />
      );
    // Offers no retry and no next step; the only button leads out of the onboarding to the
    // settings.
    case 'failed':
      return (
        <OnboardingStepBox
          heading={<Translation id="TOAST_BACKUP_FAILED" />}
          description={<Translation id="TR_DEVICE_DISCONNECTED_DURING_ACTION_DESCRIPTION" />}
          innerActions={
            <ButtonCta onClick={() => void actions.goto('settings-index')}>
              <Translation id="TR_GO_TO_SETTINGS" />
            </ButtonCta>
          }
        >
          <Image image="UNI_ERROR" />
        </OnboardingStepBox>
      );
  }
};
