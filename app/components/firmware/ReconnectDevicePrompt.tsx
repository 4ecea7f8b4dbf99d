/*
 * Guides the user through bringing a device into its bootloader or back to normal mode.
 * useRebootRequest watches the connected device and yields a phase and a method, and these choose
 * picture, heading, text and button. The expected device supplies model, label and instructions,
 * because the connected one is away for part of the time. A PIN request takes the place of all
 * this until it is settled.
 */
import { H2 } from '@orvel/components';
import { type MessageId, Translation } from '@orvel/content';
import { useDevice } from '../../hooks/useDevice.ts';
import { useFirmware } from '../../hooks/useFirmware.ts';
import { useSelector } from '../../hooks/useSelector.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { isPinRequested } from '../../utils/device/deviceRequests.ts';
import { getModelNumber } from '../../utils/device/deviceTraits.ts';
import { Image } from '../common/Image.tsx';
import { DeviceConfirmImage } from '../device/DeviceConfirmImage.tsx';
import { WebUsbButton } from '../device/WebUsbButton.tsx';
import { InstallButton } from '../setup/buttons.tsx';
import { EnterPin } from '../setup/EnterPin.tsx';
import { NumberedSteps } from '../setup/NumberedSteps.tsx';
import { OnboardingStepBox } from '../setup/OnboardingStepBox.tsx';
import styles from './ReconnectDevicePrompt.module.css';
import { type RequestedMode, useRebootRequest } from './useRebootRequest.ts';

interface Props {
  expectedDevice?: AppDevice;
  requestedMode: RequestedMode;
  onSuccess?(): void;
}

/**
 * Has no entry for 'wait-for-confirm', since that phase is drawn by DeviceConfirmImage instead.
 */
const PICTURES = {
  initial: 'DISCONNECT_DEVICE',
  disconnected: 'DEVICE_BOOTLOADER',
  done: 'DEVICE_READY',
} as const;

/**
 * The automatic method matters only on the way into the bootloader, as useRebootRequest never
 * picks it for normal mode.
 */
const getHeading = (requestedMode: RequestedMode, isDone: boolean, isAutomatic: boolean): MessageId => {
  if (requestedMode === 'normal') return isDone ? 'TR_RECONNECT_IN_NORMAL_SUCCESS' : 'TR_RECONNECT_IN_NORMAL';
  if (isDone) return 'TR_RECONNECT_IN_BOOTLOADER_SUCCESS';
  return isAutomatic ? 'TR_REBOOT_INTO_BOOTLOADER' : 'TR_RECONNECT_IN_BOOTLOADER';
};

/**
 * Also used by FirmwareInstallation for its description, so both places give the same instruction.
 */
export const ReconnectInstruction = ({
  requestedMode,
  device,
}: {
  requestedMode: RequestedMode;
  device?: AppDevice;
}) => {
  const features = device?.features;
  if (requestedMode === 'normal')
    return <Translation id={`FIRMWARE_CONNECT_IN_NORMAL_MODEL_${getModelNumber(device)}`} />;
  // Missing features end up here too, which lets the next line read minor_version without a check.
  if (features?.major_version !== 1) return <Translation id="TR_SWIPE_YOUR_FINGERS" />;
  // Major version 1 splits at minor version 8: 1.7 asks for both buttons, 1.8 for the left one.
  return <Translation id={features.minor_version < 8 ? 'TR_HOLD_BOTH_BUTTONS' : 'TR_HOLD_LEFT_BUTTON'} />;
};

/** Leads the user and the device into the bootloader, or out of it. Stands in a dialog. */
export const ReconnectDevicePrompt = ({ expectedDevice, requestedMode, onSuccess }: Props) => {
  const { device } = useDevice();
  const { isWebUSB } = useFirmware();
  const showPinMatrix = useSelector(isPinRequested);
  // Gets the live device rather than the expected one, as the phase depends on what is connected
  // now.
  const { rebootPhase: phase, rebootMethod } = useRebootRequest(device, requestedMode);
  const model = getModelNumber(expectedDevice);
  const isDone = phase === 'done';
  const isAutomatic = rebootMethod === 'automatic';

  if (showPinMatrix && device) return <EnterPin device={device} nested />;
  // In 'wait-for-confirm' a device is connected, which is why device! holds there. On the way to
  // normal mode, a disconnected device keeps the 'initial' picture, because the one for
  // 'disconnected' shows the bootloader. Of the two manual steps one is always resting: the first
  // while the device is away, the second until then. The install button needs onSuccess, so
  // without it the finished prompt has no button.
  return (
    <OnboardingStepBox
      nested
      data-test="@firmware/reconnect-device"
      innerActions={
        isDone
          ? onSuccess && <InstallButton onClick={() => onSuccess()} />
          : phase === 'disconnected' && isWebUSB && <WebUsbButton />
      }
    >
      {phase === 'wait-for-confirm' ? (
        <DeviceConfirmImage device={expectedDevice ?? device!} height={180} />
      ) : (
        <Image
          image={`${PICTURES[phase === 'disconnected' && requestedMode === 'normal' ? 'initial' : phase]}_${model}`}
          width={240}
          height={180}
        />
      )}
      <H2 className={styles.heading}>
        <Translation id={getHeading(requestedMode, isDone, isAutomatic)} />
      </H2>
      {!isDone &&
        (isAutomatic ? (
          <Translation id="TR_CONFIRM_ACTION_ON_YOUR" values={{ deviceLabel: expectedDevice?.label }} />
        ) : (
          <div className={styles.steps}>
            <NumberedSteps
              steps={[
                {
                  title: <Translation id="TR_DISCONNECT_YOUR_DEVICE" />,
                  isResting: phase === 'disconnected',
                },
                {
                  title: <ReconnectInstruction requestedMode={requestedMode} device={expectedDevice} />,
                  isResting: phase !== 'disconnected',
                },
              ]}
            />
          </div>
        ))}
    </OnboardingStepBox>
  );
};
