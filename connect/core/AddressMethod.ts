import { ERRORS } from '../constants/index.ts';
import type { AddressResponse } from '../device/index.ts';
import type { CallMessage } from '../message/index.ts';
import { pathUtils } from '../utils/index.ts';
import { validateParams } from '../utils/validateParams.ts';
import { BundleMethod } from './BundleMethod.ts';
import type { Bundle } from './readBundle.ts';

interface Expectation {
  /** The address that has to come out. */
  address?: string;
  /** Show the address on the device: on unless told otherwise. */
  showOnBrenik?: boolean;
}

export interface AddressItem extends Expectation {
  path: string | number[];
}

export type AddressParams<Item = AddressItem> = Bundle<Item> & {
  /** The host shows the address itself while the device does. */
  useEventListener?: boolean;
};

export interface AddressRequest {
  address_n: number[];
  address?: string;
  show_display: boolean;
}

/** A method that reads addresses and shows them on the device, where the user can compare them. */
export abstract class AddressMethod<
  Item extends Expectation = AddressItem,
  Request extends AddressRequest = AddressRequest,
  Result = AddressResponse,
> extends BundleMethod<Item, Request, Result> {
  private confirmed: boolean;
  /** Which of the requests is on the device's screen. */
  private progress = 0;

  /** @param read checks what the chain wants to know of an address */
  constructor(
    message: CallMessage<AddressParams<Item>>,
    read: (item: Item) => Omit<Request, 'address' | 'show_display'>,
  ) {
    super(message, (item) => {
      const fields = read(item);
      validateParams(item, [
        { name: 'address', type: 'string' },
        { name: 'showOnBrenik', type: 'boolean' },
      ]);
      return { ...fields, address: item.address, show_display: item.showOnBrenik ?? true } as Request;
    });
    validateParams(message.payload, [{ name: 'useEventListener', type: 'boolean' }]);
    this.requiredPermissions = ['read'];

    const [first, ...others] = this.requests;
    const isExpected = !others.length && typeof first!.address === 'string' && first!.show_display;
    this.confirmed = message.payload.useEventListener === true && isExpected;
    this.useUi = !this.confirmed;
  }

  /** What is exported, in the words of the user. */
  protected describe(chain: string) {
    const [first, ...others] = this.requests;
    const account = pathUtils.fromHardened(first!.address_n[2] ?? 0) + 1;
    return others.length
      ? `Export multiple ${chain} addresses`
      : `Export ${chain} address for account #${account}`;
  }

  /** Fits a request to the device's firmware when its turn comes. */
  protected adapt(_request: Request) {}

  /** One exchange with the device. */
  protected abstract fetch(request: Request): Promise<{ address: string }>;

  protected isSame(expected: string, address: string) {
    return expected === address;
  }

  protected toResult({ address_n: path }: Request, { address }: { address: string }): Result {
    return { path, serializedPath: pathUtils.getSerializedPath(path), address } as Result;
  }

  override getButtonRequestData(code: string) {
    if (code !== 'ButtonRequest_Address') return undefined;
    const { address_n, address } = this.requests[this.progress]!;
    const serializedPath = pathUtils.getSerializedPath(address_n);
    return { type: 'address', serializedPath, address: address || 'not-set' };
  }

  override async confirmation() {
    this.confirmed ||= await this.confirm({ view: 'export-address', label: this.info });
    return this.confirmed;
  }

  override async noBackupConfirmation() {
    return this.confirm({ view: 'no-backup' });
  }

  protected async answer(request: Request, index: number) {
    this.progress = index;
    this.adapt(request);
    if (request.show_display) {
      // A wrong address never gets on the screen, where the user would trust it.
      const { address } = await this.fetch({ ...request, show_display: false });
      request.address ??= address;
      if (!this.isSame(request.address, address)) throw ERRORS.TypedError('Method_AddressNotMatch');
    }
    const response = await this.fetch(request);
    return { response, result: this.toResult(request, response) };
  }
}
