import { app, hasSwitch, logger } from '../environment.ts';
import { parseHostAndPort } from '../network/parseHostAndPort.ts';
import { TorProcess } from '../processes/TorProcess.ts';
import { ipc } from '../shell/index.ts';
import type { ModuleEntry } from '../start/ModuleContext.ts';
import type { TorSettings } from '../storage/createStore.ts';

const OWN_ADDRESS = '127.0.0.1:9050';

const enter: ModuleEntry = ({ mainWindow, store }) => {
  const tor = new TorProcess();
  let changes = Promise.resolve();

  const setProxy = ({ running, address }: TorSettings) => {
    logger.info('tor', `Setting proxy rules to "${running ? `socks5://${address}` : ''}"`);
    // With a damaged address nothing may leave: a direct connection would give the user away.
    app.setProxy(running ? (parseHostAndPort(address) ?? 'blocked') : 'direct');
  };

  const follow = async ({ running, address }: TorSettings) => {
    const ownTor = running && address === OWN_ADDRESS;
    const status = await tor.status();
    if (ownTor && !status.process) await tor.start();
    else if (!ownTor && status.process) await tor.stop();
    mainWindow.send('tor/status', running);
  };

  const apply = (settings: TorSettings) => {
    setProxy(settings);
    // One after the other, so that quick changes leave one program, or none.
    changes = changes.then(() => follow(settings));
    return changes;
  };

  const change = (fields: Partial<TorSettings>) => {
    const settings = { ...store.getTorSettings(), ...fields };
    store.setTorSettings(settings);
    return settings;
  };

  ipc.on('tor/toggle', (running) => {
    logger.info('tor', `Toggling ${running ? 'ON' : 'OFF'}`);
    void apply(change({ running: running === true }));
  });
  ipc.on('tor/set-address', (address) => {
    if (address === store.getTorSettings().address) return;
    if (typeof address !== 'string' || !parseHostAndPort(address)) {
      logger.error('tor', 'Address refused: it has to be a host, a colon and a port');
      return;
    }
    logger.debug('tor', `Changed address to ${address}`);
    void apply(change({ address }));
  });
  ipc.on('tor/get-status', () => {
    const { running } = store.getTorSettings();
    logger.debug('tor', `Getting status (${running ? 'ON' : 'OFF'})`);
    mainWindow.send('tor/status', running);
  });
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
    change({ running: true });
  }
  return apply(store.getTorSettings());
};

export default enter;
