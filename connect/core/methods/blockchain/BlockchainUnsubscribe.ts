import { AccountsMethod } from './AccountsMethod.ts';

/** Without accounts, the host hears of nothing any more. */
export class BlockchainUnsubscribe extends AccountsMethod {
  async run() {
    const backend = await this.getBackend();
    return backend.unsubscribe(this.params.accounts);
  }
}
