import { Checkbox } from '@orvel/components';
import { Translation } from '@orvel/content';
import { ContinueButton } from '../../components/setup/buttons.tsx';
import { OnboardingStepBox } from '../../components/setup/OnboardingStepBox.tsx';
import { useDevice } from '../../hooks/useDevice.ts';
import { useFirmware } from '../../hooks/useFirmware.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { isBackedUp } from '../../utils/backup/backupProgress.ts';

interface Props {
  /** As it was outside of its bootloader, which knows of no backup. */
  cachedDevice?: AppDevice;
  onSuccess(): void;
}

/** An update can wipe the wallet: nobody gets past here without saying that they can restore it. */
export const CheckSeed = ({ cachedDevice, onSuccess }: Props) => {
  const { device } = useDevice();
  const { hasSeed, toggleHasSeed: toggle } = useFirmware();
  if (!cachedDevice?.features) return null;
  const hasBackup = isBackedUp(cachedDevice.features);
  return (
    <OnboardingStepBox
      nested
      image="FIRMWARE"
      heading={
        hasBackup ? (
          <Translation id="TR_SECURITY_CHECKPOINT_GOT_SEED" />
        ) : (
          <Translation id="TR_DEVICE_LABEL_IS_NOT_BACKED_UP" values={{ deviceLabel: cachedDevice.label }} />
        )
      }
      description={
        <Translation id={hasBackup ? 'TR_BEFORE_ANY_FURTHER_ACTIONS' : 'TR_FIRMWARE_IS_POTENTIALLY_RISKY'} />
      }
      outerActions={<ContinueButton isDisabled={!device?.connected || !hasSeed} onClick={onSuccess} />}
    >
      <Checkbox isChecked={hasSeed} onClick={() => toggle()}>
        <Translation
          id={
            hasBackup
              ? 'FIRMWARE_USER_HAS_SEED_CHECKBOX_DESC'
              : 'FIRMWARE_USER_TAKES_RESPONSIBILITY_CHECKBOX_DESC'
          }
        />
      </Checkbox>
    </OnboardingStepBox>
  );
};
