/** Written in by the build; tests run without one. */
declare const __DRIVE_CLIENTS__: { dropbox: string; google: string; googleSecret: string } | undefined;

const CLIENT_IDS =
  typeof __DRIVE_CLIENTS__ === 'undefined'
    ? { dropbox: 'test', google: 'test', googleSecret: 'test' }
    : __DRIVE_CLIENTS__;

export interface CloudDrive {
  name: string;
  /** Tells the drive which application asks. Empty in a build that was given none. */
  clientId: string;
  /** Of an application that people install it is public: the drive just wants to hear it. */
  clientSecret?: string;
  signInPage: string;
  /** What the page is asked for beside a code. Both ask for a refresh token, each in its own words. */
  signInQuery: Record<string, string>;
  tokenEndpoint: string;
}

export const CLOUD_DRIVES = {
  dropbox: {
    name: 'Dropbox',
    clientId: CLIENT_IDS.dropbox,
    signInPage: 'https://www.dropbox.com/oauth2/authorize',
    signInQuery: { token_access_type: 'offline' },
    tokenEndpoint: 'https://api.dropboxapi.com/oauth2/token',
    api: 'https://api.dropboxapi.com/2',
    contentApi: 'https://content.dropboxapi.com/2',
  },
  google: {
    name: 'Google Drive',
    clientId: CLIENT_IDS.google,
    clientSecret: CLIENT_IDS.googleSecret,
    signInPage: 'https://accounts.google.com/o/oauth2/v2/auth',
    signInQuery: { scope: 'https://www.googleapis.com/auth/drive.appdata', access_type: 'offline' },
    tokenEndpoint: 'https://oauth2.googleapis.com/token',
    revokeEndpoint: 'https://oauth2.googleapis.com/revoke',
    api: 'https://www.googleapis.com',
  },
};
