/*
 * Asks the coin's backend for the current fiat rates, in the given currencies or in all.
 */
import type { FiatTicker } from '@orvel/backends';
import type { CallMessage } from '../../../message/index.ts';
import { BackendMethod, COIN, type CoinParams } from './BackendMethod.ts';

interface Params extends CoinParams {
  /** All that the server knows when absent. */
  currencies?: string[];
}

export class BlockchainGetCurrentFiatRates extends BackendMethod<Params, FiatTicker> {
  constructor(message: CallMessage<Params>) {
    // An empty list is refused; to get all currencies, the field has to be left out.
    super(message, [{ name: 'currencies', type: 'array' }, COIN]);
  }

  async run() {
    const backend = await this.getBackend();
    return backend.getCurrentFiatRates({ currencies: this.params.currencies });
  }
}
