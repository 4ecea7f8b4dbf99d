/*
 * Looks up a coin by the text that the host gives and returns what is known of it, with neither a
 * device nor UI. The lookup is done in the constructor, so an unknown coin fails before run, which
 * only hands over the stored result.
 */
import { ERRORS } from '../../constants/index.ts';
import { type AnyCoinInfo, CoinInfo } from '../../data/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';

export interface GetCoinInfoParams {
  /** Name, shortcut or label. */
  coin: string;
}

export class GetCoinInfo extends AbstractMethod<GetCoinInfoParams, AnyCoinInfo> {
  private readonly coinInfo: AnyCoinInfo;

  constructor(message: CallMessage<GetCoinInfoParams>) {
    super(message);
    this.useDevice = false;
    this.useUi = false;

    const { payload } = message;
    validateParams(payload, [{ name: 'coin', type: 'string', obligatory: true }]);
    const coinInfo = CoinInfo.getCoinInfo(payload.coin);
    if (!coinInfo) throw ERRORS.TypedError('Method_UnknownCoin');
    this.coinInfo = coinInfo;
  }

  async run() {
    return this.coinInfo;
  }
}
