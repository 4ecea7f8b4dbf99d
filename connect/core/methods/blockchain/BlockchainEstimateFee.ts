import type { FeeEstimate, FeeRequest } from '@orvel/backends';
import type { CallMessage } from '../../../message/index.ts';
import { type FeeLevel, Fees } from '../../../utils/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';
import { BackendMethod, COIN, type CoinParams } from './BackendMethod.ts';

interface Params extends CoinParams {
  request?: FeeRequest & {
    /** "smart": the coin's named levels with the backend's estimates; any other text: with its usual fees. */
    feeLevels?: string;
  };
}

export interface FeeInfo {
  /** Minutes between blocks; -1 when unknown. */
  blockTime: number;
  minFee: number;
  maxFee: number;
  dustLimit?: number;
  levels: FeeLevel[] | FeeEstimate[];
  /** Estimates were asked for, and the backend has told none: these are the coin's usual fees. */
  isFallback?: true;
}

/** Its usual fee is right at any time, while estimates for it are far too high. */
const WITHOUT_ESTIMATES = 'DOGE';

export class BlockchainEstimateFee extends BackendMethod<Params, FeeInfo> {
  constructor(message: CallMessage<Params>) {
    super(message, [COIN, { name: 'request', type: 'object' }]);
  }

  protected override checkParams(): void {
    const { request } = this.params;
    if (!request) return;
    validateParams(request, [
      { name: 'blocks', type: 'array' },
      { name: 'specific', type: 'object' },
      { name: 'feeLevels', type: 'string' },
    ]);
    if (!request.specific) return;
    validateParams(request.specific, [
      { name: 'conservative', type: 'boolean' },
      { name: 'data', type: 'string' },
      { name: 'from', type: 'string' },
      { name: 'to', type: 'string' },
      { name: 'txsize', type: 'number' },
    ]);
  }

  async run() {
    const { blocktime, minFee, maxFee } = this.coinInfo;
    const dustLimit = this.coinInfo.type === 'bitcoin' ? { dustLimit: this.coinInfo.dustLimit } : {};
    return { blockTime: blocktime, minFee, maxFee, ...dustLimit, ...(await this.#getLevels()) };
  }

  async #getLevels(): Promise<Pick<FeeInfo, 'levels' | 'isFallback'>> {
    const { request = {} } = this.params;
    if (!request.feeLevels) return { levels: await (await this.getBackend()).estimateFee(request) };
    const fees = new Fees(this.coinInfo);
    if (request.feeLevels !== 'smart' || this.coinInfo.shortcut === WITHOUT_ESTIMATES) {
      return { levels: fees.levels };
    }
    const levels = await fees.load((await this.getBackend()) as Parameters<typeof fees.load>[0]);
    return fees.isEstimated ? { levels } : { levels, isFallback: true };
  }
}
