/*
 * Fetches Ripple addresses: `readPath` turns the caller's items into requests, and `fetch` passes
 * the path and display flag of one request to the device and returns its message, with no network
 * to choose as the path alone selects the address.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { getFirmwareRange } from '../../../utils/validateParams.ts';
import { AddressMethod, type AddressParams, type AddressRequest } from '../../AddressMethod.ts';
import { readPath } from '../../readPath.ts';

export class RippleGetAddress extends AddressMethod {
  constructor(message: CallMessage<AddressParams>) {
    super(message, readPath);
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('Ripple'), this.firmwareRange);
    this.info = this.describe('Ripple');
  }

  protected async fetch({ address_n, show_display }: AddressRequest) {
    const commands = this.device.getCommands();
    const request = { address_n, show_display };
    return (await commands.typedCall('RippleGetAddress', 'RippleAddress', request)).message;
  }
}
