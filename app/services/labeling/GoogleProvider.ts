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
  /** The files that were last read for each name. */
  private readonly found = new Map<string, string[]>();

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
      const ids = await this.client.getIdsByName(name);
      return Promise.all(ids.map(async (id) => ({ id, text: await this.client.get(id) })));
    };
    const files = await download().catch((error) => {
      // A file may have been made anew, under another id.
      if (!(error instanceof ProviderError) || error.code !== 'NOT_FOUND_ERROR') throw error;
      this.client.forget(name);
      return download();
    });
    const whole = files.filter(({ text }) => text.length % 2 === 0 && !/[^\da-f]/i.test(text));
    if (files.at(-1) !== whole.at(-1)) throw new Error('The label file is damaged');
    this.found.set(
      name,
      whole.map(({ id }) => id),
    );
    return whole.flatMap(({ text }) => (text ? [hexToBytes(text)] : []));
  }

  protected async write(name: string, bytes: FileBytes) {
    // What was read has to be replaced, or a label that the user removes would come back from another file.
    const ids = this.found.get(name) ?? (await this.client.getIdsByName(name));
    const content = bytesToHex(bytes);
    for (const id of ids) await this.client.update(name, content, id);
    if (!ids.length) this.found.set(name, [await this.client.create(name, content)]);
  }
}
