/*
 * Gets Ethereum addresses from the device. While the base class reads the items, the constructor
 * attaches to each request the network its path belongs to, and those networks then decide the
 * firmware range and the label. Later fetch uses the same network again for its call.
 */
import { CoinInfo, type EthereumCoinInfo } from '../../../data/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { formatUtils } from '../../../utils/index.ts';
import { getFirmwareRange } from '../../../utils/validateParams.ts';
import {
  type AddressItem,
  AddressMethod,
  type AddressParams,
  type AddressRequest,
} from '../../AddressMethod.ts';
import { readPath } from '../../readPath.ts';
import { describeExport } from './describeExport.ts';

interface Request extends AddressRequest {
  network?: EthereumCoinInfo;
}

const normalize = (address: string) => formatUtils.stripHexPrefix(address).toLowerCase();

export class EthereumGetAddress extends AddressMethod<AddressItem, Request> {
  constructor(message: CallMessage<AddressParams>) {
    super(message, (item) => {
      const { address_n } = readPath(item);
      return { address_n, network: CoinInfo.getEthereumNetwork(address_n) };
    });
    const networks = this.requests.map(({ network }) => network);
    for (const network of networks) {
      // Each pass starts from the range the previous one left, so the networks of all requests
      // have their say.
      this.firmwareRange = getFirmwareRange(this.name, network, this.firmwareRange);
    }
    this.info = describeExport(networks, ['address', 'addresses']);
  }

  /**
   * The network is taken out of the request and travels as a separate argument, not as a message
   * field.
   */
  protected async fetch({ network, ...request }: Request) {
    return this.device.getCommands().ethereumGetAddress(request, network);
  }

  protected override isSame(expected: string, address: string) {
    // Upper and lower case in an Ethereum address are just a checksum, so they must not make two
    // equal addresses differ.
    return normalize(expected) === normalize(address);
  }
}
