/*
 * Gets EOS public keys from the device and returns them with their paths. The constructor hands
 * readPath to the base class and sets the firmware range and label. After that, fetch makes one
 * typed call per request, and toResult joins the reply to the request it answers.
 */
import { CoinInfo } from '../../../data/index.ts';
import type { Messages } from '../../../device/index.ts';
import type { CallMessage } from '../../../message/index.ts';
import { pathUtils } from '../../../utils/index.ts';
import { getFirmwareRange } from '../../../utils/validateParams.ts';
import { type PublicKeyItem, PublicKeyMethod, type PublicKeyRequest } from '../../PublicKeyMethod.ts';
import type { Bundle } from '../../readBundle.ts';
import { readPath } from '../../readPath.ts';

export interface EosPublicKey {
  /** In hexadecimal. */
  rawPublicKey: string;
  /** As the chain's users write it. */
  wifPublicKey: string;
  path: number[];
  serializedPath: string;
}

export class EosGetPublicKey extends PublicKeyMethod<Messages['EosPublicKey'], EosPublicKey> {
  constructor(message: CallMessage<Bundle<PublicKeyItem>>) {
    super(message, true, readPath);
    // Starts from the range that the base class set, so it must come after super().
    this.firmwareRange = getFirmwareRange(this.name, CoinInfo.getMiscNetwork('EOS'), this.firmwareRange);
    this.info = 'Export Eos public key';
  }

  protected question() {
    return { view: 'export-address', label: this.describe('Eos') } as const;
  }

  protected async fetch(request: PublicKeyRequest) {
    const commands = this.device.getCommands();
    return (await commands.typedCall('EosGetPublicKey', 'EosPublicKey', request)).message;
  }

  protected toResult({ address_n: path }: PublicKeyRequest, reply: Messages['EosPublicKey']) {
    // Both forms of the path come from the request; the reply supplies just the two key strings.
    return {
      rawPublicKey: reply.raw_public_key,
      wifPublicKey: reply.wif_public_key,
      path,
      serializedPath: pathUtils.getSerializedPath(path),
    };
  }
}
