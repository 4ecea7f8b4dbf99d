/*
 * Shows one backup option, or two if the device can do Shamir backup, and asks the device to
 * create the wallet when one is clicked. A local waiting flag joins the click and the view: while
 * it is set, the options and the back button are gone and the box asks for confirmation on the
 * device. Success leads to the security step.
 */
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { resetDevice } from '../../../actions/device/resetDevice.ts';
import { goToNextStep, goToPreviousStep } from '../../../actions/onboarding/onboardingActions.ts';
import { ButtonBack } from '../../../components/setup/buttons.tsx';
import { OnboardingStepBox } from '../../../components/setup/OnboardingStepBox.tsx';
import { Option, OptionsWrapper } from '../../../components/setup/Option.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useDevice } from '../../../hooks/useDevice.ts';
import { getModelNumber } from '../../../utils/device/deviceTraits.ts';

/** Has the device make a new seed, for the kind of backup that the user chooses. */
export const ResetDeviceStep = () => {
  const { device } = useDevice();
  const actions = useActions({ resetDevice, goToNextStep, goToPreviousStep });
  const [isWaiting, setIsWaiting] = useState(false);
  if (!device?.features) return null;
  // Decides two things that must agree: whether the Shamir option is shown, and whether a backup
  // type is sent at all.
  const hasShamir = device.features.capabilities.includes('Capability_Shamir');

  // The options below pass 0 for a single seed and 1 for Shamir.
  const create = async (backup_type: 0 | 1) => {
    // Hides the options, so a second click cannot start another reset while the first one runs.
    setIsWaiting(true);
    // A device without the capability gets no parameters, so the 0 from the single option is
    // dropped for it.
    const response = await actions.resetDevice(hasShamir ? { backup_type } : undefined);
    setIsWaiting(false);
    // A failed or missing response keeps the user here, with the options shown again for another
    // try.
    if (response?.success) actions.goToNextStep('security');
  };

  return (
    <OnboardingStepBox
      image="KEY"
      heading={<Translation id="TR_ONBOARDING_GENERATE_SEED" />}
      description={<Translation id="TR_ONBOARDING_GENERATE_SEED_DESCRIPTION" />}
      confirmOnDevice={isWaiting && getModelNumber(device)}
      outerActions={
        !isWaiting && (
          <ButtonBack onClick={() => actions.goToPreviousStep()}>
            <Translation id="TR_BACK" />
          </ButtonBack>
        )
      }
    >
      {!isWaiting && (
        <OptionsWrapper>
          <Option
            icon="SEED_SINGLE"
            heading={<Translation id="SINGLE_SEED" />}
            description={<Translation id="SINGLE_SEED_DESCRIPTION" />}
            onClick={() => void create(0)}
          />
          {hasShamir && (
            <Option
              icon="SEED_SHAMIR"
              heading={<Translation id="SHAMIR_SEED" />}
              description={<Translation id="SHAMIR_SEED_DESCRIPTION" />}
              onClick={() => void create(1)}
            />
          )}
        </OptionsWrapper>
      )}
    </OnboardingStepBox>
  );
};
