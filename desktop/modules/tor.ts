/*
 * Joins the stored Tor settings, the proxy and the Tor program. A change is saved, read back from
 * the store and applied: the proxy is set at once, while starting, stopping and status answers
 * wait their turn in one queue. When a start fails, the program is stopped but the proxy stays,
 * and the user is asked how to go on; the answer takes the same way as any other change.
 */
import { app, hasSwitch, logger } from '../environment.ts';
import { parseHostAndPort } from '../network/parseHostAndPort.ts';
import { TorProcess } from '../processes/TorProcess.ts';
import { ipc } from '../shell/index.ts';
import type { TorSettings } from '../storage/createStore.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const OWN_ADDRESS = '127.0.0.1:9050';

const usesOwnTor = ({ running, address }: TorSettings) => running && address === OWN_ADDRESS;

const enter: ModuleEntry = ({ mainWindow, store }) => {
  let changes = Promise.resolve();
  /** One after the other, so that quick changes leave one program, or none. */
  const enqueue = (step: () => void | Promise<void>) => {
    changes = changes.then(step);
    return changes;
  };
  const tor = new TorProcess(() => void enqueue(watchStart));
  /** Our Tor was started and not stopped since; after a crash it is about to come back. */
  let isStarted = false;
  /** Tor is wanted and can't be had. The proxy stays, so that nothing leaves until the user has decided. */
  let hasFailed = false;

  const setProxy = ({ running, address }: TorSettings) => {
    logger.info('tor', `Setting proxy rules to "${running ? `socks5://${address}` : ''}"`);
    // With a damaged address nothing may leave: a direct connection would give the user away.
    app.setProxy(running ? (parseHostAndPort(address) ?? 'blocked') : 'direct');
  };

  const stop = () => {
    isStarted = false;
    return tor.stop();
  };

  const askHowToGoOn = async (failure: string, start = 'Try again') => {
    const choice = await app.showMessageBox({
      message: `${failure}\n\nOrvel stays offline until Tor runs, or until you go on without it.`,
      buttons: ['Stay offline', start, 'Go on without Tor'],
    });
    // Choice 0 leaves settings and proxy as they are. Choice 1 saves `running` as true and so
    // starts anew; choice 2 saves false, which makes the connection direct.
    if (choice > 0) await change({ running: choice === 1 });
  };

  const watchStart = async () => {
    const isWanted = () => isStarted && !app.isEnding && usesOwnTor(store.getTorSettings());
    const failure = await tor.findFailure(isWanted);
    if (!failure) return;
    logger.error('tor', failure);
    hasFailed = true;
    await stop();
    mainWindow.send('tor/status', false);
    // Not awaited: this runs as a step of the queue, and the answer adds another step. Waiting for
    // it here would hold up the queue for good.
    void askHowToGoOn(failure);
  };

  const follow = async (settings: TorSettings) => {
    hasFailed = false;
    if (usesOwnTor(settings)) {
      isStarted = true;
      if (!(await tor.status()).process) await tor.start();
      // Called directly for the same reason: a step that waits for a later one never ends.
      await watchStart();
    } else if (isStarted) await stop();
    // After a failure `watchStart` has already sent false, which a true from the settings would
    // contradict.
    if (!hasFailed) mainWindow.send('tor/status', settings.running);
  };

  const apply = (settings: TorSettings) => {
    // Set before the queue is entered, so requests have the new route even while earlier steps are
    // still going on.
    setProxy(settings);
    return enqueue(() => follow(settings));
  };

  const save = (settings: TorSettings) => {
    try {
      store.setTorSettings(settings);
    } catch (error) {
      logger.error('tor', `Settings not saved: ${(error as Error).message}`);
      const message =
        "The Tor setting couldn't be saved, so it may be lost when you quit Orvel. Is the disk full?";
      void app.showMessageBox({ message, buttons: ['Close'] });
    }
  };

  const change = (fields: Partial<TorSettings>) => {
    save({ ...store.getTorSettings(), ...fields });
    return apply(store.getTorSettings());
  };

  ipc.on('tor/toggle', (running) => {
    logger.info('tor', `Toggling ${running ? 'ON' : 'OFF'}`);
    void change({ running: running === true });
  });
  ipc.on('tor/set-address', (address) => {
    // The same address again ends here, so it neither saves nor queues anything.
    if (address === store.getTorSettings().address) return;
    if (typeof address !== 'string' || !parseHostAndPort(address)) {
      logger.error('tor', 'Address refused: it has to be a host, a colon and a port');
      return;
    }
    logger.debug('tor', `Changed address to ${address}`);
    void change({ address });
  });
  ipc.on('tor/get-status', () =>
    enqueue(() => {
      const isOn = store.getTorSettings().running && !hasFailed;
      logger.debug('tor', `Getting status (${isOn ? 'ON' : 'OFF'})`);
      mainWindow.send('tor/status', isOn);
    }),
  );
  ipc.handle('tor/get-address', () => {
    const { address } = store.getTorSettings();
    logger.debug('tor', `Getting address (${address})`);
    return address;
  });
  app.onQuit(() => {
    logger.info('tor', 'Stopping (app quit)');
    void tor.stop();
  });

  if (hasSwitch('tor')) {
    logger.info('tor', 'Tor enabled by command line option.');
    const settings = store.getTorSettings();
    if (!settings.running || store.hasLostTorSettings()) save({ ...settings, running: true });
  }
  if (!store.hasLostTorSettings()) return apply(store.getTorSettings());
  // Nothing leaves before a route is set.
  hasFailed = true;
  logger.error('tor', 'The settings are damaged');
  void askHowToGoOn("The settings are damaged, so it isn't known whether you use Tor.", 'Use Tor');
};

export default enter;
