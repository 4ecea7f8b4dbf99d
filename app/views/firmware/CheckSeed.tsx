/*
 * Asks, before an update, whether the wallet could be restored, and holds back Continue until the
 * box is ticked. The question depends on the cached device's features: backed up, not backed up,
 * or not known, as with a locked device. In the last case a button can unlock the device, after
 * which new features may bring up another question. The tick lives in the firmware state behind
 * `useFirmware`, not in this component.
 */
import { Button, Checkbox } from '@orvel/components';
import type { Features } from '@orvel/connect';
import { type MessageId, Translation } from '@orvel/content';
import { unlockDevice } from '../../actions/device/unlockDevice.ts';
import { ContinueButton } from '../../components/setup/buttons.tsx';
import { OnboardingStepBox } from '../../components/setup/OnboardingStepBox.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import { useFirmware } from '../../hooks/useFirmware.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { isBackedUp } from '../../utils/backup/backupProgress.ts';
import { isFeatureKnown } from '../../utils/device/deviceTraits.ts';

interface Props {
  /** As it was outside of its bootloader, which knows of no backup. */
  cachedDevice?: AppDevice;
  onSuccess(): void;
}

interface Question {
  heading: MessageId;
  description: MessageId[];
  /**
   * The label of the checkbox, which is what the user declares by ticking it.
   */
  answer: MessageId;
}

const QUESTIONS: Record<'backedUp' | 'notBackedUp' | 'unknown', Question> = {
  backedUp: {
    heading: 'TR_SECURITY_CHECKPOINT_GOT_SEED',
    description: ['TR_BEFORE_ANY_FURTHER_ACTIONS'],
    answer: 'FIRMWARE_USER_HAS_SEED_CHECKBOX_DESC',
  },
  notBackedUp: {
    heading: 'TR_DEVICE_LABEL_IS_NOT_BACKED_UP',
    description: ['TR_FIRMWARE_IS_POTENTIALLY_RISKY'],
    answer: 'FIRMWARE_USER_TAKES_RESPONSIBILITY_CHECKBOX_DESC',
  },
  unknown: {
    heading: 'TR_BACKUP_IS_UNKNOWN',
    description: ['TR_BACKUP_IS_UNKNOWN_DESCRIPTION', 'TR_BEFORE_ANY_FURTHER_ACTIONS'],
    answer: 'FIRMWARE_USER_TAKES_RESPONSIBILITY_CHECKBOX_DESC',
  },
};

/**
 * Whether `needs_backup` is known is tested first, since a locked device can report null there,
 * and that must not count as an answer either way.
 */
const getQuestion = (features: Features) => {
  if (!isFeatureKnown(features, 'needs_backup')) return QUESTIONS.unknown;
  return isBackedUp(features) ? QUESTIONS.backedUp : QUESTIONS.notBackedUp;
};

/** An update can wipe the wallet: nobody gets past here without saying that they can restore it. */
export const CheckSeed = ({ cachedDevice, onSuccess }: Props) => {
  const actions = useActions({ unlockDevice });
  // The device as it is now, perhaps in its bootloader. It decides whether Continue may be
  // clicked, while the question comes from `cachedDevice`.
  const { device, isLocked } = useDevice();
  const { hasSeed, toggleHasSeed: toggle } = useFirmware();
  // Without features there is nothing to base a question on. The hooks stand above this return so
  // that they run in every render.
  if (!cachedDevice?.features) return null;
  const question = getQuestion(cachedDevice.features);
  // The core opens no wallet of a device whose firmware is too old.
  const canTell = question === QUESTIONS.unknown && cachedDevice.firmware !== 'required';
  const unlock = () => {
    // The unlocked device may lead to another question, for which the tick doesn't count.
    if (hasSeed) toggle();
    void actions.unlockDevice(cachedDevice);
  };
  return (
    <OnboardingStepBox
      nested
      image="FIRMWARE"
      heading={<Translation id={question.heading} values={{ deviceLabel: cachedDevice.label }} />}
      description={question.description.map((id) => (
        <p key={id}>
          <Translation id={id} />
        </p>
      ))}
      innerActions={
        canTell && (
          <Button isDisabled={isLocked()} onClick={unlock}>
            <Translation id="TR_ENTER_PIN" />
          </Button>
        )
      }
      outerActions={<ContinueButton isDisabled={!device?.connected || !hasSeed} onClick={onSuccess} />}
    >
      <Checkbox isChecked={hasSeed} onClick={() => toggle()}>
        <Translation id={question.answer} />
      </Checkbox>
    </OnboardingStepBox>
  );
};
