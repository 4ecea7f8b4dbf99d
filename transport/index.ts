export { BridgeTransport as BridgeV2 } from './bridge/BridgeTransport.ts';
export type { AcquireInput, DeviceDescriptor, DeviceTransport } from './DeviceTransport.ts';
export { FallbackTransport as Fallback } from './Fallback.ts';
export * as protobuf from './lowlevel/protobuf/index.ts';
export * as protocol from './lowlevel/protocol/index.ts';
export type { MessageObject } from './MessageObject.ts';
