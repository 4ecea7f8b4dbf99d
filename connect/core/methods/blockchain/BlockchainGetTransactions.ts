/*
 * Fetches transactions by their ids from the coin's backend. Each result names the backend's type
 * beside the transaction, whose shape depends on it.
 */
import type { CallMessage } from '../../../message/index.ts';
import { BackendMethod, COIN, type CoinParams } from './BackendMethod.ts';

interface Params extends CoinParams {
  /** Transaction ids. */
  txs: string[];
}

export class BlockchainGetTransactions extends BackendMethod<Params, { type: string; tx: unknown }[]> {
  constructor(message: CallMessage<Params>) {
    super(message, [{ name: 'txs', type: 'array', obligatory: true }, COIN]);
  }

  async run() {
    const backend = await this.getBackend();
    return backend.getTransactions(this.params.txs);
  }
}
