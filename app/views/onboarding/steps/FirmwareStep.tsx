/*
 * Picks one of the firmware views from the device, the update status and the error. The checks run
 * from the most urgent to the most general: fingerprint, failure, firmware that needs no update,
 * the offer to install, and last the installation itself. Moving a check changes which view wins
 * when several apply.
 */
import { Translation } from '@orvel/content';
import { Fingerprint } from '../../../components/firmware/Fingerprint.tsx';
import { FirmwareFailure } from '../../../components/firmware/FirmwareFailure.tsx';
import { FirmwareInitial } from '../../../components/firmware/FirmwareInitial.tsx';
import { FirmwareInstallation } from '../../../components/firmware/FirmwareInstallation.tsx';
import { useCachedDevice } from '../../../components/firmware/useCachedDevice.ts';
import { ButtonBack, ContinueButton, RetryButton } from '../../../components/setup/buttons.tsx';
import { OnboardingStepBox } from '../../../components/setup/OnboardingStepBox.tsx';
import { useDevice } from '../../../hooks/useDevice.ts';
import { useFirmware } from '../../../hooks/useFirmware.ts';
import { useOnboarding } from '../../../hooks/useOnboarding.ts';
import { getFirmwareVersion, getModelNumber } from '../../../utils/device/deviceTraits.ts';
import { getOfferedRelease } from '../../../utils/firmware/getOfferedRelease.ts';

export const FirmwareStep = () => {
  const { device } = useDevice();
  const flow = useOnboarding();
  const { status, error, showFingerprintCheck, ...actions } = useFirmware();
  const cachedDevice = useCachedDevice(device);
  const next = () => flow.goToNextStep();

  // Stands before the error and status checks, so a requested comparison is shown whatever else is
  // set. Without a device there is nothing to compare, and the later checks decide.
  if (showFingerprintCheck && device) {
    return (
      <OnboardingStepBox
        image="FIRMWARE"
        heading={<Translation id="TR_CHECK_FINGERPRINT" />}
        confirmOnDevice={getModelNumber(device)}
      >
        <Fingerprint device={device} />
      </OnboardingStepBox>
    );
  }
  // Compares with `undefined`, so an empty error text still counts as a failure.
  if (error !== undefined) {
    // A device that was replugged has left its bootloader: the offer leads it back there.
    const retry = () => (device?.mode === 'bootloader' ? actions.firmwareUpdate() : actions.resetReducer());
    return (
      <FirmwareFailure
        error={error}
        innerActions={<RetryButton onClick={retry} />}
        outerActions={
          <ButtonBack onClick={() => actions.resetReducer()}>
            <Translation id="TR_BACK" />
          </ButtonBack>
        }
      />
    );
  }
  // False for a missing device, one without features, one without firmware and one in its
  // bootloader. Because this is a `const`, TypeScript also knows below that `device` exists when
  // it is true.
  const hasFirmware = !!device?.features && device.firmware !== 'none' && device.mode !== 'bootloader';
  // `done` is left out so that a finished installation keeps its own view instead of jumping to
  // this one. Valid firmware stops here at once; any other firmware stops here only if no release
  // is offered, and otherwise goes on to the install offer.
  if (status !== 'done' && hasFirmware && (device.firmware === 'valid' || !getOfferedRelease(device))) {
    // Without the makers' list nobody knows whether the firmware is new enough.
    const isChecked = device.firmware === 'valid';
    return (
      <OnboardingStepBox
        image="FIRMWARE"
        heading={<Translation id={isChecked ? 'TR_FIRMWARE_IS_UP_TO_DATE' : 'TR_FIRMWARE_NO_UPDATE'} />}
        description={
          <Translation id="TR_FIRMWARE_INSTALLED_TEXT" values={{ version: getFirmwareVersion(device) }} />
        }
        innerActions={<ContinueButton onClick={next} />}
      />
    );
  }
  // Waiting for the bootloader still belongs to the offer, so the view stays the same while the
  // user reconnects the device. Skipping leads to the same next step as success.
  if (status === 'initial' || status === 'waiting-for-bootloader') {
    return <FirmwareInitial cachedDevice={cachedDevice} onInstall={actions.firmwareUpdate} onSkip={next} />;
  }
  // Takes the statuses that are left, `done` among them, so the user leaves the step from here.
  return <FirmwareInstallation cachedDevice={cachedDevice} onSuccess={next} />;
};
