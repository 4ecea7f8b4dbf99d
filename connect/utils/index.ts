export * as networkUtils from '../env/networkUtils.ts';
export * as promiseUtils from '../env/promiseUtils.ts';
export * as versionUtils from '../env/versionUtils.ts';
export * as storage from '../storage/index.ts';
export * as accountUtils from './accountUtils.ts';
export * as addressUtils from './addressUtils.ts';
export * as browserUtils from './browserUtils.ts';
export * as bufferUtils from './bufferUtils.ts';
export * as debug from './debug.ts';
export type { Deferred } from './deferred.ts';
export * as deferred from './deferred.ts';
export * as deviceFeaturesUtils from './deviceFeaturesUtils.ts';
export * as ethereumUtils from './ethereumUtils.ts';
export { type FeeEstimator, type FeeLevel, Fees } from './Fees.ts';
export * as formatUtils from './formatUtils.ts';
export * as hdnodeUtils from './hdnodeUtils.ts';
export { InteractionTimeout } from './InteractionTimeout.ts';
export * as pathUtils from './pathUtils.ts';
export {
  type FirmwareRange,
  getFirmwareRange,
  type ParamSchemaEntry,
  validateCoinPath,
  validateParams,
} from './validateParams.ts';
export * as windowsUtils from './windowsUtils.ts';
