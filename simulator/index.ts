export type { Transfer } from './chain/chain.ts';
export { CONTRACTS, TOKENS } from './chain/ethereum/contracts.ts';
export { type StartedChain, startChain } from './chain/startChain.ts';
export { useWebWorkers } from './chain/useWebWorkers.ts';
export { createUsb } from './device/createUsb.ts';
export { type StartedDaemon, startDaemon } from './device/startDaemon.ts';
export { type DeviceOptions, type StartedDevice, startDevice } from './device/startDevice.ts';
export type { PartnerControl, PartnerOrder } from './services/partner/controlPartner.ts';
export type { Manners as PartnerManners } from './services/partner/manners.ts';
export { PRICED_COINS } from './services/prices.ts';
export { SERVICE_HOSTS } from './services/SERVICES.ts';
export { spoil } from './spoil.ts';
export { RECEIVERS, SCENE_ACCOUNTS, SCENE_SEED } from './world/accounts.ts';
export type { SceneName } from './world/scenes.ts';
export {
  localBackends,
  type StartedServices,
  type StartedWorld,
  startWorld,
  WORLD_PORTS,
  type WorldOptions,
} from './world/startWorld.ts';
