import { createClient } from './client/createClient.ts';
import { openPage } from './client/openPage.ts';

/** The way to the devices and the backends for the application's page. */
export const BrenikConnect = createClient(openPage);

export type {
  BrenikConnectClient,
  ClientSettings,
  MethodCall,
  MethodParams,
  MethodResult,
} from './client/createClient.ts';
export * from './constants/index.ts';
export type { AnyCoinInfo, BitcoinCoinInfo, EthereumCoinInfo, MiscCoinInfo } from './data/index.ts';
export type { DeviceMessageObject, Features, TransportSummary } from './device/index.ts';
export type {
  CommonParams,
  CoreEventMessage,
  MethodName,
  Response,
  Success,
  Unsuccessful,
} from './message/index.ts';
