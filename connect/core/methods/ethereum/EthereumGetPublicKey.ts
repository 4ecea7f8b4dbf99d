/*
 * Gets public key nodes for Ethereum paths. The constructor derives a network from each path and
 * uses them for the firmware range and the label; question shows that label, and fetch and
 * toResult bring the device's node to the caller unchanged.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { HDNodeResponse } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { getFirmwareRange } from '../../../utils/validateParams.ts';
import { type PublicKeyItem, PublicKeyMethod, type PublicKeyRequest } from '../../PublicKeyMethod.ts';
import type { Bundle } from '../../readBundle.ts';
import { readPath } from '../../readPath.ts';
import { describeExport } from './describeExport.ts';

export class EthereumGetPublicKey extends PublicKeyMethod<HDNodeResponse, HDNodeResponse> {
  constructor(message: CallMessage<Bundle<PublicKeyItem>>) {
    super(message, false, readPath);
    // Networks serve the constructor alone, so unlike for addresses they are not kept in the
    // requests.
    const networks = this.requests.map(({ address_n }) => CoinInfo.getEthereumNetwork(address_n));
    for (const network of networks) {
      // Carries the range on from network to network, so a bundle over several is bound by them
      // all.
      this.firmwareRange = getFirmwareRange(this.name, network, this.firmwareRange);
    }
    this.info = describeExport(networks, ['public key', 'public keys']);
  }

  protected question() {
    return { view: 'export-xpub', label: this.info } as const;
  }

  protected async fetch(request: PublicKeyRequest) {
    return this.device.getCommands().ethereumGetPublicKey(request);
  }

  protected toResult(_: PublicKeyRequest, node: HDNodeResponse) {
    return node;
  }
}
