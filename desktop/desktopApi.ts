import type { PageApi } from './shell/index.ts';

/** Everything that the page may say to the main process and hear from it. */
export const desktopApi = {
  name: 'desktopApi',
  events: [
    'oauth/response',
    'update/enable',
    'update/checking',
    'update/available',
    'update/not-available',
    'update/error',
    'update/downloading',
    'update/downloaded',
    'update/new-version-first-run',
    'update/allow-prerelease',
    'spend/message',
    'tor/status',
    'protocol/open',
    'download/ended',
  ],
  // These arrive before the page has drawn anything that could take them.
  keptEvents: ['protocol/open', 'update/enable', 'update/allow-prerelease', 'update/new-version-first-run'],
  messages: {
    appRestart: 'app/restart',
    appFocus: 'app/focus',
    checkForUpdates: 'update/check',
    downloadUpdate: 'update/download',
    installUpdate: 'update/install',
    cancelUpdate: 'update/cancel',
    allowPrerelease: 'update/allow-prerelease',
    themeChange: 'theme/change',
    themeSystem: 'theme/system',
    clientReady: 'client/ready',
    getStatus: 'tor/get-status',
    toggleTor: 'tor/toggle',
    setTorAddress: 'tor/set-address',
    clearStore: 'store/clear',
  },
  requests: {
    metadataRead: 'metadata/read',
    metadataWrite: 'metadata/write',
    sealText: 'secret/seal',
    unsealText: 'secret/unseal',
    getHttpReceiverAddress: 'server/request-address',
    getTorAddress: 'tor/get-address',
    installUdevRules: 'udev/install',
  },
} satisfies Omit<PageApi, 'origin'>;
