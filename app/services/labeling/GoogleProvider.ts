import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { CLOUD_DRIVES } from '../../tables/CLOUD_DRIVES.ts';
import type { FileBytes } from '../../utils/labeling/labelCipher.ts';
import { AbstractMetadataProvider, ProviderError, type ProviderHost } from './AbstractMetadataProvider.ts';
import { GoogleClient } from './GoogleClient.ts';
import { OAuthClient } from './OAuthClient.ts';

/** The application-data folder of the user's Google Drive. Files are kept as hexadecimal text. */
export class GoogleProvider extends AbstractMetadataProvider {
  readonly type = 'google';
  private readonly oauth: OAuthClient;
  private readonly client: GoogleClient;
  /** The file that was last read for each name, or nothing when there was none. */
  private readonly found = new Map<string, string | undefined>();

  constructor(host: ProviderHost, token?: string) {
    super();
    this.oauth = new OAuthClient(CLOUD_DRIVES.google, host, token);
    this.client = new GoogleClient(this.oauth);
  }

  isConnected() {
    return !!this.oauth.token;
  }

  protected signIn(signal: AbortSignal) {
    return this.oauth.signIn(signal);
  }

  protected signOut() {
    return this.client.revoke();
  }

  protected async describe() {
    const token = this.oauth.requireToken();
    return { type: this.type, isCloud: true, token, user: await this.client.getUserName() } as const;
  }

  protected async read(name: string) {
    const download = async () => {
      const id = await this.client.getIdByName(name);
      this.found.set(name, id);
      return id && this.client.get(id);
    };
    const text = await download().catch((error) => {
      // The file may have been made anew, under another id.
      if (!(error instanceof ProviderError) || error.code !== 'NOT_FOUND_ERROR') throw error;
      this.client.forget(name);
      return download();
    });
    if (!text) return undefined;
    if (text.length % 2 || /[^\da-f]/i.test(text)) throw new Error('The label file is damaged');
    return hexToBytes(text);
  }

  protected async write(name: string, bytes: FileBytes) {
    // What was read has to be replaced, and not a second file of that name.
    const id = this.found.has(name) ? this.found.get(name) : await this.client.getIdByName(name);
    const content = bytesToHex(bytes);
    if (id) await this.client.update(name, content, id);
    else this.found.set(name, await this.client.create(name, content));
  }
}
