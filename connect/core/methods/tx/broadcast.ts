import { initBlockchain, isBackendSupported } from '../../../backend/index.ts';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import type { AbstractMethod } from '../../AbstractMethod.ts';
import type { SignedTransaction } from './types.ts';

export const broadcast = async (
  { postMessage }: Pick<AbstractMethod, 'postMessage'>,
  coinInfo: BitcoinCoinInfo,
  signed: SignedTransaction,
): Promise<SignedTransaction> => {
  isBackendSupported(coinInfo);
  const blockchain = await initBlockchain(coinInfo, postMessage);
  return { ...signed, txid: await blockchain.pushTransaction(signed.serializedTx) };
};
