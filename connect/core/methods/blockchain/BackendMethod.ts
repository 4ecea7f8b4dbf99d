/*
 * Base of the calls that a coin's backend answers. The constructor checks the parameters, finds
 * the coin and makes sure that it has a backend, so run can use params and coinInfo as they are.
 * Connecting waits until a subclass calls getBackend.
 */
import { type Blockchain, initBlockchain, isBackendSupported } from '../../../backend/index.ts';
import { ERRORS } from '../../../constants/index.ts';
import { type AnyCoinInfo, CoinInfo } from '../../../data/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { validateParams } from '../../../utils/validateParams.ts';
import { AbstractMethod } from '../../AbstractMethod.ts';

export interface CoinParams {
  /** Name, shortcut or label. */
  coin: string;
}

type Rules = Parameters<typeof validateParams>[1];

/** A method that asks a coin's backend and no device. */
export abstract class BackendMethod<Params extends CoinParams, Result> extends AbstractMethod<
  Params,
  Result
> {
  protected readonly params: Params;
  protected readonly coinInfo: AnyCoinInfo;

  constructor(message: CallMessage<Params>, rules: Rules) {
    super(message);
    this.useDevice = false;
    this.useUi = false;
    this.params = message.payload;
    validateParams(this.params, rules);
    // Overrides run here, inside the constructor: coinInfo is not set yet, and neither are fields
    // that a subclass declares.
    this.checkParams();
    const coinInfo = CoinInfo.getCoinInfo(this.params.coin);
    if (!coinInfo) throw ERRORS.TypedError('Method_UnknownCoin');
    this.coinInfo = coinInfo;
    this.checkBackend();
  }

  /** What the rules can't say of the parameters. */
  protected checkParams(): void {}

  /**
   * Throws for a coin without servers. It runs even for calls that would never connect, unless a
   * subclass overrides it.
   */
  protected checkBackend(): void {
    isBackendSupported(this.coinInfo);
  }

  protected getBackend(): Promise<Blockchain> {
    return initBlockchain(this.coinInfo, this.postMessage);
  }
}

export const COIN: Rules[number] = { name: 'coin', type: 'string', obligatory: true };
