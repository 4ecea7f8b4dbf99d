/*
 * Decides what is rendered in the place of an onboarding step. The checks run from the PIN request
 * through the different device to the general prerequisite, and the first match wins. The step's
 * own prerequisites list decides which of the last two can block it.
 */
import { Translation } from '@orvel/content';
import type { ReactNode } from 'react';
import { restartOnboarding } from '../../actions/onboarding/onboardingActions.ts';
import { PrerequisitesGuide } from '../../components/device/PrerequisitesGuide.tsx';
import { ButtonAlt } from '../../components/setup/buttons.tsx';
import { EnterPin } from '../../components/setup/EnterPin.tsx';
import { OnboardingStepBox } from '../../components/setup/OnboardingStepBox.tsx';
import { useActions } from '../../hooks/useActions.ts';
import { useDevice } from '../../hooks/useDevice.ts';
import { useOnboarding } from '../../hooks/useOnboarding.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { Prerequisite } from '../../state/OrvelState.ts';
import { findStep, isDeviceDifferent } from '../../utils/onboarding/onboardingSteps.ts';

/**
 * Offers one way on, which is to start the onboarding again.
 */
const DeviceIsDifferent = () => {
  const actions = useActions({ restartOnboarding });
  return (
    <OnboardingStepBox
      heading={<Translation id="ONBOARDING_UNEXPECTED_DEVICE_DIFFERENT_HEADING" />}
      description={
        <>
          <Translation id="ONBOARDING_UNEXPECTED_DEVICE_DIFFERENT_P1" />{' '}
          <Translation id="ONBOARDING_UNEXPECTED_DEVICE_DIFFERENT_P2" />
        </>
      }
      innerActions={
        <ButtonAlt onClick={() => actions.restartOnboarding()}>
          <Translation id="TR_START_AGAIN" />
        </ButtonAlt>
      }
    />
  );
};

/** Shows the active step, unless the device wants its PIN or something stands in the step's way. */
export const PrerequisiteGuard = ({
  prerequisite,
  children,
}: {
  /**
   * Undefined when nothing is in the way; a value blocks only those steps that list it.
   */
  prerequisite?: Prerequisite;
  children: ReactNode;
}) => {
  const { device } = useDevice();
  const { activeStepId, showPinMatrix } = useOnboarding();
  const isDifferent = useSelector(isDeviceDifferent);
  const isRebooting = useSelector(({ firmware }) => firmware.status === 'waiting-for-bootloader');
  const step = findStep(activeStepId);
  // Without a known step there is no prerequisites list to consult, so not even the children are
  // rendered.
  if (!step) return null;

  // In these two cases the PIN request must not replace the step, which stays mounted.
  const hasOwnPinMatrix = activeStepId === 'set-pin' || isRebooting;
  // Stands before the other checks, so an open PIN request is answered first even if a
  // prerequisite applies too.
  if (device?.features && showPinMatrix && !hasOwnPinMatrix) return <EnterPin device={device} />;
  if (isDifferent && step.prerequisites.includes('device-different')) return <DeviceIsDifferent />;
  if (prerequisite && step.prerequisites.includes(prerequisite))
    return <PrerequisitesGuide prerequisite={prerequisite} padded />;
  return children;
};
