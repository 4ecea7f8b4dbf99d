import { findBackend, isBackendSupported, setCustomBackend } from '../../../backend/index.ts';
import type { AnyCoinInfo } from '../../../data/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { BackendMethod, COIN, type CoinParams } from './BackendMethod.ts';

interface Params extends CoinParams {
  /** Absent, or without addresses: the coin has its own servers again. */
  veskar?: AnyCoinInfo['veskar'];
}

export class BlockchainSetCustomBackend extends BackendMethod<Params, true> {
  constructor(message: CallMessage<Params>) {
    super(message, [COIN, { name: 'veskar', type: 'object' }]);
    setCustomBackend(this.coinInfo, this.params.veskar);
  }

  /** A coin without servers of its own may get some. */
  protected override checkBackend(): void {}

  async run() {
    const backend = findBackend(this.coinInfo.name);
    if (!backend) return true as const;
    backend.disconnect();
    if (this.#hasServers()) await this.getBackend();
    return true as const;
  }

  #hasServers(): boolean {
    try {
      isBackendSupported(this.coinInfo);
      return true;
    } catch {
      return false;
    }
  }
}
