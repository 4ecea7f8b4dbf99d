/*
 * Gets a Binance address from the device. The base class reads the parameters with readPath, and
 * fetch sends one request for an address.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { getFirmwareRange } from '../../../utils/validateParams.ts';
import { AddressMethod, type AddressParams, type AddressRequest } from '../../AddressMethod.ts';
import { readPath } from '../../readPath.ts';

export class BinanceGetAddress extends AddressMethod {
  constructor(message: CallMessage<AddressParams>) {
    super(message, readPath);
    // Starts from the range that the base class has set, so it has to come after super.
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('BNB'), this.firmwareRange);
    this.info = this.describe('Binance');
  }

  protected async fetch({ address_n, show_display }: AddressRequest) {
    const commands = this.device.getCommands();
    // Passes on these two fields alone, whatever else the request holds.
    const request = { address_n, show_display };
    return (await commands.typedCall('BinanceGetAddress', 'BinanceAddress', request)).message;
  }
}
