/*
 * Closes the connection to a coin's backend.
 */
import { findBackend } from '../../../backend/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { BackendMethod, COIN, type CoinParams } from './BackendMethod.ts';

export class BlockchainDisconnect extends BackendMethod<CoinParams, { disconnected: true }> {
  constructor(message: CallMessage<CoinParams>) {
    super(message, [COIN]);
  }

  async run() {
    // Looks for an existing backend and starts none; without one the call still succeeds, so it
    // can be repeated.
    findBackend(this.coinInfo.name)?.disconnect();
    return { disconnected: true as const };
  }
}
