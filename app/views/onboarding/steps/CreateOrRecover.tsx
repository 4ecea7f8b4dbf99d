/*
 * Offers two ways to get a wallet, a new one or a recovered one, and records the pick in the
 * onboarding flow before moving on.
 */
import { Translation } from '@orvel/content';
import { OnboardingStepBox } from '../../../components/setup/OnboardingStepBox.tsx';
import { Option, OptionsWrapper } from '../../../components/setup/Option.tsx';
import { useOnboarding } from '../../../hooks/useOnboarding.ts';
import type { OnboardingPath } from '../../../state/OnboardingState.ts';

export const CreateOrRecover = () => {
  const flow = useOnboarding();
  // Returns a click handler for one path. The path is added before the move, so the flow already
  // knows it when it picks the next step.
  const choose = (path: OnboardingPath) => () => {
    flow.addPath(path);
    flow.goToNextStep();
  };
  return (
    <OnboardingStepBox
      image="WALLET"
      heading={<Translation id="TR_WELCOME_TO_BRENIK_TEXT_WALLET_CREATION" />}
    >
      <OptionsWrapper>
        <Option icon="NEW" heading={<Translation id="TR_CREATE_WALLET" />} onClick={choose('create')} />
        <Option
          icon="RECOVER"
          heading={<Translation id="TR_RESTORE_EXISTING_WALLET" />}
          onClick={choose('recovery')}
        />
      </OptionsWrapper>
    </OnboardingStepBox>
  );
};
