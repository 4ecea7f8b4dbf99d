export type Fetch = (url: string, options: RequestInit) => Promise<Response>;

export interface RequestOptions {
  url: string;
  method: 'GET' | 'POST';
  /** Sent as it is when it is text, else as JSON. */
  body?: string | object;
  /** Ends the request, with the signal's reason. */
  signal?: AbortSignal;
  /** Milliseconds after which the request fails; without them it waits for as long as the other side does. */
  timeout?: number;
  /** The request goes out although the page is closing. */
  keepalive?: boolean;
}

let fetchUsed: Fetch = (url, options) => fetch(url, options);

/** Replaces the function that every request goes through. */
export const setFetch = (replacement: Fetch) => {
  fetchUsed = replacement;
};

/** Sent as bytes, so that no Content-Type goes with it. */
const toBytes = (body: string | object) =>
  new TextEncoder().encode(typeof body === 'string' ? body : JSON.stringify(body));

const parse = (text: string): unknown => {
  if (!/^\s*[[{]/.test(text)) return text;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
};

const errorText = (reply: unknown, status: number) => {
  const text = typeof reply === 'object' ? (reply as { error?: unknown }).error : reply;
  return typeof text === 'string' && text ? text : `The request failed with status ${status}.`;
};

const exchange = async ({ url, method, body, signal, keepalive }: RequestOptions) => {
  const response = await fetchUsed(url, {
    keepalive,
    method,
    signal,
    body: body === undefined ? undefined : toBytes(body),
  });
  const reply = parse(await response.text());
  if (!response.ok) throw new Error(errorText(reply, response.status));
  return reply;
};

/** Gives the reply's JSON object or list, or its text; an error status fails with the text of the other side. */
export const request = ({ signal, timeout, ...options }: RequestOptions): Promise<unknown> =>
  new Promise((resolve, reject) => {
    const controller = new AbortController();
    // A replaced fetch may bring a signal of its own: the end doesn't rely on ours alone.
    const end = (reason: unknown) => {
      reject(reason);
      controller.abort(reason);
    };
    const abort = () => end(signal?.reason);
    const timer =
      timeout &&
      setTimeout(() => end(new Error(`${options.url} didn't answer within ${timeout / 1000} s.`)), timeout);
    signal?.addEventListener('abort', abort);
    exchange({ ...options, signal: controller.signal })
      .then(resolve, reject)
      .finally(() => {
        clearTimeout(timer);
        signal?.removeEventListener('abort', abort);
      });
  });
