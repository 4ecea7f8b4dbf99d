/*
 * Subscribes to fiat rates at the coin's backend, for one currency or for all. The backend's
 * answer, which tells whether the subscription stands, is returned as it is.
 */
import type { CallMessage } from '../../../message/index.ts';
import { BackendMethod, COIN, type CoinParams } from './BackendMethod.ts';

interface Params extends CoinParams {
  /** All currencies when absent. */
  currency?: string;
}

export class BlockchainSubscribeFiatRates extends BackendMethod<Params, { subscribed: boolean }> {
  constructor(message: CallMessage<Params>) {
    super(message, [{ name: 'currency', type: 'string' }, COIN]);
  }

  async run() {
    const backend = await this.getBackend();
    return backend.subscribeFiatRates(this.params.currency);
  }
}
