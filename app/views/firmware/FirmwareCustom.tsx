/*
 * Installs a firmware image that the user picks from a file, by filling in the start screen and
 * the retry of `FirmwareFlow`. The image is kept in this component's state, because the seed check
 * and the wait for the bootloader can lie between choosing and installing it.
 */
import { Translation } from '@orvel/content';
import { useState } from 'react';
import { ReconnectDevicePrompt } from '../../components/firmware/ReconnectDevicePrompt.tsx';
import { isReadyForUpdate } from '../../components/firmware/useCachedDevice.ts';
import type { ForegroundAppProps } from '../../components/Screens.ts';
import { ConnectDevicePromptManager } from '../../components/setup/ConnectDevicePromptManager.tsx';
import { useDevice } from '../../hooks/useDevice.ts';
import { useFirmware } from '../../hooks/useFirmware.ts';
import type { AppDevice } from '../../state/AppDevice.ts';
import { FirmwareFlow } from './FirmwareFlow.tsx';
import { SelectCustomFirmware } from './SelectCustomFirmware.tsx';

export const FirmwareCustom = ({ modal }: ForegroundAppProps) => {
  const { device } = useDevice();
  const firmware = useFirmware();
  const [image, setImage] = useState<ArrayBuffer>();

  // A device without firmware gets the image at once; otherwise the seed check comes first.
  // `bytes` is passed on directly, as `image` still has its old value during this call.
  const choose = (bytes: ArrayBuffer) => {
    setImage(bytes);
    if (device?.firmware === 'none') void firmware.firmwareCustom(bytes);
    else firmware.setStatus('check-seed');
  };

  const renderStart = (cachedDevice?: AppDevice) => {
    if (firmware.status === 'waiting-for-bootloader' && image) {
      return (
        <ReconnectDevicePrompt
          expectedDevice={cachedDevice}
          requestedMode="bootloader"
          onSuccess={() => firmware.firmwareCustom(image)}
        />
      );
    }
    return isReadyForUpdate(device) ? (
      <SelectCustomFirmware device={device} onSuccess={choose} />
    ) : (
      <ConnectDevicePromptManager device={device} />
    );
  };

  // Retry sends the kept image again; with none to send, it starts over at the file choice.
  return (
    <FirmwareFlow
      modal={modal}
      heading={<Translation id="TR_DEVICE_SETTINGS_CUSTOM_FIRMWARE_TITLE" />}
      customFirmware
      onRetry={() => (image ? void firmware.firmwareCustom(image) : firmware.resetReducer())}
      renderStart={renderStart}
    />
  );
};
