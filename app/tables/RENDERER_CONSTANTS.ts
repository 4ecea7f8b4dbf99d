import type { AccountType } from './NETWORKS.ts';

/** Written in by the build; tests run without one. */
declare const __VERSION__: string | undefined;
declare const __COMMIT__: string | undefined;
export const APP_VERSION = typeof __VERSION__ === 'undefined' ? '22.1.0' : __VERSION__;
export const COMMIT_HASH = typeof __COMMIT__ === 'undefined' ? '' : __COMMIT__;

/** Paths that only developers need are off. */
export const isDev = false;

/** Of a network's row that names none. */
export const DEFAULT_ACCOUNT_TYPE: AccountType = 'normal';

/** The label of a new wallet. */
export const DEFAULT_DEVICE_LABEL = 'My Brenik';
export const DEFAULT_PASSPHRASE_PROTECTION = true;

/** The window in which users sign in to their cloud drive. */
export const OAUTH_POPUP_NAME = 'AuthPopup';
export const OAUTH_POPUP_FEATURES =
  'width=600,height=720,dialog=yes,dependent=yes,scrollbars=yes,location=yes';

/** Parts the pieces of an upload to a cloud drive. */
export const MULTIPART_BOUNDARY = '-------314159265358979323846';

/** Where the Tor that comes with the application listens. */
export const DEFAULT_TOR_ADDRESS = '127.0.0.1:9050';
