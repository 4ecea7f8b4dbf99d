/*
 * Shows the current step of the setup. The step id comes from the onboarding state, is looked up
 * in a table of components, and is drawn inside a layout and a guard, in that order. Moving on is
 * left to the steps: nothing here changes the id.
 */
import type { ComponentType } from 'react';
import { WelcomeLayout } from '../../components/device/WelcomeLayout.tsx';
import type { ForegroundAppProps } from '../../components/Screens.ts';
import { useOnboarding } from '../../hooks/useOnboarding.ts';
import type { OnboardingStepId } from '../../state/OnboardingState.ts';
import { OnboardingLayout } from './OnboardingLayout.tsx';
import { PrerequisiteGuard } from './PrerequisiteGuard.tsx';
import { BackupStep } from './steps/BackupStep.tsx';
import { CoinsStep } from './steps/CoinsStep.tsx';
import { CreateOrRecover } from './steps/CreateOrRecover.tsx';
import { FinalStep } from './steps/FinalStep.tsx';
import { FirmwareStep } from './steps/FirmwareStep.tsx';
import { RecoveryStep } from './steps/RecoveryStep.tsx';
import { ResetDeviceStep } from './steps/ResetDeviceStep.tsx';
import { SecurityStep } from './steps/SecurityStep.tsx';
import { SetPinStep } from './steps/SetPinStep.tsx';
import { Welcome } from './steps/Welcome.tsx';

/**
 * The Record type asks for a component for every step id, so the lookup below can't come back
 * empty.
 */
const STEPS: Record<OnboardingStepId, ComponentType> = {
  welcome: Welcome,
  firmware: FirmwareStep,
  'create-or-recover': CreateOrRecover,
  'reset-device': ResetDeviceStep,
  recovery: RecoveryStep,
  security: SecurityStep,
  backup: BackupStep,
  'set-pin': SetPinStep,
  coins: CoinsStep,
  final: FinalStep,
};

/** Leads from an unpacked device to a wallet. The device's questions are shown by the steps, not as dialogs. */
export const Onboarding = ({ prerequisite }: Pick<ForegroundAppProps, 'prerequisite'>) => {
  const { activeStepId } = useOnboarding();
  const Step = STEPS[activeStepId];
  const Layout = activeStepId === 'welcome' ? WelcomeLayout : OnboardingLayout;
  // The guard sits inside the layout, so the frame stays around whatever the guard shows in place
  // of the step.
  return (
    <Layout>
      <PrerequisiteGuard prerequisite={prerequisite}>
        <Step />
      </PrerequisiteGuard>
    </Layout>
  );
};
