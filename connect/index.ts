import { createClient } from './client/createClient.ts';
import { openPage } from './client/openPage.ts';

/** The way to the devices and the backends for the application's page. */
export const BrenikConnect = createClient(openPage);

export type {
  AccountAddress,
  AccountAddresses,
  AccountTransaction,
  TokenInfo,
  TokenTransfer,
  TransactionTarget,
  Utxo,
} from '@orvel/backends';
export { describeIndexedTransaction, describeLedgerTransaction } from '@orvel/backends/transactions';
export { USB_FILTERS } from '@orvel/transport';
export type {
  BrenikConnectClient,
  ClientSettings,
  MethodCall,
  MethodParams,
  MethodResult,
} from './client/createClient.ts';
export * from './constants/index.ts';
export type { FeeInfo } from './core/methods/blockchain/BlockchainEstimateFee.ts';
export type { PrecomposedTransaction } from './core/methods/ComposeTransaction.ts';
export type { AccountInfo } from './core/methods/GetAccountInfo.ts';
export type {
  RequestedOutput,
  SignedTransaction,
  TxInputType,
  TxOutputType,
} from './core/methods/tx/index.ts';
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
export { METHOD_NAMES } from './message/index.ts';
export type { FeeLevel } from './utils/index.ts';
