import { homedir } from 'node:os';
import { join } from 'node:path';
import { Logger } from './logging/Logger.ts';
import { parseSwitches } from './parseSwitches.ts';
import { App } from './shell/index.ts';

/** The flag is set when the program is built; a test runs its parts unbuilt. */
export const isDev: boolean = typeof __DEV__ === 'boolean' && __DEV__;

/** Of the data folder, the keyring's entry and the window: the demo shares none with the real program. */
export const programName: string = typeof __DEMO__ === 'object' ? 'orvel-demo' : 'orvel';

export const args: readonly string[] = process.argv.slice(2);

const switches = parseSwitches(args);

export const hasSwitch = (name: string): boolean => Object.hasOwn(switches, name);

/** The value of a switch; an empty one counts as absent. */
export const getSwitch = (name: string): string | undefined => switches[name] || undefined;

// The terminal may be closed before the program: its log is then lost, and reporting that would fail the same way.
for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {});

const given = { outputFile: getSwitch('log-file'), outputPath: getSwitch('log-path') };

export const logger: Logger = new Logger(getSwitch('log-level') ?? (isDev ? 'debug' : 'error'), {
  writeToConsole: !hasSwitch('log-no-print'),
  writeToDisk: hasSwitch('log-write'),
  ...Object.fromEntries(Object.entries(given).filter(([, value]) => value)),
});

/** The page's built files, and among them the programs and files shipped beside the application. */
export const pagesPath: string = join(import.meta.dirname, '..', 'build');
export const resourcesPath: string = join(pagesPath, 'static');

/** The user's data folder. */
export const userDataPath: string = join(
  process.env.XDG_CONFIG_HOME || join(homedir(), '.config'),
  programName,
);

/** The one file that this program was unpacked from. Another program's would be inherited with its own folder. */
export const packedFile: string | undefined =
  process.env.APPDIR === join(import.meta.dirname, '..') ? process.env.APPIMAGE : undefined;

/** Starts this program; after an update, the new one. */
export const command: readonly string[] = packedFile
  ? [packedFile]
  : [process.execPath, ...process.execArgv, process.argv[1] ?? ''];

export const app: App = new App({ command, folder: userDataPath, name: programName, relaxed: isDev });
