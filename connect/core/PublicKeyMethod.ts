import { UI } from '../constants/index.ts';
import { type CallMessage, UiMessage } from '../message/index.ts';
import { pathUtils } from '../utils/index.ts';
import { validateParams } from '../utils/validateParams.ts';
import { AbstractMethod, type Confirmation } from './AbstractMethod.ts';
import { type Bundle, readBundle } from './methods/helpers/readBundle.ts';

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
> extends AbstractMethod<Bundle<Item>, Result | Result[]> {
  protected readonly requests: Request[];
  private readonly isBundle: boolean;
  private confirmed = false;

  constructor(
    message: CallMessage<Bundle<Item>>,
    { isShown, read }: { isShown: boolean; read?: (item: Item) => Omit<Request, keyof PublicKeyRequest> },
  ) {
    super(message);
    this.requiredPermissions = ['read'];
    const { isBundle, items } = readBundle<Item>(message.payload);
    this.isBundle = isBundle;
    this.requests = items.map((item) => {
      validateParams(item, [
        { name: 'path', obligatory: true },
        { name: 'showOnBrenik', type: 'boolean' },
      ]);
      const address_n = pathUtils.validatePath(item.path, 3);
      return { ...read?.(item), address_n, show_display: item.showOnBrenik ?? isShown } as Request;
    });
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
    this.confirmed ||= await this.confirm(this.question());
    return this.confirmed;
  }

  async run() {
    const results: Result[] = [];
    for (const [progress, request] of this.requests.entries()) {
      const response = await this.fetch(request);
      results.push(this.toResult(request, response));
      if (this.isBundle) this.postMessage(UiMessage(UI.BUNDLE_PROGRESS, { progress, response }));
    }
    return this.isBundle ? results : results[0]!;
  }
}
