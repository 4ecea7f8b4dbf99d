/*
 * Fetches the balance history of one account, given by its descriptor, from the coin's backend.
 * The time limits and the grouping are optional.
 */
import type { BalanceHistoryEntry, BalanceHistoryRequest } from '@orvel/backends';
import type { CallMessage } from '../../../message/index.ts';
import { BackendMethod, COIN, type CoinParams } from './BackendMethod.ts';

type Params = CoinParams & BalanceHistoryRequest;

export class BlockchainGetAccountBalanceHistory extends BackendMethod<Params, BalanceHistoryEntry[]> {
  constructor(message: CallMessage<Params>) {
    super(message, [
      COIN,
      { name: 'descriptor', type: 'string', obligatory: true },
      { name: 'from', type: 'number' },
      { name: 'to', type: 'number' },
      { name: 'groupBy', type: 'number' },
    ]);
  }

  async run() {
    // Picks the fields by name, so that the coin and any other field of the payload stay out of
    // the request.
    const { descriptor, from, to, groupBy } = this.params;
    const backend = await this.getBackend();
    return backend.getAccountBalanceHistory({ descriptor, from, to, groupBy });
  }
}
