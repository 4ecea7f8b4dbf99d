/*
 * Stores label files through the desktop API, which carries their bytes as hexadecimal text. An
 * answer without success becomes a ProviderError, which the base class turns into a failed result.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import type { FileBytes } from '../../utils/labeling/labelCipher.ts';
import type { DesktopApi } from '../DesktopApi.ts';
import { AbstractMetadataProvider, ProviderError, type ProviderHost } from './AbstractMetadataProvider.ts';

/** A folder of the main process. */
export class FileSystemProvider extends AbstractMetadataProvider {
  readonly type = 'fileSystem';
  private readonly host: ProviderHost;

  constructor(host: ProviderHost) {
    super();
    this.host = host;
  }

  /**
   * Looked up at each use, so the provider can be constructed without a desktop API; only reading
   * and writing then fail.
   */
  private get desktop(): DesktopApi {
    if (!this.host.desktop) throw new ProviderError('PROVIDER_ERROR', 'desktopApi not available');
    return this.host.desktop;
  }

  isConnected() {
    // There is no account to sign in to, so signIn and signOut have nothing to do.
    return true;
  }

  protected async signIn() {}

  protected async signOut() {}

  protected async describe() {
    return { type: this.type, isCloud: false, token: '', user: '' } as const;
  }

  protected async read(file: string) {
    const answer = await this.desktop.metadataRead({ file });
    if (!answer.success) throw new ProviderError('PROVIDER_ERROR', answer.error);
    // Only an undefined payload means that there is no file. An empty text is a file of zero
    // bytes.
    return answer.payload === undefined ? [] : [hexToBytes(answer.payload)];
  }

  protected async write(file: string, content: FileBytes) {
    const answer = await this.desktop.metadataWrite({ file, content: bytesToHex(content) });
    if (!answer.success) throw new ProviderError('PROVIDER_ERROR', answer.error);
  }
}
