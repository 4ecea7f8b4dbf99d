import { AccountsMethod } from './AccountsMethod.ts';

/** From now on the host hears of new blocks, and of transactions of the accounts. */
export class BlockchainSubscribe extends AccountsMethod {
  async run() {
    const backend = await this.getBackend();
    return backend.subscribe(this.params.accounts);
  }
}
