/*
 * Merges the firmware state, values derived from it, the transport and the open modal, and the
 * bound actions into one record. The derived values are computed inside the selector, so its
 * shallow comparison covers them. Actions are spread last and would replace a state field of the
 * same name.
 */
import { resetReducer, setFirmwareStatus, toggleHasSeed } from '../actions/firmware/firmwareActions.ts';
import { firmwareCustom, firmwareUpdate } from '../actions/firmware/installFirmware.ts';
import { getDeviceWindowType } from '../utils/device/deviceRequests.ts';
import { isWebUsb } from '../utils/device/isWebUsb.ts';
import { getShownStatus } from '../utils/firmware/firmwareStatus.ts';
import { useActions } from './useActions.ts';
import { useSelector } from './useSelector.ts';

export const useFirmware = () => ({
  ...useSelector(({ firmware, orvel, modal }) => ({
    ...firmware,
    shownStatus: getShownStatus(firmware),
    isWebUSB: isWebUsb(orvel.transport),
    showFingerprintCheck: getDeviceWindowType(modal) === 'ButtonRequest_FirmwareCheck',
  })),
  ...useActions({
    toggleHasSeed,
    setStatus: setFirmwareStatus,
    firmwareUpdate,
    firmwareCustom,
    resetReducer,
  }),
});
