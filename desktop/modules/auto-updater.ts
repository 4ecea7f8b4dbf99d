/*
 * Connects the updater with the page, the stored settings and the application's quitting. With the
 * updater switched off, or without a packed program, it ends before registering a handler.
 * Otherwise messages from the page drive checking, downloading, cancelling and installing, and the
 * updater reports back through the window. The settings carry the pre-release choice, the version
 * last run and the mark of a failed installation over to the next launch.
 */
import { join } from 'node:path';
import { SocksProxyAgent } from 'socks-proxy-agent';
import { app, hasSwitch, logger, packedFile, userDataPath } from '../environment.ts';
import { ipc } from '../shell/index.ts';
import { TOPIC, Updater, yesNo } from '../updater/Updater.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const enter: ModuleEntry = ({ mainWindow, store }) => {
  if (hasSwitch('disable-updater')) return logger.info(TOPIC, 'Disabled via command line parameter');
  if (!packedFile) return logger.warn(TOPIC, 'APPIMAGE is not defined, skipping auto updater');
  const { feed, publicKey } = __UPDATES__;
  if (!publicKey) throw new Error('APP_PUBKEY is undefined.');

  const updater = new Updater({
    feed,
    publicKey,
    version: __VERSION__,
    program: packedFile,
    downloadedFile: join(userDataPath, 'update.run'),
    // The page's own way out: through Tor when that is on, and nowhere when Tor fails.
    agent: new SocksProxyAgent(`socks5h://127.0.0.1:${app.proxyPort}`),
    logger,
    send: (channel, payload) => mainWindow.send(channel, payload),
  });
  // The switch outweighs the stored choice and is not saved by this line.
  updater.allowPrerelease = hasSwitch('pre-release') || store.getUpdateSettings().allowPrerelease;
  logger.info(TOPIC, `Is looking for pre-releases? (${yesNo(updater.allowPrerelease)})`);

  mainWindow.on('loaded', () => {
    mainWindow.send('update/allow-prerelease', updater.allowPrerelease);
    mainWindow.send('update/enable');
    // The mark is taken out here, so the settings handed back to the store below no longer contain
    // it.
    const { installationFailed, ...settings } = store.getUpdateSettings();
    if (installationFailed)
      mainWindow.send('update/error', { message: 'Not installed at the last quit', isInstallation: true });
    const before = settings.savedCurrentVersion;
    logger.debug(
      TOPIC,
      `version of application before this launch: ${before}, current app version: ${__VERSION__}`,
    );
    // Nothing is sent when no earlier version was saved or when the version is unchanged.
    if (before && before !== __VERSION__) mainWindow.send('update/new-version-first-run', __VERSION__);
    store.setUpdateSettings({ ...settings, savedCurrentVersion: __VERSION__ });
  });

  // A literal true alone counts as a manual check; whatever else the page sends is taken as
  // automatic.
  ipc.on('update/check', (isManual) => updater.check(isManual === true));
  ipc.on('update/download', () => updater.download());
  ipc.on('update/cancel', () => updater.cancel());
  ipc.on('update/install', () => {
    logger.info(TOPIC, 'Installation request');
    if (!updater.install()) return;
    void app.restart();
    // A restart runs no quit steps. One with a full disk goes on all the same.
    store.setWinBounds(mainWindow.bounds);
  });
  ipc.on('update/allow-prerelease', (value) => {
    // A missing value counts as consent; false alone turns pre-releases off.
    const allowPrerelease = value !== false;
    logger.info(TOPIC, `${allowPrerelease ? 'allow' : 'disable'} prerelease!`);
    store.setUpdateSettings({ ...store.getUpdateSettings(), allowPrerelease });
    updater.allowPrerelease = allowPrerelease;
    mainWindow.send('update/allow-prerelease', allowPrerelease);
  });
  app.onQuit(() => {
    // A ready update is installed at quit. If that fails, the mark is stored, and the loaded
    // handler reports it at the next launch.
    if (!updater.isReady || updater.install()) return;
    store.setUpdateSettings({ ...store.getUpdateSettings(), installationFailed: true });
  });
};

export default enter;
