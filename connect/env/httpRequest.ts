/** What `process.getBuiltinModule` gives; a page has no such function, and its build no file system. */
interface FileSystem {
  readFile(path: URL): Promise<Uint8Array>;
}

const ownAddress = import.meta.url;

/**
 * Where relative addresses start: at the page, or without one at the folder that is laid beside the page when
 * it is built. An absolute result doesn't depend on the route that the address bar happens to show.
 */
const resolve = (address: string): URL =>
  new URL(address, globalThis.location?.href ?? new URL('../public/', ownAddress).href);

/** Node's own `fetch` knows no files. */
const readFile = async (file: URL, failure: unknown): Promise<Response> => {
  const fs = globalThis.process?.getBuiltinModule?.('node:fs/promises') as FileSystem | undefined;
  if (!fs || file.protocol !== 'file:') throw failure;
  try {
    return new Response((await fs.readFile(file)) as BodyInit);
  } catch {
    return new Response(null, { status: 404, statusText: 'Not Found' });
  }
};

/** What a request of each type gives. */
export interface ReplyTypes {
  // biome-ignore lint/suspicious/noExplicitAny: whoever asks for a document knows its form
  json: any;
  binary: Uint8Array;
  text: string;
}

export async function httpRequest<Type extends keyof ReplyTypes = 'text'>(
  address: string,
  type: Type = 'text' as Type,
  options: { signal?: AbortSignal } = {},
): Promise<ReplyTypes[Type]> {
  const url = resolve(address);
  const reply = await fetch(url.href, { credentials: 'same-origin', signal: options.signal }).catch(
    (failure: unknown) => readFile(url, failure),
  );
  if (!reply.ok) throw new Error(`httpRequest error: ${address} ${reply.statusText}`);

  if (type === 'binary') return new Uint8Array(await reply.arrayBuffer()) as ReplyTypes[Type];
  const text = await reply.text();
  return type === 'json' ? JSON.parse(text) : text;
}
