/*
 * Draws the installation step of a firmware update from the status that useFirmware reports. The
 * shown status picks the heading, the label and the buttons, while the real one decides whether
 * the user has to reconnect the device. In that case ReconnectDevicePrompt replaces the whole box
 * in a standalone update, and otherwise opens in a dialog above it. At the end the button either
 * calls onSuccess or, after a partial update, resets the firmware state for another round.
 */
import { type MessageId, Translation } from '@orvel/content';
import { useDevice } from '../../hooks/useDevice.ts';
import { useFirmware } from '../../hooks/useFirmware.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import type { FirmwareUpdateStatus } from '../../state/FirmwareState.ts';
import { getModelNumber, isMajorVersionOne } from '../../utils/device/deviceTraits.ts';
import { WebUsbButton } from '../device/WebUsbButton.tsx';
import { ButtonCta } from '../setup/buttons.tsx';
import { OnboardingStepBox } from '../setup/OnboardingStepBox.tsx';
import { FirmwareDialog } from './FirmwareDialog.tsx';
import { FirmwareOffer } from './FirmwareOffer.tsx';
import { FirmwareProgressBar } from './FirmwareProgressBar.tsx';
import { ReconnectDevicePrompt, ReconnectInstruction } from './ReconnectDevicePrompt.tsx';

interface Props {
  cachedDevice?: AppDevice;
  standaloneFwUpdate?: boolean;
  customFirmware?: boolean;
  onSuccess(): void;
}

/**
 * A status without an entry gets the label for a completed installation, so a new status during
 * which work still goes on needs its own entry here.
 */
const LABELS: Partial<Record<FirmwareUpdateStatus, MessageId>> = {
  started: 'TR_INSTALLING',
  installing: 'TR_INSTALLING',
  'wait-for-reboot': 'TR_WAIT_FOR_REBOOT',
};

/** How many seconds an installation usually takes, where that is known. */
const getDuration = (device?: AppDevice) => {
  // The progress bar turns this into its speed: 25 seconds means 100 / 25 = 4 points a second.
  // With undefined the bar follows the reported progress alone.
  if (isMajorVersionOne(device?.features)) return 25;
  return device?.firmware === 'none' ? 40 : undefined;
};

export const FirmwareInstallation = ({
  cachedDevice,
  standaloneFwUpdate,
  customFirmware,
  onSuccess,
}: Props) => {
  const { status: realStatus, shownStatus: status, ...firmware } = useFirmware();
  // Until its restart, a new device is still known as one without firmware, and the next step can't use it.
  const isStillEmpty = useDevice().device?.firmware === 'none';
  // Taken from the real status, so the reconnect text appears even where the shown status differs
  // from it.
  const needsCable = realStatus === 'unplug' || realStatus === 'reconnect-in-normal';
  const prompt = needsCable && status !== 'done' && (
    <ReconnectDevicePrompt expectedDevice={cachedDevice} requestedMode="normal" />
  );
  if (prompt && standaloneFwUpdate) return prompt;

  const isAsking = status === 'waiting-for-confirmation';
  const isPartial = status === 'partially-done';
  // For a device that already had firmware, 'started' draws no bar yet. One without firmware gets
  // it at once.
  const hasProgress = !isAsking && (status !== 'started' || cachedDevice?.firmware === 'none');
  // The progress bar never moves back, so its key changes with subsequentInstalling: that mounts a
  // new bar, which counts from 0 again.
  return (
    <>
      <OnboardingStepBox
        image="FIRMWARE"
        heading={<Translation id={isPartial ? 'TR_FIRMWARE_PARTIALLY_UPDATED' : 'TR_INSTALL_FIRMWARE'} />}
        description={
          needsCable && (
            <>
              <Translation id="TR_FIRMWARE_RECONNECT_TO_START" />{' '}
              <ReconnectInstruction requestedMode="normal" device={cachedDevice} />
            </>
          )
        }
        confirmOnDevice={isAsking && getModelNumber(cachedDevice)}
        nested={standaloneFwUpdate}
        data-test={`@firmware/${realStatus}`}
        innerActions={realStatus === 'wait-for-reboot' && firmware.isWebUSB && <WebUsbButton icon="SEARCH" />}
        outerActions={
          (status === 'done' || isPartial) && (
            <ButtonCta
              isDisabled={isStillEmpty && !standaloneFwUpdate}
              data-test="@firmware/continue-button"
              onClick={() => (isPartial ? firmware.resetReducer() : onSuccess())}
            >
              <Translation id={standaloneFwUpdate && !isPartial ? 'TR_CLOSE' : 'TR_CONTINUE'} />
            </ButtonCta>
          )
        }
      >
        <FirmwareOffer device={cachedDevice} customFirmware={customFirmware} />
        {hasProgress && (
          <FirmwareProgressBar
            key={String(firmware.subsequentInstalling)}
            label={<Translation id={LABELS[status] ?? 'TR_FIRMWARE_STATUS_INSTALLATION_COMPLETED'} />}
            current={firmware.installingProgress ?? 0}
            fakeProgressDuration={getDuration(cachedDevice)}
          />
        )}
      </OnboardingStepBox>
      {prompt && <FirmwareDialog>{prompt}</FirmwareDialog>}
    </>
  );
};
