/*
 * Asks the user what to do when the page hasn't reported itself ready within 30 seconds. Waiting
 * starts the same period again, so the question returns until the page reports or the user quits
 * or restarts.
 */
import { rm } from 'node:fs/promises';
import { join } from 'node:path';
import { app, logger, userDataPath } from '../environment.ts';
import { ipc } from '../shell/index.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const TIMEOUT = 30_000;

/** The profile's caches can be made again; its databases hold the user's wallets and stay. */
const CACHE = join(userDataPath, 'profile', 'cache');

const clearCache = async () => {
  logger.info('hang-detect', `Deleting cache at ${CACHE}`);
  try {
    // Without the force option a missing folder is an error too; it is logged below and not passed
    // on to the caller.
    await rm(CACHE, { recursive: true });
  } catch (error) {
    logger.error('hang-detect', `Couldn't clear cache: ${(error as Error).message}`);
  }
};

const enter: ModuleEntry = () => {
  let isReady = false;

  const check = async () => {
    if (isReady) return;
    logger.warn('hang-detect', 'content is not loading');
    const answer = await app.showMessageBox({
      message: 'The application seems to be hanging...',
      buttons: ['Wait', 'Quit', 'Clear cache & restart'],
    });
    if (answer === 1) {
      logger.info('hang-detect', 'Quitting app');
      await app.quit();
    } else if (answer === 2) await app.restart(clearCache);
    else {
      logger.info('hang-detect', 'Delaying check');
      wait();
    }
  };
  // One timer at a time: the next is set after the answer, so questions don't pile up.
  // Unreferenced, it doesn't keep the process alive.
  const wait = () => setTimeout(() => void check(), TIMEOUT).unref();

  wait();
  ipc.on('client/ready', () => {
    logger.debug('hang-detect', 'Client ready');
    isReady = true;
  });
};

export default enter;
