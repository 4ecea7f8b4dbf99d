/*
 * Reports a failed installation, with the error and some advice.
 */
import { Translation } from '@orvel/content';
import { OnboardingStepBox, type OnboardingStepBoxProps } from '../setup/OnboardingStepBox.tsx';

/**
 * The rest is spread last, so a caller can replace the image, heading or description.
 */
export const FirmwareFailure = ({ error, ...rest }: OnboardingStepBoxProps & { error: string }) => (
  <OnboardingStepBox
    image="FIRMWARE"
    heading={<Translation id="TR_FW_INSTALLATION_FAILED" />}
    description={
      <>
        <p role="alert">
          <Translation id="TOAST_GENERIC_ERROR" values={{ error }} />
        </p>
        <Translation id="TR_FW_INSTALLATION_FAILED_ADVICE" />
      </>
    }
    {...rest}
  />
);
