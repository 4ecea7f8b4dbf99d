/*
 * Exports extended public keys, one or several in a call, with a question that fits their number.
 * For an item, read settles the path and the coin, fetch asks the device for the node, and
 * toResult passes that node on as it is. A path whose coin isn't known is no error here, so
 * coinInfo may be absent and later steps have to allow for that.
 */
import { type BitcoinCoinInfo, CoinInfo } from '../../data/index.ts';
import type { HDNodeResponse } from '../../device/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { accountUtils, pathUtils } from '../../utils/index.ts';
import { getFirmwareRange, validateCoinPath, validateParams } from '../../utils/validateParams.ts';
import { type PublicKeyItem, PublicKeyMethod, type PublicKeyRequest } from '../PublicKeyMethod.ts';
import type { Bundle } from '../readBundle.ts';

export interface GetPublicKeyItem extends PublicKeyItem {
  /** Name, shortcut or label. */
  coin?: string;
  /** The path may be of another coin. */
  crossChain?: boolean;
}

interface Request extends PublicKeyRequest {
  coinInfo?: BitcoinCoinInfo;
}

const read = (item: GetPublicKeyItem) => {
  validateParams(item, [
    { name: 'path', obligatory: true },
    { name: 'coin', type: 'string' },
    { name: 'crossChain', type: 'boolean' },
  ]);
  const { path, coin, crossChain } = item;
  const named = coin ? CoinInfo.getBitcoinNetwork(coin) : undefined;
  // The 3 holds only if a network was found by name; otherwise 0 is passed.
  const address_n = pathUtils.validatePath(path, named ? 3 : 0);
  if (!crossChain) validateCoinPath(named, address_n);
  return { address_n, coinInfo: named ?? CoinInfo.getBitcoinNetwork(address_n) };
};

/** Exports extended public keys of bitcoin-like coins. */
export class GetPublicKey extends PublicKeyMethod<HDNodeResponse, HDNodeResponse, GetPublicKeyItem, Request> {
  constructor(message: CallMessage<Bundle<GetPublicKeyItem>>) {
    super(message, false, read);
    for (const { coinInfo } of this.requests) {
      // A request without a coin adds no limit and leaves the range as it was.
      if (coinInfo) this.firmwareRange = getFirmwareRange(this.name, coinInfo, this.firmwareRange);
    }
    this.info = 'Export public key';
  }

  protected question() {
    // Needs at least one request. With two or more, neither path nor coin of the first is looked
    // at.
    const [first, ...others] = this.requests;
    const label = others.length
      ? 'Export multiple public keys'
      : accountUtils.getPublicKeyLabel(first!.address_n, first!.coinInfo);
    return { view: 'export-xpub', label } as const;
  }

  protected fetch({ address_n, coinInfo, show_display }: Request) {
    return this.device.getCommands().getHDNode(address_n, coinInfo, true, show_display);
  }

  protected toResult(_: Request, node: HDNodeResponse) {
    return node;
  }
}
