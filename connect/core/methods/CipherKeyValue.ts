/*
 * Has the device encrypt or decrypt values under a key derived from a path. `read` checks an item
 * and turns it into a request, and `answer` sends one request and gives the reply's message back
 * both as the raw response and as the result.
 */
import type { MessageInput } from '../../device/index.ts';
import type { CallMessage } from '../../message/index.ts';
import { pathUtils } from '../../utils/index.ts';
import { getFirmwareRange, validateParams } from '../../utils/validateParams.ts';
import { BundleMethod } from '../BundleMethod.ts';
import type { Bundle } from '../readBundle.ts';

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
type Request = MessageInput<'CipherKeyValue'>;

/**
 * Without `key` or `value` an empty string is sent, while the other optional fields stay
 * undefined. `path` is listed without a type because it may be a string or an array;
 * `validatePath` deals with both.
 */
const read = (item: CipherKeyValueItem): Request => {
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
export class CipherKeyValue extends BundleMethod<CipherKeyValueItem, Request, { value: string }> {
  constructor(message: CallMessage<CipherKeyValueParams>) {
    super(message, read);
    this.requiredPermissions = ['read', 'write'];
    // Has to follow `super`, since it reads the `name` and the `firmwareRange` that the method
    // already has and puts the new range in their place.
    this.firmwareRange = getFirmwareRange(this.name, null, this.firmwareRange);
    // Unless the caller passes `false`, `listenToDevice` answers a passphrase request with the
    // empty one and doesn't ask the user, so the same path gives the same key whatever passphrase
    // the user has.
    this.useEmptyPassphrase = message.payload.useEmptyPassphrase ?? true;
    this.info = 'Cypher key value';
  }

  protected async answer(request: Request) {
    const commands = this.device.getCommands();
    const response = await commands.typedCall('CipherKeyValue', 'CipheredKeyValue', request);
    return { response, result: response.message };
  }
}
