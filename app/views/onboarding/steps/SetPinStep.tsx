/*
 * Has the user set a PIN and follows the device while it asks for one. The view comes from three
 * sources: the modal state tells of a mismatch, the device features tell that a PIN is set, and
 * the button requests tell how far the entry has come. A mismatch is checked first, then success,
 * and the entry itself is what remains.
 */
import { type MessageId, Translation } from '@orvel/content';
import { changePin } from '../../../actions/device/changePin.ts';
import { PinMatrix } from '../../../components/device/PinMatrix.tsx';
import { ButtonCta, ContinueButton } from '../../../components/setup/buttons.tsx';
import { OnboardingStepBox } from '../../../components/setup/OnboardingStepBox.tsx';
import { useActions } from '../../../hooks/useActions.ts';
import { useDevice } from '../../../hooks/useDevice.ts';
import { useOnboarding } from '../../../hooks/useOnboarding.ts';
import { useSelector } from '../../../hooks/useSelector.ts';
import type { AppDevice } from '../../../state/AppDevice.ts';
import { getModelNumber } from '../../../utils/device/deviceTraits.ts';
import { SkipStep } from '../SkipStepConfirmation.tsx';

/**
 * Earlier requests can still be in the list, so the later one is tested first. With both
 * `NewFirst` and `NewSecond` present the heading asks to repeat the PIN; in the other order it
 * would stay at the first entry.
 */
const getHeading = ({ buttonRequests }: AppDevice): MessageId => {
  const wasAsked = (wanted: string) => buttonRequests.some(({ code }) => code === wanted);
  if (wasAsked('PinMatrixRequestType_NewSecond')) return 'TR_PIN_HEADING_REPEAT';
  return wasAsked('PinMatrixRequestType_NewFirst') ? 'TR_PIN_HEADING_FIRST' : 'TR_PIN_HEADING_INITIAL';
};

export const SetPinStep = () => {
  const { device, isLocked } = useDevice();
  const flow = useOnboarding();
  const actions = useActions({ changePin });
  const isMismatch = useSelector(
    ({ modal }) => modal.context === '@modal/context-user' && modal.payload.type === 'pin-mismatch',
  );
  if (!device?.features) return null;

  // Shared by the first try and the retry after a mismatch, which differ only in their label.
  const start = (label: MessageId) => (
    <ButtonCta isDisabled={isLocked()} onClick={() => void actions.changePin()}>
      <Translation id={label} />
    </ButtonCta>
  );

  if (isMismatch) {
    return (
      <OnboardingStepBox
        image="PIN"
        heading={<Translation id="TR_PIN_MISMATCH_HEADING" />}
        description={<Translation id="TR_PIN_MISMATCH_TEXT" />}
        innerActions={start('TR_TRY_AGAIN')}
      />
    );
  }
  // Read from the device and not from the result of `changePin`, so a device that already has a
  // PIN shows success at once.
  if (device.features.pin_protection) {
    return (
      <OnboardingStepBox
        image="PIN"
        heading={<Translation id="TR_PIN_HEADING_SUCCESS" />}
        description={<Translation id="TR_PIN_SET_SUCCESS" />}
        innerActions={<ContinueButton onClick={() => flow.goToNextStep()} />}
      />
    );
  }

  // Once the device has asked for something, the start and skip buttons vanish and the box points
  // to the device instead.
  const isBusy = device.buttonRequests.length > 0;
  return (
    <OnboardingStepBox
      image="PIN"
      heading={<Translation id={getHeading(device)} />}
      description={<Translation id="TR_PIN_SUBHEADING" />}
      confirmOnDevice={isBusy && getModelNumber(device)}
      innerActions={!isBusy && start('TR_SET_PIN')}
      outerActions={!isBusy && <SkipStep variant="pin" />}
    >
      {flow.showPinMatrix && <PinMatrix device={device} />}
    </OnboardingStepBox>
  );
};
