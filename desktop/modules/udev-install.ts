/*
 * Installs the udev rules when the page asks for it. The shipped file goes to the user's data
 * folder first and is copied from there by `cp` under `pkexec`, which runs it as root. Refusals
 * and caught errors come back as an `Answer` with a text, so the caller gets a value for them
 * rather than an exception.
 */
import { spawn } from 'node:child_process';
import { chmodSync, existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { logger, resourcesPath, userDataPath } from '../environment.ts';
import { ipc } from '../shell/index.ts';
import { writeWhole } from '../writeWhole.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const FILE_NAME = '51-brenik.rules';
const SOURCE = join(resourcesPath, 'bin/udev', FILE_NAME);
const USER_COPY = join(userDataPath, FILE_NAME);
const TARGET = join('/etc/udev/rules.d', FILE_NAME);

type Answer = { success: true } | { success: false; error: string };

/** The exit code by which pkexec says that the user closed its dialog. */
const DISMISSED = 126;

const copyAsRoot = () =>
  new Promise<Answer>((resolve) => {
    // When `pkexec` can't be started, `error` settles the promise; otherwise `exit` does. A signal
    // gives the code null, which counts as a failure too.
    const child = spawn('pkexec', ['cp', USER_COPY, TARGET], { stdio: 'ignore' });
    child.on('error', (error) => {
      logger.error('udev', `pkexec error ${error}`);
      resolve({ success: false, error: `pkexec error ${error.message}` });
    });
    child.on('exit', (code) => {
      logger.debug('udev', `pkexec exit with code ${code}`);
      if (code === 0) resolve({ success: true });
      else
        resolve({
          success: false,
          error:
            code === DISMISSED ? 'pkexec authentication dialog dismissed' : `pkexec exit with code ${code}`,
        });
    });
  });

const install = (): Answer | Promise<Answer> => {
  logger.info('udev', `Installing ${SOURCE} > ${USER_COPY} > ${TARGET}`);
  // A file that is already there stays as it is, whatever it holds, and no password dialog opens.
  if (existsSync(TARGET)) {
    logger.error('udev', `/etc/udev rules already installed: ${TARGET}`);
    return { success: false, error: `File ${TARGET} already exists` };
  }
  try {
    // Always the shipped rules: what lay here may have been changed, and is about to be installed as root.
    logger.info('udev', `Create user data rules: ${USER_COPY}`);
    writeWhole(USER_COPY, readFileSync(SOURCE));
    // `cp` gives a new file the mode of its source less the umask, so this also bounds what the
    // installed rules allow: reading, but no writing.
    chmodSync(USER_COPY, 0o444);
  } catch (error) {
    logger.error('udev', `User data rules error ${error}`);
    return { success: false, error: `${error}` };
  }
  logger.info('udev', `Copy rules from ${USER_COPY} to ${TARGET}`);
  return copyAsRoot();
};

const enter: ModuleEntry = () => ipc.handle('udev/install', install);

export default enter;
