/*
 * Asks a device for public keys and addresses and turns its replies into the shapes that callers
 * work with. Requests go out through the inherited `typedCall`, and key replies pass through
 * `toNode`. Where validation applies, the key of child 0 is fetched as well and handed with its
 * parent to `xpubDerive`. Account descriptors build on these key and address methods, while
 * firmware limits decide which request is used.
 */
import { CARDANO, ERRORS, PROTO } from '../constants/index.ts';
import type { BitcoinCoinInfo, EthereumCoinInfo, MiscCoinInfo } from '../data/index.ts';
import { CoinInfo } from '../data/index.ts';
import { accountUtils, ethereumUtils, hdnodeUtils, pathUtils } from '../utils/index.ts';
import { CommandChannel } from './CommandChannel.ts';
import type { MessageInput, Messages } from './messageTypes.ts';

type Path = number[];
type AnyCoinInfo = BitcoinCoinInfo | EthereumCoinInfo | MiscCoinInfo;
type ScriptType = MessageInput<'GetPublicKey'>['script_type'];

/**
 * `path` is the path that was asked for, not one that the device reports. `xpub` is in the coin's
 * ordinary form if a coin was given, and `xpubSegwit` is there just when a segwit network was
 * found for the path.
 */
export interface HDNodeResponse {
  path: Path;
  serializedPath: string;
  childNum: number;
  xpub: string;
  /** The key in the coin's own segwit form, for segwit paths. */
  xpubSegwit?: string;
  chainCode: string;
  publicKey: string;
  fingerprint: number;
  depth: number;
}

export interface AddressResponse {
  path: Path;
  serializedPath: string;
  address: string;
}

/**
 * Only Bitcoin-like coins fill `legacyXpub`. For m/44'/0'/0' it equals the descriptor; for
 * m/84'/0'/0' the descriptor is the zpub and `legacyXpub` the xpub of the same key.
 */
export interface AccountDescriptor {
  descriptor: string;
  legacyXpub?: string;
  address_n: Path;
}

/** The account whose first address tells wallets apart. */
const STATE_PATHS = {
  bitcoin: [44, 1, 0].map(pathUtils.toHardened).concat(0, 0),
  cardano: [44, 1815, 0].map(pathUtils.toHardened).concat(0, 0),
};

/**
 * Serves Bitcoin and Ethereum replies alike, since both carry `node` and `xpub`. It never sets
 * `xpubSegwit`; the callers add that once they know the network.
 */
const toNode = (path: Path, { node, xpub }: Messages['PublicKey' | 'EthereumPublicKey']): HDNodeResponse => ({
  path,
  serializedPath: pathUtils.getSerializedPath(path),
  childNum: node.child_num,
  xpub,
  chainCode: node.chain_code,
  publicKey: node.public_key,
  fingerprint: node.fingerprint,
  depth: node.depth,
});

/** The keys and addresses that several API methods ask of a device. */
export class DeviceCommands extends CommandChannel {
  /**
   * Returns the reply unchecked. The default coin matters to getBitcoinHDNode, which expects the
   * key in Bitcoin's form and converts it from there.
   */
  async getPublicKey(path: Path, coinName = 'Bitcoin', scriptType?: ScriptType, showDisplay?: boolean) {
    const reply = await this.typedCall('GetPublicKey', 'PublicKey', {
      address_n: path,
      coin_name: coinName,
      script_type: scriptType,
      show_display: showDisplay,
    });
    return reply.message;
  }

  async getHDNode(
    path: Path,
    coinInfo?: BitcoinCoinInfo | null,
    validation = true,
    showOnDevice = false,
  ): Promise<HDNodeResponse> {
    // Without a coin, or below these versions, the key is asked for as a Bitcoin key and converted
    // on the host. Firmware 2.0.9 takes this way, 2.0.10 goes on below.
    if (!coinInfo || !this.device.atLeast(['1.7.2', '2.0.10'])) {
      return this.getBitcoinHDNode(path, coinInfo);
    }

    // On multisig paths the coin's own network comes before a segwit one when `network` is chosen
    // for `xpubDerive`.
    const ownNetwork = pathUtils.isMultisigPath(path) ? coinInfo.network : undefined;
    const segwitNetwork =
      (pathUtils.isSegwitPath(path) && CoinInfo.getSegwitNetwork(coinInfo)) ||
      (pathUtils.isBech32Path(path) && CoinInfo.getBech32Network(coinInfo)) ||
      undefined;
    const network = ownNetwork ?? segwitNetwork ?? coinInfo.network;
    const pathType = pathUtils.getScriptType(path);
    // The script type is sent only if the key form that belongs to it is settled: by a multisig
    // path, by a segwit network of the coin, or by a plain SPENDADDRESS path. Otherwise the field
    // stays undefined.
    const isKnown = ownNetwork || segwitNetwork || pathType === 'SPENDADDRESS';
    const scriptType = isKnown ? pathType : undefined;

    let reply = await this.getPublicKey(path, coinInfo.name, scriptType, showOnDevice);
    // A key that is shown on the device is returned after one request, without the child.
    if (validation && !showOnDevice) {
      // For m/84'/0'/0' this asks for m/84'/0'/0'/0, with the same coin and script type so that
      // both keys come in the same form, and without showing it.
      const child = await this.getPublicKey([...path, 0], coinInfo.name, scriptType, false);
      reply = hdnodeUtils.xpubDerive(reply, child, 0, network);
    }

    const node = toNode(path, reply);
    if (!segwitNetwork) return node;
    // The reply is in segwit form here, so it is kept as `xpubSegwit` and converted back for
    // `xpub`: a Bitcoin key at m/84'/0'/0' arrives as zpub and leaves as both zpub and xpub.
    return {
      ...node,
      xpub: hdnodeUtils.convertXpub(reply.xpub, segwitNetwork, coinInfo.network),
      xpubSegwit: reply.xpub,
    };
  }

  async getBitcoinHDNode(
    path: Path,
    coinInfo?: BitcoinCoinInfo | null,
    validation = true,
  ): Promise<HDNodeResponse> {
    let reply = await this.getPublicKey(path);
    if (validation) reply = hdnodeUtils.xpubDerive(reply, await this.getPublicKey([...path, 0]), 0);

    const node = toNode(path, reply);
    if (!coinInfo) return node;
    node.xpub = hdnodeUtils.convertBitcoinXpub(reply.xpub, coinInfo.network);

    const segwitNetwork =
      (pathUtils.isBech32Path(path) && CoinInfo.getBech32Network(coinInfo)) ||
      (pathUtils.isSegwitPath(path) && CoinInfo.getSegwitNetwork(coinInfo));
    // Starts from `reply.xpub` again, because `node.xpub` has already been converted to the coin's
    // network and this conversion expects Bitcoin's form.
    if (segwitNetwork) node.xpubSegwit = hdnodeUtils.convertBitcoinXpub(reply.xpub, segwitNetwork);
    return node;
  }

  async getAddress(
    { address_n, show_display, multisig, script_type }: MessageInput<'GetAddress'> & { address_n: Path },
    coinInfo: BitcoinCoinInfo,
  ): Promise<AddressResponse> {
    let scriptType = script_type;
    // A script type given by the caller wins. Otherwise the path decides, but a multisig path
    // without multisig data is treated as a single-key address.
    if (!scriptType) {
      scriptType = pathUtils.getScriptType(address_n);
      if (scriptType === 'SPENDMULTISIG' && !multisig) scriptType = 'SPENDADDRESS';
    }
    // Has to run before the request, which sends the same `multisig` object; the return value
    // isn't used.
    if (multisig) hdnodeUtils.convertMultisigPubKey(coinInfo.network, { multisig });

    const { message } = await this.typedCall('GetAddress', 'Address', {
      address_n,
      coin_name: coinInfo.name,
      show_display,
      multisig,
      script_type: scriptType || 'SPENDADDRESS',
    });
    return {
      path: address_n,
      serializedPath: pathUtils.getSerializedPath(address_n),
      address: message.address,
    };
  }

  async ethereumGetAddress(
    { address_n, show_display }: { address_n: Path; show_display?: boolean },
    network?: EthereumCoinInfo | null,
  ): Promise<AddressResponse> {
    const { message } = await this.typedCall('EthereumGetAddress', 'EthereumAddress', {
      address_n,
      show_display,
    });
    // An empty address stops here, before the checksum step could format it.
    if (!message.address) throw ERRORS.TypedError('Runtime', 'The device gave no address');
    return {
      path: address_n,
      serializedPath: pathUtils.getSerializedPath(address_n),
      address: ethereumUtils.toChecksumAddress(message.address, network),
    };
  }

  async ethereumGetPublicKey({
    address_n,
    show_display,
  }: {
    address_n: Path;
    show_display?: boolean;
  }): Promise<HDNodeResponse> {
    // Older firmware is asked through getHDNode without a coin, which leads to getBitcoinHDNode.
    if (!this.device.atLeast(['1.8.1', '2.1.0'])) return this.getHDNode(address_n);

    const get = async (path: Path, display?: boolean) => {
      const message = { address_n: path, show_display: display };
      return (await this.typedCall('EthereumGetPublicKey', 'EthereumPublicKey', message)).message;
    };
    const parent = await get(address_n, show_display);
    // Unlike in getHDNode the result is dropped: the node is built from the parent as the device
    // sent it, and this step matters only if it throws.
    hdnodeUtils.xpubDerive(parent, await get([...address_n, 0], false), 0);
    return toNode(address_n, parent);
  }

  /** An address that only one wallet of one seed has. */
  async getDeviceState(networkType?: string): Promise<string> {
    // Cardano has its own state address only below 2.4.3; from that version on it shares the
    // Bitcoin testnet address below.
    if (networkType === 'Cardano' && !this.device.atLeast('2.4.3')) {
      const { message } = await this.typedCall('CardanoGetAddress', 'CardanoAddress', {
        address_parameters: {
          address_type: CARDANO.ADDRESS_TYPE.Byron,
          address_n: STATE_PATHS.cardano,
        },
        protocol_magic: CARDANO.PROTOCOL_MAGICS.testnet,
        network_id: CARDANO.NETWORK_IDS.testnet,
        derivation_type: PROTO.Enum_CardanoDerivationType.ICARUS_BRENIK,
      });
      return message.address;
    }
    // Path, coin and script type are fixed, so the answer depends on the wallet alone. Changing
    // one of them would give the same wallet another state.
    const { message } = await this.typedCall('GetAddress', 'Address', {
      address_n: STATE_PATHS.bitcoin,
      coin_name: 'Testnet',
      script_type: 'SPENDADDRESS',
    });
    return message.address;
  }

  /** The name under which the coin's backend knows an account; nothing for coins without backend. */
  async getAccountDescriptor(
    coinInfo: AnyCoinInfo,
    indexOrPath: number | Path,
  ): Promise<AccountDescriptor | undefined> {
    // A number is an account index and is turned into the coin's path; an array is used as it is.
    const address_n = Array.isArray(indexOrPath)
      ? indexOrPath
      : accountUtils.getAccountAddressN(coinInfo, indexOrPath);

    if (coinInfo.type === 'bitcoin') {
      const { xpub, xpubSegwit } = await this.getHDNode(address_n, coinInfo, false);
      if (pathUtils.isTaprootPath(address_n)) {
        // For m/86'/1'/2' the numbers without hardening are 86, 1 and 2. The first is skipped, as
        // the template has 86 written in.
        const [, coin, account] = address_n.map(pathUtils.fromHardened);
        // Backends look only at the key: the fingerprint is part of the form and the same for all.
        const descriptor = `tr([5c9e228d/86'/${coin}'/${account}']${xpub}/<0;1>/*)`;
        return { descriptor, legacyXpub: xpub, address_n };
      }
      return { descriptor: xpubSegwit ?? xpub, legacyXpub: xpub, address_n };
    }
    if (coinInfo.type === 'ethereum') {
      const { address } = await this.ethereumGetAddress({ address_n }, coinInfo);
      return { descriptor: address, address_n };
    }
    // The remaining coins are told apart by their shortcut, and those not listed here fall through
    // to undefined.
    if (['XRP', 'tXRP'].includes(coinInfo.shortcut)) {
      const { message } = await this.typedCall('RippleGetAddress', 'RippleAddress', { address_n });
      return { descriptor: message.address, address_n };
    }
    return undefined;
  }
}
