export type { AnyCoinInfo, BitcoinCoinInfo, EthereumCoinInfo, MiscCoinInfo } from './CoinInfo.ts';
export * as CoinInfo from './CoinInfo.ts';
export { ConnectSettings } from './ConnectSettings.ts';
export { type ConnectConfig, DataManager } from './DataManager.ts';
export * as FirmwareInfo from './FirmwareInfo.ts';
export * as TransportInfo from './TransportInfo.ts';
export * as UdevInfo from './UdevInfo.ts';
