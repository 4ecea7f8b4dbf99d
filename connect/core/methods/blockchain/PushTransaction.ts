/*
 * Sends a signed transaction to the network through the coin's backend and returns its id.
 */
import { ERRORS } from '../../../constants/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { BackendMethod, COIN, type CoinParams } from './BackendMethod.ts';

interface PushTransactionParams extends CoinParams {
  /** The signed transaction in hexadecimal. */
  tx: string;
}

export class PushTransaction extends BackendMethod<PushTransactionParams, { txid: string }> {
  constructor(message: CallMessage<PushTransactionParams>) {
    super(message, [{ name: 'tx', type: 'string', obligatory: true }, COIN]);
    // Needs coinInfo, so it follows super. Only coins of the bitcoin type are held to this: "beex"
    // fails there for its x, while other coins leave the check to their backend.
    if (this.coinInfo.type === 'bitcoin' && !/^[0-9a-f]*$/i.test(this.params.tx)) {
      throw ERRORS.invalidParameter('Transaction must be hexadecimal');
    }
  }

  async run() {
    const backend = await this.getBackend();
    return { txid: await backend.pushTransaction(this.params.tx) };
  }
}
