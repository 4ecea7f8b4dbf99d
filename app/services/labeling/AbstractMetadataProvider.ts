import type { MetadataProviderDetails } from '../../state/MetadataState.ts';
import type { FileBytes } from '../../utils/labeling/labelCipher.ts';
import type { DesktopApi } from '../DesktopApi.ts';

export type MetadataProviderType = MetadataProviderDetails['type'];

export type MetadataProviderErrorCode =
  | 'NOT_FOUND_ERROR'
  | 'AUTH_ERROR'
  | 'BAD_INPUT_ERROR'
  | 'RATE_LIMIT_ERROR'
  | 'ACCESS_ERROR'
  | 'PROVIDER_ERROR'
  | 'OTHER_ERROR';

export interface ProviderFailure {
  success: false;
  code: MetadataProviderErrorCode;
  error: string;
}

export type ProviderResult<Payload = void> = { success: true; payload: Payload } | ProviderFailure;

/** What the providers reach the world through. */
export interface ProviderHost {
  desktop?: DesktopApi;
  fetch(url: string, init: RequestInit): Promise<Response>;
  /** The desktop shell hands the address to the system's browser, and gives no window. */
  openWindow(url: string): { closed: boolean } | null;
}

export class ProviderError extends Error {
  readonly code: MetadataProviderErrorCode;

  constructor(code: MetadataProviderErrorCode, message: string) {
    super(message);
    this.code = code;
  }
}

/** What an operation gives or throws, as a result. */
export const toResult = async <Payload>(
  operation: () => Promise<Payload>,
): Promise<ProviderResult<Payload>> => {
  try {
    return { success: true, payload: await operation() };
  } catch (error) {
    const code = error instanceof ProviderError ? error.code : 'OTHER_ERROR';
    return { success: false, code, error: (error instanceof Error && error.message) || 'unknown error' };
  }
};

const EXTENSION = '.mtdt';

/** A place for label files. Its public operations never reject. */
export abstract class AbstractMetadataProvider {
  abstract readonly type: MetadataProviderType;

  abstract isConnected(): boolean;
  protected abstract signIn(signal: AbortSignal): Promise<void>;
  protected abstract signOut(): Promise<void>;
  protected abstract describe(): Promise<MetadataProviderDetails>;
  /**
   * All files of that name, the one written last at the end. Gives none only when there surely is none: a save would
   * replace it.
   */
  protected abstract read(name: string): Promise<FileBytes[]>;
  protected abstract write(name: string, content: FileBytes): Promise<void>;

  /** Waits for the user's sign-in until the signal ends it. */
  connect(signal: AbortSignal) {
    return toResult(() => this.signIn(signal));
  }

  /** Revokes the token. */
  disconnect() {
    return toResult(() => this.signOut());
  }

  getProviderDetails() {
    return toResult(() => this.describe());
  }

  getFileContents(fileId: string) {
    return toResult(() => this.read(fileId + EXTENSION));
  }

  setFileContent(fileId: string, content: FileBytes) {
    return toResult(() => this.write(fileId + EXTENSION, content));
  }
}
