/*
 * Fetches an address into memory over HTTP or HTTPS and calls itself for each redirect, up to
 * five. The caller's signal spans the whole chain, while the idle timeout starts anew with each
 * request.
 */
import { once } from 'node:events';
import { type Agent, get as getHttp, type IncomingMessage } from 'node:http';
import { get as getHttps } from 'node:https';

export interface DownloadOptions {
  agent: Agent;
  /** In bytes. */
  limit: number;
  signal: AbortSignal;
  /**
   * `total` is 0 when the server doesn't announce a length.
   */
  onProgress?(transferred: number, total: number): void;
}

/** Release services refuse requests that don't say who asks. */
const HEADERS = { 'User-Agent': 'Vexlon-Orvel' };
const IDLE_TIMEOUT = 60_000;
const MAX_REDIRECTS = 5;

/** The whole body at an address, or an error. */
export const download = async (address: string, options: DownloadOptions, redirects = 0): Promise<Buffer> => {
  const { agent, limit, signal, onProgress } = options;
  const url = new URL(address);
  const request = (url.protocol === 'http:' ? getHttp : getHttps)(url, { agent, signal, headers: HEADERS });
  request.setTimeout(IDLE_TIMEOUT, () => request.destroy(new Error('The server has stopped answering.')));
  // Once there is a response, its stream tells of errors.
  request.on('error', () => {});
  try {
    const [response] = (await once(request, 'response', { signal })) as [IncomingMessage];
    const { statusCode = 0, headers } = response;
    if (statusCode >= 300 && statusCode < 400 && headers.location && redirects < MAX_REDIRECTS)
      return await download(new URL(headers.location, url).href, options, redirects + 1);
    // A sixth redirect, or one without a location, ends here too.
    if (statusCode !== 200) throw new Error(`The server answered with status ${statusCode}.`);

    const total = Number(headers['content-length']) || 0;
    const chunks: Buffer[] = [];
    let transferred = 0;
    for await (const chunk of response) {
      transferred += chunk.length;
      // The announced size refuses a large file at its first chunk; the counted one catches a
      // server that announces less or nothing.
      if (Math.max(total, transferred) > limit) throw new Error('The file is too large.');
      chunks.push(chunk);
      onProgress?.(transferred, total);
    }
    return Buffer.concat(chunks);
  } finally {
    // Closes the connection on errors and redirects too, where the body is left unread.
    request.destroy();
  }
};
