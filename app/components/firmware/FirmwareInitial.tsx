/*
 * Leads the user from the offer of new firmware to the point where the installation can start. The
 * status from useFirmware drives it: at first the offer shows, and while it waits for the
 * bootloader, a prompt to reconnect shows. That prompt calls onInstall when it succeeds. Without a
 * usable device a connection prompt takes over.
 */
import { type MessageId, Translation } from '@orvel/content';
import { useDevice } from '../../hooks/useDevice.ts';
import { useFirmware } from '../../hooks/useFirmware.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { getOfferedRelease } from '../../utils/firmware/getOfferedRelease.ts';
import { ButtonSkip, InstallButton } from '../setup/buttons.tsx';
import { ConnectDevicePromptManager } from '../setup/ConnectDevicePromptManager.tsx';
import { OnboardingStepBox } from '../setup/OnboardingStepBox.tsx';
import { FirmwareDialog } from './FirmwareDialog.tsx';
import { FirmwareOffer } from './FirmwareOffer.tsx';
import { ReconnectDevicePrompt } from './ReconnectDevicePrompt.tsx';
import { isReadyForUpdate } from './useCachedDevice.ts';

interface Props {
  /**
   * Used just while waiting for the bootloader, when the device is being reconnected and the
   * selected one can't be relied on.
   */
  cachedDevice?: AppDevice;
  onInstall(): void;
  /** Outside of the onboarding: the device may hold a wallet. */
  standaloneFwUpdate?: boolean;
  onSkip?(): void;
}

/**
 * The order matters: missing and required firmware come first, in both flows. After them, the
 * onboarding has one text, so 'valid' gives TR_ONBOARDING_NEW_FW_DESCRIPTION there but the
 * reinstall text in a standalone update.
 */
const getFirmwareDescriptionId = ({ firmware }: AppDevice, standalone: boolean): MessageId => {
  if (firmware === 'none') return standalone ? 'TR_NO_FIRMWARE_ANY_MORE' : 'TR_FIRMWARE_SUBHEADING';
  if (firmware === 'required') return 'TR_FIRMWARE_UPDATE_REQUIRED_EXPLAINED';
  if (!standalone) return 'TR_ONBOARDING_NEW_FW_DESCRIPTION';
  return firmware === 'valid' ? 'TR_FIRMWARE_REINSTALL_FW_DESCRIPTION' : 'TR_FIRMWARE_NEW_FW_DESCRIPTION';
};

const NoUpdate = ({ device }: { device: AppDevice }) => {
  const isNewest = device.firmware === 'valid';
  return (
    <OnboardingStepBox
      nested
      image="FIRMWARE"
      heading={<Translation id={isNewest ? 'TR_FIRMWARE_IS_UP_TO_DATE' : 'TR_FIRMWARE_NO_UPDATE'} />}
      description={
        <Translation id={isNewest ? 'FIRMWARE_UPDATE_SUCCESS_DESC' : 'TR_FIRMWARE_NO_UPDATE_DESCRIPTION'} />
      }
    />
  );
};

/** Offers the update, and then asks for the bootloader. */
export const FirmwareInitial = ({ cachedDevice, onInstall, standaloneFwUpdate = false, onSkip }: Props) => {
  const { device: selected } = useDevice();
  const { status, setStatus } = useFirmware();
  const isWaiting = status === 'waiting-for-bootloader';
  const device = isWaiting ? cachedDevice : selected;
  if (!device || !isReadyForUpdate(device)) return <ConnectDevicePromptManager device={device} />;

  const prompt = isWaiting && (
    <ReconnectDevicePrompt expectedDevice={device} requestedMode="bootloader" onSuccess={onInstall} />
  );
  // A standalone update shows the prompt in place of the offer. In the onboarding it goes further
  // down and lies in a dialog over the offer; cancelling sets the status back to 'initial'.
  if (prompt && standaloneFwUpdate) return prompt;

  const hasNone = device.firmware === 'none';
  // A device without firmware is let through even when no release is found, so it isn't told that
  // there is no update.
  if (!hasNone && !getOfferedRelease(device)) return <NoUpdate device={device} />;

  // Without firmware there is no need to ask for the bootloader, so the installation starts at
  // once. Otherwise a standalone update goes to 'check-seed' first, as the device may hold a
  // wallet, and the onboarding goes straight to the wait.
  const begin = () =>
    hasNone ? onInstall() : setStatus(standaloneFwUpdate ? 'check-seed' : 'waiting-for-bootloader');
  // Skipping takes an onSkip and firmware that the device can go on with: neither 'none' nor
  // 'required'.
  return (
    <>
      <OnboardingStepBox
        image="FIRMWARE"
        heading={<Translation id="TR_INSTALL_FIRMWARE" />}
        description={<Translation id={getFirmwareDescriptionId(device, standaloneFwUpdate)} />}
        nested={standaloneFwUpdate}
        innerActions={<InstallButton data-test="@firmware/get-ready-button" onClick={begin} />}
        outerActions={
          onSkip &&
          !hasNone &&
          device.firmware !== 'required' && (
            <ButtonSkip onClick={onSkip}>
              <Translation id="TR_SKIP_UPDATE" />
            </ButtonSkip>
          )
        }
      >
        <FirmwareOffer device={device} />
      </OnboardingStepBox>
      {prompt && <FirmwareDialog onCancel={() => setStatus('initial')}>{prompt}</FirmwareDialog>}
    </>
  );
};
