/*
 * Sends one request without a body to a loopback port and collects the status and full text of the
 * answer, so that a caller can tell what listens there.
 */
import { type IncomingMessage, request } from 'node:http';

const TIMEOUT = 3000;

export interface ProbeAnswer {
  status: number;
  statusText: string;
  body: string;
}

const read = async (response: IncomingMessage): Promise<ProbeAnswer> => {
  let body = '';
  for await (const part of response.setEncoding('utf8')) body += part;
  return { status: response.statusCode ?? 0, statusText: response.statusMessage ?? '', body };
};

/** Asks a port of this machine for its path "/". */
export const probe = (
  port: number,
  method: 'GET' | 'POST',
  headers: Record<string, string> = {},
): Promise<ProbeAnswer> =>
  new Promise((resolve, reject) => {
    const signal = AbortSignal.timeout(TIMEOUT);
    const asked = request({ host: '127.0.0.1', port, path: '/', method, headers, signal }, (response) => {
      read(response).then(resolve, reject);
    });
    // A status such as 501 still resolves; a refused connection or a timeout before the response
    // rejects here.
    asked.on('error', reject);
    asked.end();
  });
