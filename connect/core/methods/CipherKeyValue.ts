import { UI } from '../../constants/index.ts';
import type { MessageInput } from '../../device/index.ts';
import { type CallMessage, UiMessage } from '../../message/index.ts';
import { pathUtils } from '../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../utils/validateParams.ts';
import { AbstractMethod } from '../AbstractMethod.ts';
import { type Bundle, readBundle } from './helpers/readBundle.ts';

export interface CipherKeyValueItem {
  path: string | number[];
  /** Shown on the device. */
  key?: string;
  value?: string;
  encrypt?: boolean;
  askOnEncrypt?: boolean;
  askOnDecrypt?: boolean;
  iv?: string;
}

export type CipherKeyValueParams = Bundle<CipherKeyValueItem>;
type Ciphered = { value: string };

const toMessage = (item: CipherKeyValueItem): MessageInput<'CipherKeyValue'> => {
  validateParams(item, [
    { name: 'path', obligatory: true },
    { name: 'key', type: 'string' },
    { name: 'value', type: 'string' },
    { name: 'encrypt', type: 'boolean' },
    { name: 'askOnEncrypt', type: 'boolean' },
    { name: 'askOnDecrypt', type: 'boolean' },
    { name: 'iv', type: 'string' },
  ]);
  return {
    address_n: pathUtils.validatePath(item.path),
    key: item.key ?? '',
    value: item.value ?? '',
    encrypt: item.encrypt,
    ask_on_encrypt: item.askOnEncrypt,
    ask_on_decrypt: item.askOnDecrypt,
    iv: item.iv,
  };
};

/** Ciphers a value with a key that only the device can make. */
export class CipherKeyValue extends AbstractMethod<CipherKeyValueParams, Ciphered | Ciphered[]> {
  private readonly isBundle: boolean;
  private readonly params: MessageInput<'CipherKeyValue'>[];

  constructor(message: CallMessage<CipherKeyValueParams>) {
    super(message);
    this.requiredPermissions = ['read', 'write'];
    this.firmwareRange = getFirmwareRange(this.name, null, this.firmwareRange);
    this.useEmptyPassphrase = true;
    this.info = 'Cypher key value';

    const { isBundle, items } = readBundle(message.payload);
    this.isBundle = isBundle;
    this.params = items.map(toMessage);
  }

  async run() {
    const commands = this.device.getCommands();
    const results: Ciphered[] = [];
    for (const [progress, params] of this.params.entries()) {
      const response = await commands.typedCall('CipherKeyValue', 'CipheredKeyValue', params);
      results.push(response.message);
      if (this.isBundle) this.postMessage(UiMessage(UI.BUNDLE_PROGRESS, { progress, response }));
    }
    return this.isBundle ? results : results[0]!;
  }
}
