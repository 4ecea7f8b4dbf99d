export { DescriptorStream, type DeviceDescriptorDiff } from './DescriptorStream.ts';
export { Device, type RunOptions } from './Device.ts';
export {
  type AccountDescriptor,
  type AddressResponse,
  DeviceCommands,
  type HDNodeResponse,
} from './DeviceCommands.ts';
export { DeviceList, type TransportSummary } from './DeviceList.ts';
export type {
  DeviceMessageObject,
  DeviceMode,
  FirmwareReleaseInfo,
  FirmwareStatus,
  PassphraseAnswer,
  TextAnswer,
} from './DeviceState.ts';
export type { Features, MessageInput, MessageName, Messages, Reply } from './messageTypes.ts';
