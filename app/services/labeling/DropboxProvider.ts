/*
 * Keeps label files in Dropbox over its HTTP API. The operations of the base class send their
 * calls through a shared OAuthClient, which holds the token. Failed answers go through readError,
 * which makes a ProviderError that the base class turns into a result. Only read treats one kind
 * of failure, a missing file, as a normal outcome.
 */
import { CLOUD_DRIVES } from '../../tables/CLOUD_DRIVES.ts';
import type { FileBytes } from '../../utils/labeling/labelCipher.ts';
import {
  AbstractMetadataProvider,
  type MetadataProviderErrorCode,
  ProviderError,
  type ProviderHost,
} from './AbstractMetadataProvider.ts';
import { OAuthClient } from './OAuthClient.ts';

const { api, contentApi } = CLOUD_DRIVES.dropbox;

/** Files are written to the first. An account may still hold them in the second. */
const FOLDERS = ['/', '/apps/brenik/'];

const ERROR_CODES: Record<number, MetadataProviderErrorCode> = {
  400: 'BAD_INPUT_ERROR',
  401: 'AUTH_ERROR',
  403: 'ACCESS_ERROR',
  409: 'RATE_LIMIT_ERROR',
  429: 'RATE_LIMIT_ERROR',
};

/**
 * Consumes the body, so call it once per response. A body that isn't JSON still gives an error,
 * with a message made from the status.
 */
const readError = async (response: Response) => {
  const { status } = response;
  const body = await response.json().catch(() => undefined);
  // user_message may be an object with a text or a plain string; the type check skips it in the
  // first case.
  const message = [
    body?.user_message?.text,
    body?.user_message,
    body?.error_description,
    body?.error_summary,
  ].find((text) => text && typeof text === 'string');
  const code = status >= 500 ? 'PROVIDER_ERROR' : (ERROR_CODES[status] ?? 'OTHER_ERROR');
  // For example, 409 with "path/not_found/.." means a missing file. Without a body the summary
  // becomes "undefined", which doesn't match.
  return {
    error: new ProviderError(code, message ?? `Dropbox has a fault (${status})`),
    isNotFound: status === 409 && String(body?.error_summary).startsWith('path/not_found'),
  };
};

/** Whatever stands in between may answer 200 with a page of its own: only JSON counts as success. */
const readAnswer = async (response: Response) => {
  if (!response.ok) throw (await readError(response)).error;
  return response.json();
};

/** The application's folder of the user's Dropbox. */
export class DropboxProvider extends AbstractMetadataProvider {
  readonly type = 'dropbox';
  private readonly oauth: OAuthClient;

  constructor(host: ProviderHost, token?: string) {
    super();
    this.oauth = new OAuthClient(CLOUD_DRIVES.dropbox, host, token);
  }

  isConnected() {
    return !!this.oauth.token;
  }

  protected signIn(signal: AbortSignal) {
    return this.oauth.signIn(signal);
  }

  protected async signOut() {
    const response = await this.oauth.call(`${api}/auth/token/revoke`, { method: 'POST' });
    if (!response.ok) throw (await readError(response)).error;
  }

  protected async describe() {
    const token = this.oauth.requireToken();
    const { name } = await readAnswer(
      await this.oauth.call(`${api}/users/get_current_account`, { method: 'POST' }),
    );
    return { type: this.type, isCloud: true, token, user: String(name.given_name) } as const;
  }

  // By path, not by search: the index lags behind, and would miss a new file.
  protected async read(name: string) {
    // The first folder that has the file wins, so at most one file is returned. Any failure other
    // than a missing file throws, since an empty list would let a save replace labels that exist.
    for (const folder of FOLDERS) {
      const response = await this.oauth.call(`${contentApi}/files/download`, {
        method: 'POST',
        headers: { 'Dropbox-API-Arg': JSON.stringify({ path: folder + name }) },
      });
      if (response.ok) return [new Uint8Array(await response.arrayBuffer())];
      const { error, isNotFound } = await readError(response);
      if (!isNotFound) throw error;
    }
    return [];
  }

  protected async write(name: string, body: FileBytes) {
    const headers = {
      'Content-Type': 'application/octet-stream',
      'Dropbox-API-Arg': JSON.stringify({ path: `/${name}`, mode: 'overwrite' }),
    };
    // The answer is read although its content isn't needed: a page that isn't JSON must not pass
    // for a finished upload.
    await readAnswer(await this.oauth.call(`${contentApi}/files/upload`, { method: 'POST', headers, body }));
  }
}
