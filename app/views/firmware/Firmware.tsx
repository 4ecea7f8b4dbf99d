/*
 * Fills in `FirmwareFlow` for released firmware. Installing from the start screen and retrying
 * after a failure run the same `firmwareUpdate` action, while the steps in between belong to the
 * flow.
 */
import { firmwareUpdate } from '../../actions/firmware/installFirmware.ts';
import { FirmwareInitial } from '../../components/firmware/FirmwareInitial.tsx';
import type { ForegroundAppProps } from '../../components/Screens.ts';
import { useActions } from '../../hooks/useActions.ts';
import { FirmwareFlow } from './FirmwareFlow.tsx';

export const Firmware = ({ modal }: ForegroundAppProps) => {
  const actions = useActions({ firmwareUpdate });
  return (
    <FirmwareFlow
      modal={modal}
      onRetry={actions.firmwareUpdate}
      renderStart={(cachedDevice) => (
        <FirmwareInitial cachedDevice={cachedDevice} standaloneFwUpdate onInstall={actions.firmwareUpdate} />
      )}
    />
  );
};
