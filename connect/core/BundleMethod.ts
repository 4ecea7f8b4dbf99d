import { UI } from '../constants/index.ts';
import { type CallMessage, UiMessage } from '../message/index.ts';
import { AbstractMethod } from './AbstractMethod.ts';
import { type Bundle, readBundle } from './readBundle.ts';

/** A method that answers one request, or a bundle of them with a list. */
export abstract class BundleMethod<Item extends object, Request, Result> extends AbstractMethod<
  Bundle<Item>,
  Result | Result[]
> {
  protected readonly requests: Request[];
  private readonly isBundle: boolean;

  /** @param read checks an item, and makes the request of it */
  constructor(message: CallMessage<Bundle<Item>>, read: (item: Item) => Request) {
    super(message);
    const { isBundle, items } = readBundle<Item>(message.payload);
    this.isBundle = isBundle;
    this.requests = items.map((item) => read(item));
  }

  /** Has the device answer one request; the host of a bundle hears of each reply. */
  protected abstract answer(request: Request, index: number): Promise<{ response: unknown; result: Result }>;

  async run() {
    const results: Result[] = [];
    for (const [progress, request] of this.requests.entries()) {
      const { response, result } = await this.answer(request, progress);
      results.push(result);
      if (this.isBundle) this.postMessage(UiMessage(UI.BUNDLE_PROGRESS, { progress, response }));
    }
    return this.isBundle ? results : results[0]!;
  }
}
