export { type StartedChain, startChain } from './chain/startChain.ts';
export { useWebWorkers } from './chain/useWebWorkers.ts';
export { type StartedDaemon, startDaemon } from './device/startDaemon.ts';
export { type DeviceOptions, type StartedDevice, startDevice } from './device/startDevice.ts';
