/*
 * Hands payment links to the page, whether they come with this launch or from a second instance,
 * and registers the program for them with the system. Both ways end in forward, which drops text
 * of any other scheme.
 */
import { once } from 'node:events';
import { join } from 'node:path';
import { app, args, command, logger, resourcesPath } from '../environment.ts';
import { withoutQuery } from '../logging/withoutQuery.ts';
import type { ModuleEntry } from './ModuleContext.ts';
import { registerProtocols } from './registerProtocols.ts';

const SCHEMES = ['bitcoin'];

/**
 * The colon is part of the test and case is not: BITCOIN:abc passes, bitcoins:abc does not.
 */
const isCustomAddress = (text: string) =>
  SCHEMES.some((scheme) => text.toLowerCase().startsWith(`${scheme}:`));

const enter: ModuleEntry = ({ mainWindow }) => {
  const forward = (address: string) => {
    if (!isCustomAddress(address)) return;
    logger.debug('custom-protocols', `Send custom protocol to browser window: ${withoutQuery(address)}`);
    mainWindow.send('protocol/open', address);
  };

  // Made at once, so a link that arrives early waits for the page, and one that arrives later goes
  // through without delay.
  const loaded = once(mainWindow, 'loaded');

  app.on('second-instance', async (others) => {
    const address = others.find(isCustomAddress);
    if (!address) return;
    logger.debug(
      'custom-protocols',
      `App is running and handling '${withoutQuery(address)}' custom protocol (Linux, Windows)`,
    );
    await loaded;
    forward(address);
  });

  const [first] = args;
  if (first !== undefined) {
    logger.debug('custom-protocols', 'App is launched via custom protocol (Linux, Windows)');
    // The argument may be anything; forward sorts out what is not a payment link.
    mainWindow.on('loaded', () => forward(first));
  }

  // Not while the page is loading: the system's script for it is slow.
  mainWindow.once('loaded', () => {
    try {
      registerProtocols(command, join(resourcesPath, 'orvel.svg'), SCHEMES);
    } catch (error) {
      logger.warn('custom-protocols', `Not registered with the system: ${(error as Error).message}`);
    }
  });
};

export default enter;
