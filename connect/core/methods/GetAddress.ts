import { ERRORS, UI } from '../../constants/index.ts';
import { type BitcoinCoinInfo, CoinInfo } from '../../data/index.ts';
import type { AddressResponse, MessageInput } from '../../device/index.ts';
import { type CallMessage, UiMessage } from '../../message/index.ts';
import { pathUtils } from '../../utils/index.ts';
import { getFirmwareRange, validateCoinPath, validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';
import { type Bundle, readBundle } from './helpers/readBundle.ts';
import type { MultisigRedeemScript } from './tx/index.ts';

export interface GetAddressItem {
  path: string | number[];
  /** Name, shortcut or label; by default that of the path. */
  coin?: string;
  /** The path may be of another coin. */
  crossChain?: boolean;
  /** The address that has to come out. */
  address?: string;
  /** Show the address on the device: on unless told otherwise. */
  showOnBrenik?: boolean;
  multisig?: MultisigRedeemScript;
  scriptType?: MessageInput<'GetAddress'>['script_type'];
}

export type GetAddressParams = Bundle<GetAddressItem> & {
  /** The host shows the address itself while the device does. */
  useEventListener?: boolean;
};

interface Request extends Pick<GetAddressItem, 'address' | 'multisig'> {
  address_n: number[];
  coinInfo: BitcoinCoinInfo;
  show_display: boolean;
  script_type: GetAddressItem['scriptType'];
}

/** Reads addresses and shows them on the device, where the user can compare them. */
export class GetAddress extends AbstractMethod<GetAddressParams, AddressResponse | AddressResponse[]> {
  private readonly isBundle: boolean;
  private readonly params: Request[];
  private readonly confirmed: boolean;
  /** Which of the requests is on the device's screen. */
  private progress = 0;

  constructor(message: CallMessage<GetAddressParams>) {
    super(message);
    this.requiredPermissions = ['read'];
    const { isBundle, items } = readBundle<GetAddressItem>(message.payload);
    validateParams(message.payload, [{ name: 'useEventListener', type: 'boolean' }]);
    this.isBundle = isBundle;
    this.params = items.map((item) => this.prepare(item));

    const [first, ...others] = this.params;
    const isExpected = !others.length && typeof first!.address === 'string' && first!.show_display;
    this.confirmed = message.payload.useEventListener === true && isExpected;
    this.useUi = !this.confirmed;

    const [coin, ...otherCoins] = CoinInfo.getUniqueNetworks(this.params.map(({ coinInfo }) => coinInfo));
    if (!others.length) this.info = pathUtils.getLabel('Export #NETWORK address', coin);
    else if (otherCoins.length) this.info = 'Export multiple addresses';
    else this.info = pathUtils.getLabel('Export multiple #NETWORK addresses', coin);
  }

  private prepare(item: GetAddressItem): Request {
    validateParams(item, [
      { name: 'path', obligatory: true },
      { name: 'coin', type: 'string' },
      { name: 'address', type: 'string' },
      { name: 'showOnBrenik', type: 'boolean' },
      { name: 'multisig', type: 'object' },
      { name: 'scriptType', type: 'string' },
    ]);
    const { path, coin, crossChain, address, showOnBrenik = true, multisig, scriptType } = item;
    const address_n = pathUtils.validatePath(path, 1);
    let coinInfo = coin ? CoinInfo.getBitcoinNetwork(coin) : undefined;
    if (coinInfo && !crossChain) validateCoinPath(coinInfo, address_n);
    coinInfo ??= CoinInfo.getBitcoinNetwork(address_n);
    if (!coinInfo) throw ERRORS.TypedError('Method_UnknownCoin');
    this.firmwareRange = getFirmwareRange(this.name, coinInfo, this.firmwareRange);
    return {
      address_n,
      coinInfo: CoinInfo.fixCoinInfoNetwork(coinInfo, address_n),
      address,
      show_display: showOnBrenik,
      multisig,
      script_type: scriptType,
    };
  }

  override getButtonRequestData(code: string) {
    if (code !== 'ButtonRequest_Address') return undefined;
    const { address_n, address } = this.params[this.progress]!;
    const serializedPath = pathUtils.getSerializedPath(address_n);
    return { type: 'address', serializedPath, address: address || 'not-set' };
  }

  override async confirmation() {
    return this.confirmed || this.confirm({ view: 'export-address', label: this.info });
  }

  override async noBackupConfirmation() {
    return this.confirm({ view: 'no-backup' });
  }

  async run() {
    const commands = this.device.getCommands();
    const results: AddressResponse[] = [];
    for (const [progress, request] of this.params.entries()) {
      this.progress = progress;
      const { coinInfo, address: expected, show_display, ...message } = request;
      if (show_display) {
        // A wrong address never gets on the screen, where the user would trust it.
        const { address } = await commands.getAddress({ ...message, show_display: false }, coinInfo);
        if (expected && expected !== address) throw ERRORS.TypedError('Method_AddressNotMatch');
        request.address = address;
      }
      const response = await commands.getAddress({ ...message, show_display }, coinInfo);
      results.push(response);
      if (this.isBundle) this.postMessage(UiMessage(UI.BUNDLE_PROGRESS, { progress, response }));
    }
    return this.isBundle ? results : results[0]!;
  }
}
