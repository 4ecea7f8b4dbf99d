/*
 * Holds the table of the program's modules and starts them in two passes: first all code is
 * imported, then the entries are called with the shared context. `preloadModules` may run earlier
 * to warm up the imports, and `loadModules` then gets the same modules without evaluating them
 * again. A failure in either pass is logged under the module's name and doesn't stop the others.
 */
import { isDev, logger } from '../environment.ts';
import type { ModuleContext, ModuleEntry } from '../modules/ModuleContext.ts';

type LoadModule = () => Promise<{ default: ModuleEntry }>;

/**
 * The order of the keys is the order in which the entries are called, so moving a line changes
 * when its module starts. The imports are wrapped in functions, so nothing is loaded until one of
 * them is called.
 */
const MODULES: Readonly<Record<string, LoadModule>> = {
  'event-logging/process': () => import('../modules/event-logging/process.ts'),
  'event-logging/app': () => import('../modules/event-logging/app.ts'),
  'event-logging/contents': () => import('../modules/event-logging/contents.ts'),
  'crash-recover': () => import('../modules/crash-recover.ts'),
  'hang-detect': () => import('../modules/hang-detect.ts'),
  menu: () => import('../modules/menu.ts'),
  shortcuts: () => import('../modules/shortcuts.ts'),
  'request-filter': () => import('../modules/request-filter.ts'),
  'external-links': () => import('../modules/external-links.ts'),
  downloads: () => import('../modules/downloads.ts'),
  'window-controls': () => import('../modules/window-controls.ts'),
  theme: () => import('../modules/theme.ts'),
  'http-receiver': () => import('../modules/http-receiver.ts'),
  metadata: () => import('../modules/metadata.ts'),
  bridge: () => import('../modules/bridge.ts'),
  tor: () => import('../modules/tor.ts'),
  // Payment links belong to the real program.
  ...(typeof __DEMO__ === 'object'
    ? { demo: () => import('../modules/demo.ts') }
    : { 'custom-protocols': () => import('../modules/custom-protocols.ts') }),
  'auto-updater': () => import('../modules/auto-updater.ts'),
  store: () => import('../modules/store.ts'),
  'udev-install': () => import('../modules/udev-install.ts'),
  ...(isDev
    ? { 'dev-tools': () => import('../modules/dev-tools.ts') }
    : {
        csp: () => import('../modules/csp.ts'),
        'file-protocol': () => import('../modules/file-protocol.ts'),
      }),
};

/** Has their code ready by the time that there is a window; `loadModules` tells of those that fail. */
export const preloadModules = (): void => {
  // The empty catch only prevents an unhandled rejection. A module that failed while it was
  // evaluated fails again with the same error when `loadModules` imports it, and is logged there.
  for (const load of Object.values(MODULES)) load().catch(() => {});
};

/** Loads every module, then calls their entries in the same order; one that fails is left out. */
export const loadModules = async (
  context: ModuleContext,
  modules: Readonly<Record<string, LoadModule>> = MODULES,
): Promise<void> => {
  const names = Object.entries(modules);
  logger.info('modules', `Loading ${names.length} modules`);
  // Collects the entries first, so no module starts before the code of all the others has been
  // loaded or has failed.
  const entries: [string, ModuleEntry][] = [];
  const fail = (name: string, error: unknown) =>
    logger.error(
      'modules',
      `Couldn't load ${name} (${error instanceof Error ? error.message : String(error)})`,
    );
  for (const [name, load] of names) {
    logger.debug('modules', `Loading ${name}`);
    try {
      // Awaited one by one, which keeps the entries in the order of the table however long each
      // import takes.
      entries.push([name, (await load()).default]);
    } catch (error) {
      fail(name, error);
    }
  }
  for (const [name, enter] of entries)
    try {
      // A promise that an entry returns is not awaited, so a slow module doesn't hold up those
      // after it; the catch sees only what is thrown during the call itself.
      void enter(context);
    } catch (error) {
      fail(name, error);
    }
  logger.info('modules', 'All modules loaded');
};
