/*
 * Asks the coin's backend for the fiat rates at given moments.
 */
import type { FiatTicker } from '@orvel/backends';
import type { CallMessage } from '../../../message/index.ts';
import { BackendMethod, COIN, type CoinParams } from './BackendMethod.ts';

interface Params extends CoinParams {
  /** In seconds. */
  timestamps: number[];
}

export class BlockchainGetFiatRatesForTimestamps extends BackendMethod<Params, { tickers: FiatTicker[] }> {
  constructor(message: CallMessage<Params>) {
    super(message, [{ name: 'timestamps', type: 'array', obligatory: true }, COIN]);
  }

  /**
   * The answer keeps its wrapper: for the timestamps 1 and 2 it is an object whose tickers have ts
   * 1 and 2.
   */
  async run() {
    const backend = await this.getBackend();
    return backend.getFiatRatesForTimestamps({ timestamps: this.params.timestamps });
  }
}
