import type { CallMessage } from '../message/index.ts';
import { pathUtils } from '../utils/index.ts';
import { validateParams } from '../utils/validateParams.ts';
import type { Confirmation } from './AbstractMethod.ts';
import { BundleMethod } from './BundleMethod.ts';
import type { Bundle } from './readBundle.ts';

export interface PublicKeyItem {
  path: string | number[];
  /** Show the key on the device. */
  showOnBrenik?: boolean;
}

export interface PublicKeyRequest {
  address_n: number[];
  show_display: boolean;
}

/** A method that reads public keys from the device. */
export abstract class PublicKeyMethod<
  Reply,
  Result,
  Item extends PublicKeyItem = PublicKeyItem,
  Request extends PublicKeyRequest = PublicKeyRequest,
> extends BundleMethod<Item, Request, Result> {
  private confirmed = false;

  /**
   * @param isShown whether the device shows a key unless told otherwise
   * @param read checks what the chain wants to know of a key
   */
  constructor(
    message: CallMessage<Bundle<Item>>,
    isShown: boolean,
    read: (item: Item) => Omit<Request, 'show_display'>,
  ) {
    super(message, (item) => {
      const fields = read(item);
      validateParams(item, [{ name: 'showOnBrenik', type: 'boolean' }]);
      return { ...fields, show_display: item.showOnBrenik ?? isShown } as Request;
    });
    this.requiredPermissions = ['read'];
  }

  protected describe(chain: string) {
    const [first, ...others] = this.requests;
    const account = pathUtils.fromHardened(first!.address_n[2]!) + 1;
    return others.length
      ? `Export multiple ${chain} public keys`
      : `Export ${chain} public key for account #${account}`;
  }

  protected abstract question(): Confirmation;

  /** One exchange with the device. */
  protected abstract fetch(request: Request): Promise<Reply>;

  protected abstract toResult(request: Request, reply: Reply): Result;

  override async confirmation() {
    // After a wrong passphrase the core begins anew; what was agreed to stays agreed.
    this.confirmed ||= await this.confirm(this.question());
    return this.confirmed;
  }

  protected async answer(request: Request) {
    const response = await this.fetch(request);
    return { response, result: this.toResult(request, response) };
  }
}
