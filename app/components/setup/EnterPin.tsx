import { Translation } from '@orvel/content';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getModelNumber } from '../../utils/device/deviceTraits.ts';
import { PinMatrix } from '../device/PinMatrix.tsx';
import { OnboardingStepBox } from './OnboardingStepBox.tsx';

/** The device's request for its PIN, in the place of a step. */
export const EnterPin = ({ device, nested }: { device: AppDevice; nested?: boolean }) => (
  <OnboardingStepBox
    heading={<Translation id="TR_ENTER_PIN" />}
    confirmOnDevice={getModelNumber(device)}
    nested={nested}
  >
    <PinMatrix
      device={device}
      invalid={device.buttonRequests.some(({ code }) => code === 'ui-invalid_pin')}
    />
  </OnboardingStepBox>
);
