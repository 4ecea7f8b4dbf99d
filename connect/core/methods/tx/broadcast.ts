import { initBlockchain, isBackendSupported } from '../../../backend/index.ts';
import type { BitcoinCoinInfo } from '../../../data/index.ts';
import type { AbstractMethod } from '../../AbstractMethod.ts';
import type { SignedTransaction } from './types.ts';

export const broadcast = async (
  { postMessage }: Pick<AbstractMethod, 'postMessage'>,
  coinInfo: BitcoinCoinInfo,
  signed: SignedTransaction,
): Promise<SignedTransaction> => {
  try {
    isBackendSupported(coinInfo);
    const blockchain = await initBlockchain(coinInfo, postMessage);
    return { ...signed, txid: await blockchain.pushTransaction(signed.serializedTx) };
  } catch (cause) {
    // The server may have it all the same: sending this one again is safe, signing another may pay twice.
    const { message, code } = cause as Error & { code?: string };
    throw Object.assign(new Error(message, { cause }), { code, signed });
  }
};
