/*
 * Exports Cardano public keys, with the derivation as an extra choice. The reader given to the
 * base class checks an item and joins its path and derivation into one request, which `fetch`
 * sends unchanged and `toResult` combines with the answer. `question` supplies what the user is
 * asked before the export.
 */
import { PROTO } from '../../../constants/index.ts';
import { CoinInfo } from '../../../data/index.ts';
import type { Messages } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../../utils/validateParams.ts';
import { type PublicKeyItem, PublicKeyMethod, type PublicKeyRequest } from '../../PublicKeyMethod.ts';
import type { Bundle } from '../../readBundle.ts';
import { readPath } from '../../readPath.ts';

export interface CardanoPublicKeyItem extends PublicKeyItem {
  /** One of `PROTO.Enum_CardanoDerivationType`. */
  derivationType?: number;
}

export interface CardanoPublicKey {
  path: number[];
  serializedPath: string;
  publicKey: string;
  node: Messages['HDNodeType'];
}

interface Request extends PublicKeyRequest {
  derivation_type: number;
}

export class CardanoGetPublicKey extends PublicKeyMethod<
  Messages['CardanoPublicKey'],
  CardanoPublicKey,
  CardanoPublicKeyItem,
  Request
> {
  constructor(message: CallMessage<Bundle<CardanoPublicKeyItem>>) {
    super(message, false, (item) => {
      validateParams(item, [{ name: 'derivationType', type: 'number' }]);
      // Only null and undefined get the default; 0 is a valid choice and reaches the device as 0.
      const derivation_type = item.derivationType ?? PROTO.Enum_CardanoDerivationType.ICARUS_BRENIK;
      return { ...readPath(item), derivation_type };
    });
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('Cardano'), this.firmwareRange);
    this.info = 'Export Cardano public key';
  }

  protected question() {
    return { view: 'export-xpub', label: this.describe('Cardano') } as const;
  }

  protected async fetch(request: Request) {
    const commands = this.device.getCommands();
    return (await commands.typedCall('CardanoGetPublicKey', 'CardanoPublicKey', request)).message;
  }

  /**
   * The path comes from the request, as numbers and as text, while the key and its node are passed
   * on as the device gave them.
   */
  protected toResult({ address_n: path }: Request, { xpub, node }: Messages['CardanoPublicKey']) {
    return { path, serializedPath: pathUtils.getSerializedPath(path), publicKey: xpub, node };
  }
}
