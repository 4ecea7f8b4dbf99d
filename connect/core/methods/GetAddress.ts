/*
 * Reads one or more addresses of bitcoin-like coins from the device. For an item, read checks the
 * parameters and settles the path and the coin, so that the rest works with a known coin. The
 * constructor then folds the firmware limits of the coins into one range and picks the text for
 * the user, and fetch turns a settled request into the device call.
 */
import { ERRORS } from '../../constants/index.ts';
import { type BitcoinCoinInfo, CoinInfo } from '../../data/index.ts';
import type { MessageInput } from '../../device/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { pathUtils } from '../../utils/index.ts';
import { getFirmwareRange, validateCoinPath, validateParams } from '../../utils/validateParams.ts';
import {
  type AddressItem,
  AddressMethod,
  type AddressParams,
  type AddressRequest,
} from '../AddressMethod.ts';
import type { MultisigRedeemScript } from './tx/index.ts';

export interface GetAddressItem extends AddressItem {
  /** Name, shortcut or label; by default that of the path. */
  coin?: string;
  /** The path may be of another coin. */
  crossChain?: boolean;
  multisig?: MultisigRedeemScript;
  scriptType?: MessageInput<'GetAddress'>['script_type'];
}

interface Request extends AddressRequest {
  coinInfo: BitcoinCoinInfo;
  multisig?: MultisigRedeemScript;
  script_type: GetAddressItem['scriptType'];
}

const read = (item: GetAddressItem) => {
  validateParams(item, [
    { name: 'path', obligatory: true },
    { name: 'coin', type: 'string' },
    { name: 'multisig', type: 'object' },
    { name: 'scriptType', type: 'string' },
  ]);
  const { path, coin, crossChain, multisig, scriptType: script_type } = item;
  const address_n = pathUtils.validatePath(path, 1);
  const named = coin ? CoinInfo.getBitcoinNetwork(coin) : undefined;
  if (!crossChain) validateCoinPath(named, address_n);
  // The named coin wins, even where crossChain has let in a path of another coin. With no network
  // found by name, the path decides.
  const coinInfo = named ?? CoinInfo.getBitcoinNetwork(address_n);
  if (!coinInfo) throw ERRORS.TypedError('Method_UnknownCoin');
  return { address_n, coinInfo, multisig, script_type };
};

/** Reads addresses of bitcoin-like coins. */
export class GetAddress extends AddressMethod<GetAddressItem, Request> {
  constructor(message: CallMessage<AddressParams<GetAddressItem>>) {
    super(message, read);
    const coins = this.requests.map(({ coinInfo }) => coinInfo);
    for (const coinInfo of coins) {
      // Each round starts from the range that the one before gave, so the limits of a mixed bundle
      // add up.
      this.firmwareRange = getFirmwareRange(this.name, coinInfo, this.firmwareRange);
    }
    // Three requests for one coin name that coin in the text; three for two coins get the text
    // without a name.
    const [coin, ...others] = CoinInfo.getUniqueNetworks(coins);
    if (coins.length === 1) this.info = pathUtils.getLabel('Export #NETWORK address', coin);
    else if (others.length) this.info = 'Export multiple addresses';
    else this.info = pathUtils.getLabel('Export multiple #NETWORK addresses', coin);
  }

  protected fetch({ coinInfo, address_n, show_display, multisig, script_type }: Request) {
    const request = { address_n, show_display, multisig, script_type };
    // The coin is fitted to the path per request, since two requests for one coin may have
    // different paths.
    const ownCoin = CoinInfo.fixCoinInfoNetwork(coinInfo, address_n);
    return this.device.getCommands().getAddress(request, ownCoin);
  }
}
