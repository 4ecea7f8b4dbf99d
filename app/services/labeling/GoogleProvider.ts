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
    const download = async (forceReload: boolean) => {
      const id = await this.client.getIdByName(name, forceReload);
      return id && this.client.get(id);
    };
    const text = await download(false).catch((error) => {
      // The file may have been made anew, under another id.
      if (error instanceof ProviderError && error.code === 'NOT_FOUND_ERROR') return download(true);
      throw error;
    });
    if (!text) return undefined;
    if (text.length % 2 || /[^\da-f]/i.test(text)) throw new Error('The label file is damaged');
    return hexToBytes(text);
  }

  protected async write(name: string, bytes: FileBytes) {
    const id = await this.client.getIdByName(name, true);
    const content = bytesToHex(bytes);
    await (id ? this.client.update(name, content, id) : this.client.create(name, content));
  }
}
