import { BlockchainDisconnect } from './BlockchainDisconnect.ts';
import { BlockchainEstimateFee } from './BlockchainEstimateFee.ts';
import { BlockchainGetAccountBalanceHistory } from './BlockchainGetAccountBalanceHistory.ts';
import { BlockchainGetCurrentFiatRates } from './BlockchainGetCurrentFiatRates.ts';
import { BlockchainGetFiatRatesForTimestamps } from './BlockchainGetFiatRatesForTimestamps.ts';
import { BlockchainGetTransactions } from './BlockchainGetTransactions.ts';
import { BlockchainSetCustomBackend } from './BlockchainSetCustomBackend.ts';
import { BlockchainSubscribe } from './BlockchainSubscribe.ts';
import { BlockchainSubscribeFiatRates } from './BlockchainSubscribeFiatRates.ts';
import { BlockchainUnsubscribe } from './BlockchainUnsubscribe.ts';
import { BlockchainUnsubscribeFiatRates } from './BlockchainUnsubscribeFiatRates.ts';
import { PushTransaction } from './PushTransaction.ts';

/** The methods that ask backends, by the names that hosts use. */
export const blockchainMethods = {
  blockchainDisconnect: BlockchainDisconnect,
  blockchainEstimateFee: BlockchainEstimateFee,
  blockchainGetAccountBalanceHistory: BlockchainGetAccountBalanceHistory,
  blockchainGetCurrentFiatRates: BlockchainGetCurrentFiatRates,
  blockchainGetFiatRatesForTimestamps: BlockchainGetFiatRatesForTimestamps,
  blockchainGetTransactions: BlockchainGetTransactions,
  blockchainSetCustomBackend: BlockchainSetCustomBackend,
  blockchainSubscribe: BlockchainSubscribe,
  blockchainSubscribeFiatRates: BlockchainSubscribeFiatRates,
  blockchainUnsubscribe: BlockchainUnsubscribe,
  blockchainUnsubscribeFiatRates: BlockchainUnsubscribeFiatRates,
  pushTransaction: PushTransaction,
};
