import { UI } from '../../constants/index.ts';
import { type BitcoinCoinInfo, CoinInfo } from '../../data/index.ts';
import type { HDNodeResponse } from '../../device/index.ts';
import { type CallMessage, UiMessage } from '../../message/index.ts';
import { accountUtils, pathUtils } from '../../utils/index.ts';
import { getFirmwareRange, validateCoinPath, validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';
import { type Bundle, readBundle } from './helpers/readBundle.ts';

export interface GetPublicKeyItem {
  path: string | number[];
  /** Name, shortcut or label. */
  coin?: string;
  /** The path may be of another coin. */
  crossChain?: boolean;
  /** Show the key on the device. */
  showOnBrenik?: boolean;
}

interface Request {
  address_n: number[];
  coinInfo?: BitcoinCoinInfo;
  show_display: boolean;
}

/** Exports extended public keys. */
export class GetPublicKey extends AbstractMethod<
  Bundle<GetPublicKeyItem>,
  HDNodeResponse | HDNodeResponse[]
> {
  private readonly isBundle: boolean;
  private readonly params: Request[];
  private confirmed = false;

  constructor(message: CallMessage<Bundle<GetPublicKeyItem>>) {
    super(message);
    this.requiredPermissions = ['read'];
    this.info = 'Export public key';
    const { isBundle, items } = readBundle<GetPublicKeyItem>(message.payload);
    this.isBundle = isBundle;
    this.params = items.map((item) => this.prepare(item));
  }

  private prepare(item: GetPublicKeyItem): Request {
    validateParams(item, [
      { name: 'path', obligatory: true },
      { name: 'coin', type: 'string' },
      { name: 'crossChain', type: 'boolean' },
      { name: 'showOnBrenik', type: 'boolean' },
    ]);
    const { path, coin, crossChain, showOnBrenik = false } = item;
    const named = coin ? CoinInfo.getBitcoinNetwork(coin) : undefined;
    const address_n = pathUtils.validatePath(path, named ? 3 : 0);
    if (!crossChain) validateCoinPath(named, address_n);
    const coinInfo = named ?? CoinInfo.getBitcoinNetwork(address_n);
    if (coinInfo) this.firmwareRange = getFirmwareRange(this.name, coinInfo, this.firmwareRange);
    return { address_n, coinInfo, show_display: showOnBrenik };
  }

  override async confirmation() {
    const [first, ...others] = this.params;
    const label = others.length
      ? 'Export multiple public keys'
      : accountUtils.getPublicKeyLabel(first!.address_n, first!.coinInfo);
    // After a wrong passphrase the core begins anew; what was agreed to stays agreed.
    this.confirmed ||= await this.confirm({ view: 'export-xpub', label });
    return this.confirmed;
  }

  async run() {
    const commands = this.device.getCommands();
    const results: HDNodeResponse[] = [];
    for (const [progress, { address_n, coinInfo, show_display }] of this.params.entries()) {
      const response = await commands.getHDNode(address_n, coinInfo, true, show_display);
      results.push(response);
      if (this.isBundle) this.postMessage(UiMessage(UI.BUNDLE_PROGRESS, { progress, response }));
    }
    return this.isBundle ? results : results[0]!;
  }
}
