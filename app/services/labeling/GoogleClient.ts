import { CLOUD_DRIVES } from '../../tables/CLOUD_DRIVES.ts';
import { MULTIPART_BOUNDARY } from '../../tables/RENDERER_CONSTANTS.ts';
import { type MetadataProviderErrorCode, ProviderError } from './AbstractMetadataProvider.ts';
import type { OAuthClient } from './OAuthClient.ts';

interface Page {
  files: { id: string; name: string }[];
  nextPageToken?: string;
}

const { api, revokeEndpoint } = CLOUD_DRIVES.google;
const FOLDER = 'appDataFolder';
const MIME_TYPE = 'text/plain;charset=UTF-8';

const ERROR_CODES: Record<number, MetadataProviderErrorCode> = {
  401: 'AUTH_ERROR',
  404: 'NOT_FOUND_ERROR',
  429: 'RATE_LIMIT_ERROR',
};

const checkAnswer = async (response: Response) => {
  const { ok, status } = response;
  if (ok) return response;
  const body = await response.json().catch(() => undefined);
  const code = status >= 500 ? 'PROVIDER_ERROR' : (ERROR_CODES[status] ?? 'OTHER_ERROR');
  throw new ProviderError(code, body?.error?.message ?? `Google Drive has a fault (${status})`);
};

const getWriteBody = (metadata: object, content: string) => {
  const part = (type: string, text: string) =>
    `\r\n--${MULTIPART_BOUNDARY}\r\nContent-Type: ${type}\r\n\r\n${text}`;
  const parts = part('application/json', JSON.stringify(metadata)) + part(MIME_TYPE, content);
  return `${parts}\r\n--${MULTIPART_BOUNDARY}--`;
};

/** The few calls of the Drive API that labels need. Drive knows files by their ids, not by their names. */
export class GoogleClient {
  private readonly oauth: OAuthClient;
  /** Files made here, by name, until Drive lists them. */
  private readonly created = new Map<string, string>();
  private lastListing: Promise<unknown> = Promise.resolve();
  private nextListing?: Promise<Map<string, string[]>>;

  constructor(oauth: OAuthClient) {
    this.oauth = oauth;
  }

  async revoke(): Promise<void> {
    const { token } = this.oauth;
    if (!token) return;
    this.oauth.token = undefined;
    // In the body, since addresses get into logs.
    const body = new URLSearchParams({ token });
    await checkAnswer(await this.oauth.send(revokeEndpoint, { method: 'POST', body }));
  }

  async getUserName(): Promise<string> {
    const { user } = await (await this.call('/drive/v3/about?fields=user')).json();
    return user.displayName;
  }

  async get(id: string): Promise<string> {
    return (await this.call(`/drive/v3/files/${encodeURIComponent(id)}?alt=media`)).text();
  }

  /** Gives the new file's id. */
  async create(name: string, content: string): Promise<string> {
    const metadata = { name, mimeType: MIME_TYPE, parents: [FOLDER] };
    const { id } = await this.upload('POST', '', metadata, content);
    this.created.set(name, id);
    return id;
  }

  async update(name: string, content: string, id: string): Promise<void> {
    await this.upload('PATCH', `/${encodeURIComponent(id)}`, { name, mimeType: MIME_TYPE }, content);
  }

  /** A file made here may be gone before it was ever listed. */
  forget(name: string): void {
    this.created.delete(name);
  }

  /** Two computers can make files of one name at the same time. The one written last is at the end. */
  async getIdsByName(name: string): Promise<string[]> {
    // Callers share a listing only until it starts: one under way may miss the newest file.
    this.nextListing ??= this.lastListing.then(() => {
      this.nextListing = undefined;
      return this.list();
    });
    const listing = this.nextListing;
    this.lastListing = listing.catch(() => {});
    return (await listing).get(name) ?? [];
  }

  private async list(): Promise<Map<string, string[]>> {
    const files: Page['files'] = [];
    let pageToken: string | undefined;
    do {
      const query = new URLSearchParams({
        spaces: FOLDER,
        orderBy: 'modifiedTime',
        pageSize: '1000',
        ...(pageToken && { pageToken }),
      });
      const page: Page = await (await this.call(`/drive/v3/files?${query}`)).json();
      if (!Array.isArray(page.files)) throw new Error('Google Drive has sent no list of files');
      files.push(...page.files);
      pageToken = page.nextPageToken;
    } while (pageToken);

    const ids = new Map<string, string[]>();
    for (const { name, id } of files) ids.set(name, [...(ids.get(name) ?? []), id]);
    if (ids.size < files.length) {
      console.warn(
        'There are multiple files with the same name in Google Drive. This may happen as a result of race condition bug in application.',
      );
    }
    for (const [name, id] of this.created)
      if (ids.get(name)?.includes(id)) this.created.delete(name);
      else ids.set(name, [...(ids.get(name) ?? []), id]);
    return ids;
  }

  private async upload(method: string, path: string, metadata: object, content: string) {
    const response = await this.call(`/upload/drive/v3/files${path}?uploadType=multipart`, {
      method,
      headers: { 'Content-Type': `multipart/related; boundary="${MULTIPART_BOUNDARY}"` },
      body: getWriteBody(metadata, content),
    });
    // Whatever stands in between may answer 200 with a page of its own.
    return (await response.json()) as { id: string };
  }

  private async call(path: string, init?: Parameters<OAuthClient['call']>[1]) {
    return checkAnswer(await this.oauth.call(api + path, init));
  }
}
