/*
 * Ends the subscription to fiat rates at the coin's backend. It takes no currency, and success
 * reads as subscribed: false.
 */
import type { CallMessage } from '../../../message/index.ts';
import { BackendMethod, COIN, type CoinParams } from './BackendMethod.ts';

export class BlockchainUnsubscribeFiatRates extends BackendMethod<CoinParams, { subscribed: boolean }> {
  constructor(message: CallMessage<CoinParams>) {
    super(message, [COIN]);
  }

  async run() {
    const backend = await this.getBackend();
    return backend.unsubscribeFiatRates();
  }
}
