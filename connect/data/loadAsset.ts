import { httpRequest, type ReplyTypes } from '../env/httpRequest.ts';
import { within } from '../env/promiseUtils.ts';
import { parseCoinsJson } from './CoinInfo.ts';
import { parseFirmware } from './FirmwareInfo.ts';
import { parseBridgeJSON } from './TransportInfo.ts';

export interface Asset {
  name: string;
  url: string;
  /** The copy that lies beside the core page, for as long as `url` can't be reached or holds nothing usable. */
  fallback?: string;
  type?: keyof ReplyTypes;
}

/** How long the start waits for the makers' server before it takes the carried lists. */
const TIMEOUT = 5000;
/** An answer that takes longer, as over Tor, is still taken. */
const SERVER_LIMIT = 60_000;

const PARSERS: Record<string, (content: never) => unknown> = {
  bridge: parseBridgeJSON,
  coins: parseCoinsJson,
  'firmware-k1': (list: unknown) => parseFirmware(list, 1),
  'firmware-k2': (list: unknown) => parseFirmware(list, 2),
};

/** Does something with a data file, so that a failure names the file. */
export async function naming<T>(address: string, read: () => T | Promise<T>): Promise<T> {
  try {
    return await read();
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error);
    if (message.includes(address)) throw error;
    throw new Error(`The data file ${address} can't be used: ${message}`, { cause: error });
  }
}

/**
 * Fetches an asset and hands it to its parser and to `take`.
 * @returns for as long as a carried copy stands in, a way to ask the server again: it tells whether the answer has come
 */
export async function loadAsset(
  { name, url, fallback, type = 'json' }: Asset,
  suffix: string,
  take: (content: unknown) => void,
): Promise<(() => Promise<boolean>) | undefined> {
  const fetchFrom = (address: string, signal?: AbortSignal) =>
    httpRequest(address + suffix, type, { signal });
  const accept = (content: unknown) => {
    PARSERS[name]?.(content as never);
    take(content);
  };
  if (fallback === undefined) {
    await naming(url, async () => accept(await fetchFrom(url)));
    return undefined;
  }

  let hasCome = false;
  let request: Promise<boolean> | undefined;
  const askServer = () => {
    request ??= fetchFrom(url, AbortSignal.timeout(SERVER_LIMIT))
      .then(accept)
      .then(
        () => (hasCome = true),
        () => {
          request = undefined;
          return false;
        },
      );
    return request;
  };
  if (await within(askServer(), TIMEOUT)) return undefined;
  await naming(fallback, async () => {
    const content = await fetchFrom(fallback);
    if (!hasCome) accept(content);
  });
  return askServer;
}
