/*
 * Stands between creating the wallet and securing it: the user either goes on to the next step or
 * skips the backup through `SkipStep`, which is given the `backup` variant for this.
 */
import { Translation } from '@orvel/content';
import { ButtonCta } from '../../../components/setup/buttons.tsx';
import { OnboardingStepBox } from '../../../components/setup/OnboardingStepBox.tsx';
import { useOnboarding } from '../../../hooks/useOnboarding.ts';
import { SkipStep } from '../SkipStepConfirmation.tsx';

export const SecurityStep = () => {
  const flow = useOnboarding();
  return (
    <OnboardingStepBox
      image="FOLDER"
      heading={<Translation id="TR_SECURITY_HEADING" />}
      description={<Translation id="TR_SECURITY_SUBHEADING" />}
      innerActions={
        <ButtonCta onClick={() => flow.goToNextStep()}>
          <Translation id="TR_GO_TO_SECURITY" />
        </ButtonCta>
      }
      outerActions={<SkipStep variant="backup" />}
    />
  );
};
