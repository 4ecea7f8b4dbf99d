/*
 * Exports Binance public keys. The base class takes one item or a bundle and reads the paths; this
 * class supplies the question for the user, the device call, and the shape of the result. What
 * fetch returns is the second argument of toResult.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { Messages } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange } from '../../../utils/validateParams.ts';
import { type PublicKeyItem, PublicKeyMethod, type PublicKeyRequest } from '../../PublicKeyMethod.ts';
import type { Bundle } from '../../readBundle.ts';
import { readPath } from '../../readPath.ts';

export interface BinancePublicKey {
  path: number[];
  serializedPath: string;
  publicKey: string;
}

export class BinanceGetPublicKey extends PublicKeyMethod<Messages['BinancePublicKey'], BinancePublicKey> {
  constructor(message: CallMessage<Bundle<PublicKeyItem>>) {
    super(message, true, readPath);
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('BNB'), this.firmwareRange);
    this.info = 'Export Binance public key';
  }

  /**
   * The literal type of the view has to survive, hence "as const".
   */
  protected question() {
    return { view: 'export-address', label: this.describe('Binance') } as const;
  }

  protected async fetch(request: PublicKeyRequest) {
    const commands = this.device.getCommands();
    return (await commands.typedCall('BinanceGetPublicKey', 'BinancePublicKey', request)).message;
  }

  /**
   * The device answers with the key alone, so the path is taken from the request and returned both
   * as numbers and as text.
   */
  protected toResult({ address_n: path }: PublicKeyRequest, { public_key }: Messages['BinancePublicKey']) {
    return { path, serializedPath: pathUtils.getSerializedPath(path), publicKey: public_key };
  }
}
