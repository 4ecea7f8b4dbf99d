/*
 * Asks the device for the NEM address at each requested path. The constructor turns the caller's
 * items into requests holding a path, a network number and the display flag, and words `info` from
 * them; `fetch` sends one such request and returns the device's message.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import {
  type AddressItem,
  AddressMethod,
  type AddressParams,
  type AddressRequest,
} from '../../AddressMethod.ts';
import { readPath } from '../../readPath.ts';
import { NEM_MAINNET, NETWORKS } from './networks.ts';

export interface NEMAddressItem extends AddressItem {
  /** The first byte of the network's addresses; by default that of the mainnet. */
  network?: number;
}

interface Request extends AddressRequest {
  network: number;
}

const NETWORK_NAMES: Record<number, string> = {
  [NETWORKS.mainnet]: 'Mainnet',
  [NETWORKS.testnet]: 'Testnet',
  [NETWORKS.mijin]: 'Mijin',
};

export class NEMGetAddress extends AddressMethod<NEMAddressItem, Request> {
  constructor(message: CallMessage<AddressParams<NEMAddressItem>>) {
    super(message, (item) => {
      validateParams(item, [{ name: 'network', type: 'number' }]);
      // `||` replaces a 0 as well as a missing network, so both become 104, the mainnet.
      return { ...readPath(item), network: item.network || NEM_MAINNET };
    });
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('NEM'), this.firmwareRange);
    const [first, ...others] = this.requests;
    // A number outside the table, such as 105, still goes to the device and only reads 'Unknown'
    // here. With several requests no network is named, since they may differ.
    const network = NETWORK_NAMES[first!.network] ?? 'Unknown';
    this.info = others.length ? this.describe('NEM') : `${this.describe('NEM')} on ${network} network`;
  }

  protected async fetch({ address_n, network, show_display }: Request) {
    const commands = this.device.getCommands();
    const request = { address_n, network, show_display };
    return (await commands.typedCall('NEMGetAddress', 'NEMAddress', request)).message;
  }
}
