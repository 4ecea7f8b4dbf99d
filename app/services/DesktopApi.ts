import type { UpdateError, UpdateInfo, UpdateProgress } from '../state/DesktopUpdateState.ts';

export type DesktopAnswer<Success = unknown> =
  ({ success: true } & Success) | { success: false; error: string };

/** What the main process tells the page, with the value that comes along. */
export interface DesktopEvents {
  'oauth/response': { search?: string; hash?: string };
  /** Where a provider's page has led back to, while the page for it is open already. */
  'buy/return': string;
  'spend/message': { origin?: string; data?: string };
  'tor/status': boolean;
  'protocol/open': string;
  'update/enable': undefined;
  'update/allow-prerelease': boolean;
  'update/new-version-first-run': string;
  'update/checking': { isManualCheck: boolean };
  'update/available': UpdateInfo;
  'update/not-available': UpdateInfo;
  'update/downloading': UpdateProgress;
  'update/downloaded': UpdateInfo;
  'update/error': UpdateError;
  /** The whole path of a saved file, else its name. */
  'download/ended': { file: string; isSaved: boolean };
}

/** The page's only way to the main process. */
export interface DesktopApi {
  on<Channel extends keyof DesktopEvents>(
    channel: Channel,
    hear: (value: DesktopEvents[Channel]) => void,
  ): void;
  once: DesktopApi['on'];
  removeAllListeners(channel: keyof DesktopEvents): void;

  appRestart(): void;
  appFocus(): void;
  clientReady(): void;
  clearStore(): void;
  /** Deletes all that the page has stored before the program starts again. */
  clearProfile(): void;
  /** The same for what the page has stored outside of buckets. */
  clearOldDatabase(): void;
  themeChange(theme: 'light' | 'dark'): void;
  themeSystem(): void;

  checkForUpdates(isManual: boolean): void;
  downloadUpdate(): void;
  cancelUpdate(): void;
  installUpdate(): void;
  allowPrerelease(value: boolean): void;

  /** Asks for the event "tor/status". */
  getStatus(): void;
  toggleTor(running: boolean): void;
  setTorAddress(address: string): void;
  getTorAddress(): Promise<string>;

  /** The content is hexadecimal; a file that doesn't exist has none. */
  metadataRead(request: { file: string }): Promise<DesktopAnswer<{ payload?: string }>>;
  metadataWrite(request: { file: string; content: string }): Promise<DesktopAnswer>;
  sealText(text: string): Promise<DesktopAnswer<{ payload: string }>>;
  unsealText(sealed: string): Promise<DesktopAnswer<{ payload: string }>>;

  getHttpReceiverAddress(route: string): Promise<string | undefined>;
  /** Lets the browser bring the application to this address of the receiver, once. */
  expectReturn(link: string): void;
  installUdevRules(): Promise<DesktopAnswer>;
}

/** Absent in a plain browser. */
export const findDesktopApi = (): DesktopApi | undefined =>
  (globalThis as { desktopApi?: DesktopApi }).desktopApi;

/** In a plain browser it loads the page anew. */
export const restartProgram = (desktop = findDesktopApi()): void =>
  desktop ? desktop.appRestart() : location.reload();
